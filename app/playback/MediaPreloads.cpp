#include "playback/MediaPreloads.h"

#include "base/SessionTrace.h"
#include "music/MusicDecks.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/MediaFile.h"
#include "playback/QueuedPreview.h"
#include "rotation/NextPerformance.h"

#include <QFileInfo>
#include <QSet>

#include <algorithm>
#include <ranges>

namespace kest::qtquick {

namespace {

constexpr int maximumSongs = 10;
constexpr qint64 everythingInMemory = 1280LL << 20;
constexpr auto retryAfter = 5s;

/// The files of these songs, as far as they play from memory.
QStringList buildPreloadPlan(const QList<QueueEntry> &songs)
{
    QStringList plan;
    for (const QueueEntry &entry : songs) {
        const QString path = entry.song.path.isEmpty() ? QString() : QFileInfo(entry.song.path).absoluteFilePath();
        if (!path.isEmpty() && !isVideoMediaPath(path) && !plan.contains(path))
            plan.append(path);
    }
    return plan;
}

} // namespace

void MediaPreloads::Shelf::want(const QStringList &paths)
{
    wanted = paths;
    std::erase_if(reads, [&](const auto &read) { return !wanted.contains(read.first); });
    retryAt.removeIf([&](const auto &failure) { return !wanted.contains(failure.key()); });
    files.removeIf([&](const auto &file) { return !wanted.contains(file.key()); });
}

qint64 MediaPreloads::Shelf::cachedBytes() const
{
    qint64 sum = 0;
    for (const QByteArray &bytes : files)
        sum += bytes.size();
    return sum;
}

qint64 MediaPreloads::Shelf::reservedBytes() const
{
    return qint64(reads.size()) * maximumMediaFile;
}

void MediaPreloads::refreshQueuedMediaPreloads()
{
    m_features.queuedPreview->refreshNextPerformance();
    const QList<QueueEntry> next = m_features.nextPerformance->comingUp(maximumSongs);
    m_songs.want(buildPreloadPlan(next));
    schedule();
    QStringList lyrics;
    for (const QueueEntry &entry : next) {
        if (!entry.song.cdgPath.isEmpty())
            lyrics.append(entry.song.cdgPath);
    }
    m_features.cdgFeed->preloadLyrics(lyrics);
}

void MediaPreloads::wantMusic(const QStringList &paths)
{
    m_music.want(paths);
    schedule();
}

// --- The budget ------------------------------------------------------------------------------------------------------

QList<const MediaBuffer *> MediaPreloads::playerBuffers() const
{
    const MusicDecks &music = *m_features.music;
    return {&m_features.currentSong->media(), &music.media(DeckId::A), &music.media(DeckId::B)};
}

QStringList MediaPreloads::playerReads() const
{
    QStringList paths = m_features.music->tracksBeingRead();
    if (const CurrentSong &song = *m_features.currentSong; song.isReadingMedia())
        paths.append(song.currentPath());
    return paths;
}

qint64 MediaPreloads::bytesInMemory() const
{
    qint64 sum = m_songs.reservedBytes() + m_music.reservedBytes() + playerReads().size() * maximumMediaFile;
    // A file may have been read twice: only the same bytes count once.
    QSet<const char *> counted;
    QList<QByteArray> held = m_songs.files.values() + m_music.files.values();
    for (const MediaBuffer *buffer : playerBuffers())
        held.append(buffer->bytes());
    for (const QByteArray &bytes : std::as_const(held)) {
        if (!counted.contains(bytes.constData()))
            sum += bytes.size();
        counted.insert(bytes.constData());
    }
    return sum;
}

bool MediaPreloads::preloadBudgetAllows(const Shelf &shelf) const
{
    return shelf.cachedBytes() + shelf.reservedBytes() + maximumMediaFile <= shelf.limit &&
           bytesInMemory() + maximumMediaFile <= everythingInMemory;
}

/// A player reads what it needs without asking. The least urgent preloads give way then, Music before songs.
void MediaPreloads::makeRoom()
{
    for (Shelf *shelf : {&m_music, &m_songs}) {
        for (const QString &path : std::as_const(shelf->wanted) | std::views::reverse) {
            if (bytesInMemory() <= everythingInMemory)
                return;
            shelf->reads.erase(path);
            shelf->files.remove(path);
        }
    }
}

// --- Reading ---------------------------------------------------------------------------------------------------------

void MediaPreloads::schedule()
{
    if (m_features.shuttingDown)
        return;
    makeRoom();
    fill(m_songs);
    fill(m_music);
}

void MediaPreloads::fill(Shelf &shelf)
{
    const QList<const MediaBuffer *> buffers = playerBuffers();
    const QStringList readByPlayers = playerReads();
    for (const QString &path : std::as_const(shelf.wanted)) {
        if (shelf.files.contains(path) || shelf.reads.contains(path) || readByPlayers.contains(path) ||
            !shelf.retryAt.value(path).hasExpired())
            continue;
        const auto held = std::ranges::find_if(buffers, [&](const MediaBuffer *buffer) { return buffer->holds(path); });
        if (held != buffers.end())
            shelf.files.insert(path, (*held)->bytes());
        else if (preloadBudgetAllows(shelf))
            startRead(shelf, path);
        else
            return;
    }
}

void MediaPreloads::startRead(Shelf &shelf, const QString &path)
{
    inBackground<MediaRead>(
        shelf.reads[path], mediaReader(path),
        [this, &shelf, path](const MediaRead &file) { applyRead(shelf, path, file); },
        [this, &shelf, path](const QString &) { applyRead(shelf, path, MediaRead::abandoned()); }, Lane::Bulk);
}

void MediaPreloads::applyRead(Shelf &shelf, const QString &path, const MediaRead &file)
{
    shelf.reads.erase(path);
    if (file.ok())
        shelf.files.insert(path, file.bytes);
    else
        shelf.retryAt[path] = QDeadlineTimer(retryAfter);
    writeSessionTrace(shelf.traceEvent, {{u"path"_s, QFileInfo(path).fileName()},
                                         {u"ok"_s, file.ok()},
                                         {u"reason"_s, file.reason},
                                         {u"cachedBytes"_s, shelf.cachedBytes()}});
    if (file.ok() && &shelf == &m_music)
        m_features.music->takePreloadedTrack(path);
    schedule();
}

} // namespace kest::qtquick
