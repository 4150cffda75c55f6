#pragma once
#include "base/Feature.h"
#include "remote/RemoteReply.h"
#include "remote/RemoteRequestLists.h"

#include <QTimer>

namespace kest::qtquick {

/// The songs that singers have asked for, until the DJ decides. They live in memory only.
class RemoteRequests : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    QStringList remoteQueueRequests() const { return m_lists.log; }
    QVariantList remoteQueueRequestRows() const;
    /// Raised when the rows read differently, so that a list need not look at them with every change.
    int remoteQueueRequestRowsRevision() const { return m_revision; }

    /// Takes a request in. It never enters the queue here, whoever asks.
    JsonReply remoteQueueJson(const QJsonObject &body, const QString &peerAddress);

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
    /// Tells the window what a phone has done: at once, but only a few times a second. Phones can ask far more often
    /// than a window can be drawn.
    void announceSoon();
    /// Keys of the singers whose requests wait.
    QSet<QString> waitingSingerKeys() const;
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
    void settleQueued(RemoteRequestRow accepted);

    RemoteRequestLists m_lists;
    QList<RemoteRequestRow> m_published;      ///< As the window was last told.
    mutable QList<RemoteRequestRow> m_mapped; ///< As somebody looked last.
    mutable QVariantList m_rowMaps;
    QTimer m_announcing; ///< The second in which so many were announced or are still owed.
    int m_announced = 0;
    int m_revision = 0;
    bool m_remoteQueueVisible = false;
};

} // namespace kest::qtquick
