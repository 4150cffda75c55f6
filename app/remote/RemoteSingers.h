#pragma once
#include "base/Feature.h"
#include "platform/DataLocations.h"
#include "remote/KestRemoteSingerStore.h"
#include "remote/RemoteReply.h"

#include <QHash>
#include <QSet>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The singers' logins of the loaded profile and venue: as the DJ manages them, and as phones use them. A login opens
/// no session; every request proves name and PIN again.
class RemoteSingers : public Feature
{
public:
    using Feature::Feature;

    // The DJ's side. An index is a position in the rows; any other does nothing.
    bool remoteSingerManagementVisible() const { return m_remoteSingerManagementVisible; }
    QString remoteSingerManagementFocusKey() const { return m_remoteSingerManagementFocusKey; }
    QVariantList remoteSingerRows() const { return rows().shown; }
    /// Raised when the rows have changed, so that a list need not look at thousands with every change.
    int remoteSingerRowsRevision() const { return m_rowsRevision; }

    void showRemoteSingerManagement();
    void showRemoteSingerManagementForSinger(const QString &singerName);
    void clearRemoteSingerManagementFocus() { m_remoteSingerManagementFocusKey.clear(); }
    void hideRemoteSingerManagement();
    void resetRemoteSingerCode(int index, const QString &code, const QString &confirmCode);
    void setRemoteSingerVenueRegular(int index, bool regular);
    void setRemoteSingerTags(int index, const QString &tags);
    void deleteRemoteSinger(int index);

    // The phones' side (RemoteSingerAccounts.cpp)
    JsonReply remoteSingerCheckJson(const QString &name) const;
    JsonReply remoteSingerClaimJson(const QJsonObject &body, const QString &peer);
    JsonReply remoteSingerLoginJson(const QJsonObject &body) const;
    JsonReply remoteSingerChangeCodeJson(const QJsonObject &body);
    JsonReply remoteSingerFavoritesJson(const QJsonObject &body) const;

    /// Whose logins count now: those of the loaded profile and venue.
    KestRemoteSingerScope remoteSingerScope() const;
    QString activeProfileIdOrDefault() const;
    QString activeVenueIdOrDefault() const;

    /// The night goes on under a new profile or venue, and its singers find their logins, tags and regulars there. It
    /// has begun when the event holds something, a phone's request waits or somebody has made a login.
    void takeSingersFrom(const KestRemoteSingerScope &scope);
    /// Gives a singer who has none a record without a PIN.
    void registerSinger(const QString &name);
    /// The same for the whole rotation; false when somebody stays without. It is the one look at the store that a
    /// refresh takes.
    bool registerRotationSingersForRemote();
    /// A look at the store that registers nobody.
    void reloadRecords();
    /// Keys of the singers who were regulars of the current venue at the last look.
    const QSet<QString> &venueRegularKeys() const { return m_venueRegularKeys; }
    /// A singer's record at the last look; empty when there was none.
    QJsonObject record(const QString &name) const;
    /// The same in the file as it is now.
    QJsonObject storedRecord(const QString &name) const;

    // One singer in a document that was read already
    QJsonObject activeScopeSingerEntry(const QJsonObject &document, const QString &name) const;
    bool isKnownSingerName(const QJsonObject &document, const QString &name) const;
    bool remoteSingerVenueRegular(const QJsonObject &document, const QString &name) const;
    bool remoteSingerCodeConfigured(const QJsonObject &document, const QString &name) const;
    bool remoteSingerCodeMatches(const QJsonObject &document, const QString &name, const QString &code) const;

    // One singer in the file as it is now; too slow for the rows of a list
    bool remoteSingerIsVenueRegular(const QString &name) const;
    bool remoteSingerCodeValid(const QString &name, const QString &code) const;

private:
    struct Login
    {
        QString key;
        QString name;
    };
    struct Rows
    {
        QVariantList shown;
        QList<Login> logins; ///< Whom they stand for.
    };
    /// A login that a phone has made in this run.
    struct Claim
    {
        KestRemoteSingerScope scope;
        QString key;
        qint64 madeAt = 0;
    };
    /// What the store and the rotation know of a name.
    struct RemoteSingerIdentity
    {
        QString name;
        bool exists = false;
        bool hasCode = false;
        QJsonObject record;
    };

    const Rows &rows() const;
    std::optional<Login> remoteSingerRowAt(int index) const;
    void takeRecords(const QJsonObject &records, const QList<Singer> &rotation);
    void followStore();
    void showManagement(const QString &focusName, const QString &status);
    RemoteSingerIdentity remoteSingerIdentityForName(const QString &name) const;
    bool makeRoomForClaim(QList<Claim> &claims);
    JsonReply accountReply(int status, const QString &message, const QString &name) const;

    KestRemoteSingerStore m_store{remoteSingerStorePath()};
    QJsonObject m_records;
    QSet<QString> m_liveKeys;
    QSet<QString> m_venueRegularKeys;
    bool m_rotationRegistered = true;
    QHash<QString, QList<Claim>> m_claims; ///< By place, the oldest first.

    bool m_remoteSingerManagementVisible = false;
    QString m_remoteSingerManagementFocusKey;
    mutable std::optional<Rows> m_rows;
    int m_rowsRevision = 0;
};

} // namespace kest::qtquick
