#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

#include <QSet>

namespace kest::qtquick {

/// The singers' logins, as the DJ manages them.
class RemoteSingers : public Feature
{
public:
    using Feature::Feature;

    bool remoteSingerManagementVisible() const { return m_remoteSingerManagementVisible; }
    QString remoteSingerManagementFocusKey() const { return m_remoteSingerManagementFocusKey; }
    QVariantList remoteSingerRows() const { return m_remoteSingerRows; }

    void showRemoteSingerManagement();
    void showRemoteSingerManagementForSinger(const QString &singerName);
    void clearRemoteSingerManagementFocus();
    void hideRemoteSingerManagement();
    void resetRemoteSingerCode(int index, const QString &code, const QString &confirmCode);
    void setRemoteSingerVenueRegular(int index, bool regular);
    void setRemoteSingerTags(int index, const QString &tags);
    void deleteRemoteSinger(int index);

    /// False when a singer of the rotation could not be given a login record.
    bool registerRotationSingersForRemote();

    void registerSinger(const QString &name);
    /// Keys of the singers who are regulars of the current venue.
    QSet<QString> venueRegularKeys() const { return {}; }

private:
    bool m_remoteSingerManagementVisible = false;
    QString m_remoteSingerManagementFocusKey;
    QVariantList m_remoteSingerRows;
};

} // namespace kest::qtquick
