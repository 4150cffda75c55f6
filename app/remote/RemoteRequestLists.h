#pragma once
#include "base/EventReader.h"

#include <QJsonObject>
#include <QList>
#include <QStringList>
#include <QVariantMap>

#include <optional>

namespace kest::qtquick {

/// What a phone's body asks for, cleaned.
struct RemoteQueueRequest
{
    QString displaySinger; ///< "Remote" when it names nobody.
    QString singerName;    ///< The peer then.
    QString title;
    QString artist;
    QString path; ///< Only ever compared with the library's paths.
    QString query;
    quint64 libraryRevision = 0;
    int songId = 0;
};
RemoteQueueRequest parseRemoteQueueRequest(const QJsonObject &body, const QString &peer);
QString remoteQueueRequestCode(const QJsonObject &body);

/// One request, from its arrival until it is dismissed.
struct RemoteRequestRow
{
    enum class State { Pending, Failed, Queued, Denied };

    QString id;
    State state = State::Pending;
    QString singer;
    QString requestedBy;
    QString title; ///< As the library has it; as it was sent while no song is found.
    QString artist;
    QString message;
    QString createdAt;
    int queueId = 0;

    // Once its song is found
    int songId = 0;
    QString path;
    QString cdgPath;

    // Follow the lengths and the logins
    QString duration;
    qint64 durationMilliseconds = 0;
    bool venueRegular = false;
    QString loginSince; ///< Empty for a singer whom the DJ knows.
    bool canAdd = false;

    /// Kept for the acceptance and for a retry. The PIN is nowhere else.
    std::optional<QJsonObject> body;
    /// Whether that PIN matched when the stored one had this fingerprint. Checking it is too slow for every refresh.
    QString checkedAgainst;
    bool codeMatched = false;

    /// What the DJ reads is what would be queued, whatever the phone called it.
    void takeSong(const Song &song);
    void fail(const QString &why);
    /// The DJ has decided, for good.
    void settle(State outcome, const QString &text);
    QVariantMap toMap() const;
    bool operator==(const RemoteRequestRow &) const = default;
};

/// The requests and the lines about them: newest first, at most 250 of each. A request that waits for the DJ stays
/// while another can go: a decided or refused one, then one without a right PIN, then one of the latest newcomers in a
/// flood of them, then one of the address or singer that has most.
struct RemoteRequestLists
{
    QList<RemoteRequestRow> rows;
    QStringList log;

    void appendRemoteRequestRow(RemoteRequestRow row);
    void prependRemoteRequestLog(const QString &line);
    /// Null for an index outside the rows.
    RemoteRequestRow *remoteRequestRowAt(int index);
};

} // namespace kest::qtquick
