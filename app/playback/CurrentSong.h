#pragma once
#include "base/Feature.h"
#include "playback/MediaBuffer.h"

#include <QString>
#include <QUrl>

#include <functional>

namespace kest::qtquick {

struct MediaRead;

/// The loaded song and the media the player reads.
class CurrentSong : public Feature
{
public:
    using Feature::Feature;

    void shutdown() override { m_media.release(); } // the window's players wait until they have read what they need

    QString currentSinger() const { return m_currentSinger; }
    QString currentTitle() const { return m_currentTitle; }
    QString currentArtist() const { return m_currentArtist; }
    QString currentPath() const { return m_currentPath; }
    QString currentCdgPath() const { return m_currentCdgPath; }
    /// What the player reads, and the name of it. Neither while the song is being loaded.
    QIODevice *currentMediaDevice() const { return m_media.device(); }
    QUrl currentMediaUrl() const;
    const MediaBuffer &media() const { return m_media; }
    /// A video for a player that shows its picture, here or in an ad. Whoever asked retires it.
    QIODevice *openVideo(const QUrl &file);
    bool isReadingMedia() const { return m_mediaRead.isRunning(); }

    /// Takes over what the event says of the loaded song.
    void refreshCurrentPlayback();

    /// Where the loaded performance stands.
    struct Performance
    {
        bool loadedPerformancePending = false; ///< It waits for Play.
        bool currentPerformanceStarted = false;
        bool currentPerformanceCompleted = false;
        bool failed = false;          ///< It broke off by itself. Start tries again.
        bool singerMoved = false;     ///< Its singer has gone to the end of the rotation for it.
        double heardMilliseconds = 0; ///< In all attempts together, without what a seek left out.
        double beganAt = 0;           ///< Seconds since 1970; 0 before the first Start.
        int pendingLoadedEntryId = 0; ///< The queued song that the next Play loads instead.

        /// It plays or was paused, so Play goes on with it instead of beginning it.
        bool isUnderWay() const
        {
            return currentPerformanceStarted && !loadedPerformancePending && !currentPerformanceCompleted && !failed;
        }
        /// A song is loaded, and its singer is not done with it.
        bool isOnStage() const
        {
            return (loadedPerformancePending || currentPerformanceStarted) && !currentPerformanceCompleted;
        }
    };
    const Performance &performance() const { return m_performance; }
    /// A song is loaded and was not sung to its end.
    bool hasLoadedPerformance() const;
    /// The loaded song once it was sung to its end, as the history will have it: that gets it when it makes room.
    std::optional<HistoryEntry> endedPerformance() const;

    /// Another song was loaded: it waits to be played, from its beginning.
    void performanceLoaded();
    /// Nothing is loaded any more.
    void performanceUnloaded();
    /// A saved event came back, with or without a loaded song.
    void performanceRestored(bool completed, double heardMilliseconds = 0, double beganAt = 0);
    // These five are for Transport, where every song starts and ends.
    /// The player gets the song before it is told where to begin.
    void performanceBegins();
    void performanceStarted();
    void performanceStopped();
    void performanceFinished();
    void performanceFailed();
    /// The player has moved on by so much.
    void noteProgress(double milliseconds);
    void noteSingerMoved() { m_performance.singerMoved = true; }
    void giveWayTo(int queueEntryId) { m_performance.pendingLoadedEntryId = queueEntryId; }

    /// The night goes on without this song. It is completed when what was heard of it counts as sung.
    void completeIfSung();
    /// Puts a song that was sung to its end into the history and unloads it. Whatever replaces or drops the loaded song
    /// calls this first, or the performance is lost or returns to the queue.
    void fileCompletedPerformance();
    /// Loads the newest song of the history that can still be sung; false when there is none.
    bool previousFromHistory();

private:
    /// A performance has ended, or was left for another or for nothing: once for each loaded song, before the next one
    /// is loaded. Whatever was set for this singer alone is taken back here. Stop ends nothing, for Start goes on with
    /// the song; neither does a song that failed, for it may be tried again.
    void performanceOver();
    void performanceCompleted();
    std::function<void()> takeCompletedPerformance();
    void activateCurrentMediaBuffer();
    void publishBuffer(const QString &path, const QByteArray &bytes, const QString &source);
    void releaseBuffer();
    void readInBackground(const QString &path);
    void reportUnread(const MediaRead &file);

    Performance m_performance;
    bool m_currentMediaReloadRequested = false; ///< Load the media even when the path stays the same.
    QString m_currentSinger;
    QString m_currentTitle;
    QString m_currentArtist;
    QString m_currentPath;
    QString m_currentCdgPath;
    MediaBuffer m_media{m_notify};
    LatestJob m_mediaRead;
};

} // namespace kest::qtquick
