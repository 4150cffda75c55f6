#include "selftest/playback/DeckWatch.h"

#include "music/MusicDecks.h"
#include "shell/KestQtQuickApp.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"

#include <QAudioBuffer>
#include <QMediaPlayer>

#include <algorithm>

namespace kest::qtquick {

DeckWatch::DeckWatch(KestQtQuickApp &app) : m_show(app.operatorState()), m_objects(app)
{
    for (const WatchedDeck deck : watchedDecks) {
        connect(&processor(deck), &KestQtQuickAudioProcessor::routeError, this,
                [this](const QString &error) { m_audioRouteErrors.append(error); });
        connect(processor(deck).audioBufferOutput(), &QAudioBufferOutput::audioBufferReceived, this,
                [this, deck](const QAudioBuffer &buffer) {
                    if (!buffer.isValid() || buffer.frameCount() <= 0)
                        return;
                    ++m_buffers[deck];
                    if (onBuffer)
                        onBuffer(deck);
                });
    }
}

QMediaPlayer *DeckWatch::player(WatchedDeck deck)
{
    static const PerWatchedDeck<QString> names{
        {u"karaokeMediaPlayer"_s, u"fillerMediaPlayerA"_s, u"fillerMediaPlayerB"_s}};
    return qobject_cast<QMediaPlayer *>(m_objects.find(names[deck]));
}

KestQtQuickAudioProcessor &DeckWatch::processor(WatchedDeck deck) const
{
    return *m_show.sound->all()[size_t(deck)];
}

bool DeckWatch::isPlaying(WatchedDeck deck) const
{
    if (deck == WatchedDeck::Karaoke)
        return EventReader(m_show.core.get()).isPlaying();
    return m_show.music->deck(deckFromFlag(deck == WatchedDeck::MusicA)).status == DeckStatus::Playing;
}

double DeckWatch::spectralLevel(WatchedDeck deck) const
{
    const Equalizer &equalizer = *m_show.equalizer;
    const QVariantList bands = deck == WatchedDeck::Karaoke  ? equalizer.equalizerMeterLevels()
                               : deck == WatchedDeck::MusicA ? equalizer.fillerDeckAEqualizerMeterLevels()
                                                             : equalizer.fillerDeckBEqualizerMeterLevels();
    double level = 0;
    for (const QVariant &band : bands)
        level = std::max(level, band.toDouble());
    return level;
}

void FrameCadence::addFrame(qint64 now)
{
    if (lastFrame >= 0) {
        totalGap += now - lastFrame;
        maxGap = std::max(maxGap, now - lastFrame);
    }
    lastFrame = now;
    ++frames;
}

} // namespace kest::qtquick
