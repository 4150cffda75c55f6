// The decks play from memory only: a drive that stalls or is pulled must not be heard.
#include "music/MusicDecks.h"

#include "base/SessionTrace.h"
#include "music/MusicPlaylists.h"
#include "playback/MediaFile.h"
#include "playback/MediaPreloads.h"

#include <QFileInfo>

namespace kest::qtquick {

namespace {

constexpr int preloadedTracks = 16;

QJsonObject traced(DeckId id, const QString &path)
{
    return {{u"deck"_s, deckLetter(id)}, {u"path"_s, QFileInfo(path).fileName()}};
}

} // namespace

void MusicDecks::activateFillerMediaBufferForDeck(DeckId id, DeckMedia request)
{
    Feed &feed = m_feeds[id];
    const QString path = trackPath(id);
    const bool isAnotherTrack = std::exchange(feed.track, path) != path;
    if (isAnotherTrack)
        m_decks[id].durationMilliseconds = 0;
    else if (request == DeckMedia::Follow)
        return;
    // A player that has failed says so once. It needs the track anew to play it, or to fail again.
    const bool hasFailed = std::exchange(m_decks[id].failed, false);
    if (feed.buffer.holds(path)) {
        if (request == DeckMedia::Restart || hasFailed)
            publishTrack(id, feed.buffer.bytes(), u"active-rewind"_s);
        return;
    }
    if (const QByteArray preloaded = m_features.preloads->preloadedMusic(path); !preloaded.isEmpty()) {
        publishTrack(id, preloaded, u"preload"_s);
        return;
    }
    if (isAnotherTrack) {
        feed.read.cancel();
        feed.buffer.release();
        Q_EMIT m_notify.fillerMediaSourceChanged(id == DeckId::A);
    }
    if (request != DeckMedia::Follow && !path.isEmpty() && !feed.read.isRunning())
        readTrack(id);
}

void MusicDecks::readTrack(DeckId id)
{
    Feed &feed = m_feeds[id];
    writeSessionTrace(u"filler.preload.miss"_s, traced(id, feed.track));
    inBackground<MediaRead>(
        feed.read, mediaReader(feed.track, drivePatience),
        [this, id](const MediaRead &file) {
            if (file.ok())
                publishTrack(id, file.bytes, u"active-load"_s);
            else
                reportUnread(id, file);
            scheduleFillerMediaPreloads();
        },
        [this, id](const QString &) { reportUnread(id, MediaRead::abandoned()); }, Lane::Playback);
}

void MusicDecks::publishTrack(DeckId id, const QByteArray &bytes, const QString &source)
{
    Feed &feed = m_feeds[id];
    feed.read.cancel();
    feed.buffer.hold(feed.track, bytes);
    QJsonObject details = traced(id, feed.track);
    details.insert(u"bytes"_s, bytes.size());
    details.insert(u"source"_s, source);
    if (source == u"preload")
        details.insert(u"cached"_s, m_features.preloads->preloadedMusicTracks());
    writeSessionTrace(u"filler.preload.activate"_s, details);
    Q_EMIT m_notify.fillerMediaSourceChanged(id == DeckId::A);
}

void MusicDecks::reportUnread(DeckId id, const MediaRead &file)
{
    reportFillerError(id == DeckId::A, file.failureText());
}

QStringList MusicDecks::tracksBeingRead() const
{
    QStringList tracks;
    for (const DeckId id : bothDecks) {
        if (m_feeds[id].read.isRunning())
            tracks.append(m_feeds[id].track);
    }
    return tracks;
}

void MusicDecks::scheduleFillerMediaPreloads()
{
    m_features.preloads->wantMusic(fillerPreloadPaths(state(), preloadedTracks));
}

void MusicDecks::takePreloadedTrack(const QString &path)
{
    for (const DeckId id : bothDecks) {
        if (trackPath(id) == path && !media(id).holds(path))
            activateFillerMediaBufferForDeck(id, DeckMedia::Activate);
    }
}

} // namespace kest::qtquick
