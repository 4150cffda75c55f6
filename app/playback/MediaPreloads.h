#pragma once
#include "base/Feature.h"

#include <QDeadlineTimer>
#include <QHash>
#include <QStringList>

#include <map>

namespace kest::qtquick {

class MediaBuffer;
struct MediaRead;

/// Keeps the next songs and the next Music tracks in memory, so that a change needs no disk. Each kind has its limit,
/// and there is one for everything that is played from memory.
class MediaPreloads : public Feature
{
public:
    using Feature::Feature;

    void refreshQueuedMediaPreloads();
    /// The tracks worth keeping, most urgent first. All others are let go.
    void wantMusic(const QStringList &paths);

    /// Empty when the file is not in memory.
    QByteArray preloadedBytes(const QString &path) const { return m_songs.files.value(path); }
    QByteArray preloadedMusic(const QString &path) const { return m_music.files.value(path); }
    int preloadedSongs() const { return int(m_songs.files.size()); }
    int preloadedMusicTracks() const { return int(m_music.files.size()); }
    /// All that is preloaded or held by a player. A running read counts as the largest file it may bring.
    qint64 bytesInMemory() const;

private:
    struct Shelf
    {
        Shelf(qint64 limit, QString traceEvent) : limit(limit), traceEvent(std::move(traceEvent)) {}

        void want(const QStringList &paths);
        qint64 cachedBytes() const;
        qint64 reservedBytes() const;

        const qint64 limit;
        const QString traceEvent;
        QStringList wanted; ///< Most urgent first.
        QHash<QString, QByteArray> files;
        std::map<QString, LatestJob> reads;
        QHash<QString, QDeadlineTimer> retryAt;
    };

    void schedule();
    void makeRoom();
    void fill(Shelf &shelf);
    bool preloadBudgetAllows(const Shelf &shelf) const;
    QList<const MediaBuffer *> playerBuffers() const;
    QStringList playerReads() const;
    void startRead(Shelf &shelf, const QString &path);
    void applyRead(Shelf &shelf, const QString &path, const MediaRead &file);

    Shelf m_songs{512LL << 20, u"media.preload.result"_s};
    Shelf m_music{768LL << 20, u"filler.preload.result"_s};
};

} // namespace kest::qtquick
