#pragma once
#include "base/Feature.h"

#include <QString>
#include <QUrl>

#include <functional>

class QBuffer;
class QIODevice;

namespace kest::qtquick {

/// The loaded song and the media the player reads.
class CurrentSong : public Feature
{
public:
    using Feature::Feature;

    QString currentSinger() const { return m_currentSinger; }
    QString currentTitle() const { return m_currentTitle; }
    QString currentArtist() const { return m_currentArtist; }
    QString currentPath() const { return m_currentPath; }
    QString currentCdgPath() const { return m_currentCdgPath; }
    /// What the player reads: the device when there is one, else the address. Neither while the song is being loaded.
    QIODevice *currentMediaDevice() const;
    QUrl currentMediaUrl() const;
    /// The song's bytes while it plays from memory.
    const QByteArray &currentMediaBytes() const { return m_currentMediaBytes; }
    const QString &currentMediaBufferPath() const { return m_currentMediaBufferPath; }

    /// Takes over what the event says of the loaded song.
    void refreshCurrentPlayback();

    /// A song is loaded and was not sung to its end.
    bool hasLoadedPerformance() const;
    /// Another song was loaded: it waits to be played, from its beginning.
    void performanceLoaded();
    /// Nothing is loaded any more.
    void performanceUnloaded();
    /// Puts a song that was sung to its end into the history and unloads it. Whatever replaces or drops the loaded song
    /// calls this first, or the performance is lost or returns to the queue; an advance records it by itself.
    void fileCompletedPerformance();
    /// Loads the newest song of the history that can still be sung; false when there is none.
    bool previousFromHistory();

    /// Where the loaded performance stands.
    struct Performance
    {
        bool loadedPerformancePending = false;
        bool currentPerformanceStarted = false;
        bool currentPerformanceCompleted = false;
        bool currentMediaReloadRequested = false; ///< Load the media even when the path stays the same.
        int pendingLoadedEntryId = 0;             ///< The queued song that the next Play loads instead.
    } performance;

private:
    std::function<void()> takeCompletedPerformance();
    void activateCurrentMediaBuffer();
    void publishBuffer(const QString &path, const QByteArray &bytes, const QString &source);
    void releaseBuffer();
    void readInBackground(const QString &path);
    void applyRead(const QString &path, const KestMediaWorkQueue::CancelFlag &cancel, const QVariantMap &result);
    void cancelRead();

    QString m_currentSinger;
    QString m_currentTitle;
    QString m_currentArtist;
    QString m_currentPath;
    QString m_currentCdgPath;
    QBuffer *m_currentMediaBuffer = nullptr;
    QString m_currentMediaBufferPath;
    QByteArray m_currentMediaBytes;
    KestMediaWorkQueue::CancelFlag m_activeLoadCancel;
};

} // namespace kest::qtquick
