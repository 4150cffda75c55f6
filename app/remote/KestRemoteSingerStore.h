#pragma once
#include <QJsonObject>
#include <QSet>
#include <QString>
#include <QVariant>

#include <functional>
#include <optional>

namespace kest::qtquick {

/// The profile and venue under which a singer is filed. The same name elsewhere is somebody else.
struct KestRemoteSingerScope
{
    QString profileId;
    QString profileName;
    QString venueId;
    QString venueName;
};

QJsonObject remoteSingerScopeJson(const KestRemoteSingerScope &scope);
QJsonObject emptyRemoteSingerDocument();
/// The records of a scope by singer key.
QJsonObject scopeSingers(const QJsonObject &document, const KestRemoteSingerScope &scope);

/// Whether it was made from a phone, and the DJ has had nothing to do with it yet. Such a login may have to make room
/// for others, unless a request of its singer waits.
bool isNewcomer(const QJsonObject &record);
/// From now on the DJ knows the singer, and the login stays.
void welcome(QJsonObject &record);

struct RemoteSingerRow
{
    QString key;
    QString name;
    QVariantMap shown; ///< For the DJ's lists. It says whether there is a PIN, and no more of it.
};
/// The records of a scope by name. The live keys are those of the rotation.
QList<RemoteSingerRow> scopeSingerRows(const QJsonObject &singers, const QSet<QString> &liveKeys);

struct NewRemoteSinger
{
    QString name;
    QString code;
    QString source;
    int liveSingerId = 0;
};

/// The singers who may log in from their phones, in one file (docs/formats/remote-singers.md). Every call looks at the
/// file, and parses it when its bytes have changed. A file that cannot be understood is set aside; one that cannot
/// be opened reads as empty and refuses every change.
class KestRemoteSingerStore
{
public:
    explicit KestRemoteSingerStore(const QString &path) : m_path(path) {}

    QJsonObject readRemoteSingerDocument() const;
    bool writeRemoteSingerDocument(const QJsonObject &document) const;

    /// True when the singer has a record afterwards. One that exists stays as it is. Newcomers fill only a part of the
    /// file: there the oldest make room.
    bool ensureRemoteSinger(const KestRemoteSingerScope &scope, const QString &name, const QString &code,
                            const QString &source, int liveSingerId) const;
    struct Ensured
    {
        bool all = false;
        QJsonObject singers; ///< The records of the scope as they are stored now.
    };
    /// The same for many, with one read and at most one write. Those whose requests wait make no room.
    Ensured ensureRemoteSingers(const KestRemoteSingerScope &scope, const QList<NewRemoteSinger> &wanted,
                                const QSet<QString> &waitingKeys = {}) const;

    // False when the scope has no such key, or the change could not be stored
    bool updateSinger(const KestRemoteSingerScope &scope, const QString &key,
                      const std::function<void(QJsonObject &record)> &modifier) const;
    bool updateSingerCode(const KestRemoteSingerScope &scope, const QString &key, const QString &code) const;
    bool updateSingerTags(const KestRemoteSingerScope &scope, const QString &key, const QString &tagText) const;
    bool updateSingerVenueRegular(const KestRemoteSingerScope &scope, const QString &key, bool regular) const;
    bool removeSinger(const KestRemoteSingerScope &scope, const QString &key) const;
    /// Gives a scope the records of another, PINs included, and leaves those that it has.
    bool copySingers(const KestRemoteSingerScope &from, const KestRemoteSingerScope &to) const;

    QJsonObject venueRecord(const KestRemoteSingerScope &scope) const;
    QJsonObject singerRecord(const KestRemoteSingerScope &scope, const QString &name) const;

private:
    std::optional<QJsonObject> understoodDocument() const;

    QString m_path;
    /// Bytes are compared, not times: two writes can fall into one tick of the file system's clock.
    mutable QByteArray m_knownBytes;
    mutable QJsonObject m_knownDocument = emptyRemoteSingerDocument();
    mutable bool m_typesChecked = false; ///< Later contents are our own.
};

} // namespace kest::qtquick
