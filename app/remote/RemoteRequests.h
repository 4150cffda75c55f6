#pragma once
#include "base/Feature.h"
#include "remote/RemoteReply.h"
#include "remote/RemoteRequestLists.h"

#include <QJsonArray>

namespace kest::qtquick {

/// The songs that singers have asked for, until the DJ decides. They live in memory only.
class RemoteRequests : public Feature
{
public:
    using Feature::Feature;

    QStringList remoteQueueRequests() const { return m_lists.log; }
    QVariantList remoteQueueRequestRows() const { return m_rowMaps; }
    /// Raised when the rows read differently, so that a list need not look at them with every change.
    int remoteQueueRequestRowsRevision() const { return m_revision; }
    /// How many have no answer of the DJ yet.
    int remoteRequestsWaiting() const { return m_waiting; }

    /// Takes a request in. It never enters the queue here, whoever asks.
    JsonReply remoteQueueJson(const QJsonObject &body, const QString &peerAddress);

    /// Those of these ids that the DJ cannot add are this singer's now: the phone that sent them has logged in again.
    /// No other phone knows an id. The answer is the ids that can be added.
    QJsonArray renewLogin(const QJsonArray &ids, const QString &singer, const QString &code);
    /// The singer has chosen another PIN, and what waits with the old one shall wait with this one. The next refresh of
    /// the rows shows it.
    void followPin(const QString &singerKey, const QString &code);

    // By a row's position at the moment of the call; any other index does nothing
    /// Clears the Session Timeline: an accepted request is never undone.
    void acceptRemoteQueueRequest(int index);
    void denyRemoteQueueRequest(int index);
    void retryRemoteQueueRequest(int index);
    void removeRemoteQueueRequest(int index);
    void clearRemoteQueueRequests();

    bool remoteQueueVisible() const { return m_remoteQueueVisible; }
    void showRemoteQueue();
    void hideRemoteQueue();
    void showRemoteRequests();

    /// Follows the songs' lengths and the logins as they were last read. Announces nothing.
    void refreshRemoteQueueRows();
    void prependRemoteRequestLog(const QString &line) { m_lists.prependRemoteRequestLog(line); }
    /// The files of the requests that wait.
    QStringList requestedPaths() const;

    // For self-tests, which show requests that nobody sent
    const RemoteRequestLists &lists() const { return m_lists; }
    void setLists(RemoteRequestLists lists);

private:
    struct SongResolution
    {
        std::optional<Song> song;
        int status = 0; ///< Of the refusal.
        QString message = {};
    };
    SongResolution resolveRemoteRequestSong(const RemoteQueueRequest &request) const;
    JsonReply completeRemoteRequest(RemoteRequestRow row, const RemoteQueueRequest &request, const Song &song);
    void derive(RemoteRequestRow &row) const;
    void publishRows();
    void publishAndTell(const QString &status);
    QString log(const QString &line);

    int checkRemoteRequestAcceptable(RemoteRequestRow &row);
    int queueRemoteRequestSong(const QString &singerName, int songId);

    RemoteRequestLists m_lists;
    QList<RemoteRequestRow> m_published; ///< What the maps were made from.
    QVariantList m_rowMaps;
    int m_revision = 0;
    int m_waiting = 0;
    bool m_remoteQueueVisible = false;
};

} // namespace kest::qtquick
