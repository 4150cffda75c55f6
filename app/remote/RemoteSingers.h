#pragma once
#include "base/Feature.h"
#include "platform/DataLocations.h"
#include "remote/KestRemoteSingerStore.h"

#include <QSet>
#include <QString>
#include <QVariant>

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

    /// Whose logins count now: those of the loaded profile and venue.
    KestRemoteSingerScope remoteSingerScope() const;
    QString activeProfileIdOrDefault() const;
    QString activeVenueIdOrDefault() const;

    /// Gives a singer who has none a record without a PIN.
    void registerSinger(const QString &name);
    /// The same for the whole rotation; false when somebody stays without. It is the one look at the store that a
    /// refresh takes.
    bool registerRotationSingersForRemote();
    /// Keys of the singers who were regulars of the current venue at that look.
    const QSet<QString> &venueRegularKeys() const { return m_venueRegularKeys; }

    // One singer in a document that was read already
    QJsonObject activeScopeSingerEntry(const QJsonObject &document, const QString &name) const;
    bool isKnownSingerName(const QJsonObject &document, const QString &name) const;
    bool remoteSingerVenueRegular(const QJsonObject &document, const QString &name) const;
    bool remoteSingerCodeMatches(const QJsonObject &document, const QString &name, const QString &code) const;

    // One singer in the file as it is now; too slow for the rows of a list
    bool remoteSingerIsVenueRegular(const QString &name) const;
    bool remoteSingerCodeValid(const QString &name, const QString &code) const;

private:
    KestRemoteSingerStore m_store{remoteSingerStorePath()};
    QSet<QString> m_venueRegularKeys;
    bool m_rotationRegistered = true;
    bool m_remoteSingerManagementVisible = false;
    QString m_remoteSingerManagementFocusKey;
    QVariantList m_remoteSingerRows;
};

} // namespace kest::qtquick
