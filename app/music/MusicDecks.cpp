#include "music/MusicDecks.h"

#include "music/MusicPlaylists.h"

namespace kest::qtquick {

void MusicDecks::setFillerDeckAEqualizerVisible(bool value)
{
    change(settings.fillerDeckAEqualizerVisible, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerDeckBEqualizerVisible(bool value)
{
    change(settings.fillerDeckBEqualizerVisible, value, &OperatorSignals::changed);
}

void MusicDecks::setShowFillerDeckEqualizer(bool value)
{
    change(settings.showFillerDeckEqualizer, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerMode(const QString &value)
{
    change(settings.fillerMode, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerShuffle(bool value)
{
    change(settings.fillerShuffle, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerTrackBehavior(const QString &value)
{
    change(settings.fillerTrackBehavior, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerDeckMode(const QString &value)
{
    change(settings.fillerDeckMode, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerVolume(double value)
{
    change(settings.fillerVolume, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerCrossfader(double value)
{
    change(settings.fillerCrossfader, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerDeckAGain(double value)
{
    change(settings.fillerDeckAGain, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerDeckBGain(double value)
{
    change(settings.fillerDeckBGain, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerFadeInSeconds(double value)
{
    change(settings.fillerFadeInSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerFadeOutSeconds(double value)
{
    change(settings.fillerFadeOutSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerAutoTransitionSeconds(double value)
{
    change(settings.fillerAutoTransitionSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerAutoTransitionEnabled(bool value)
{
    change(settings.fillerAutoTransitionEnabled, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerDeckAAutoFadeEnabled(bool value)
{
    change(settings.fillerDeckAAutoFadeEnabled, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerDeckBAutoFadeEnabled(bool value)
{
    change(settings.fillerDeckBAutoFadeEnabled, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::setFillerCrossfaderCurve(const QString &value)
{
    change(settings.fillerCrossfaderCurve, value, &OperatorSignals::playbackControlsChanged);
}

void MusicDecks::cycleFillerDeckView() {}

void MusicDecks::cueDeckB()
{
    const MusicPlaylists::Settings &music = m_features.playlists->settings;
    const int tracks = int(music.fillerTracks.size()), deckA = settings.fillerDeckAIndex;
    m_fillerDeckBIndex = -1;
    m_fillerDeckBPositionMilliseconds = m_fillerDeckBDurationMilliseconds = 0;
    for (int step = 1; deckA >= 0 && step <= tracks && m_fillerDeckBIndex < 0; ++step) {
        if (const int index = (deckA + step) % tracks; !music.deckBConsumedTracks.contains(music.fillerTracks[index]))
            m_fillerDeckBIndex = index;
    }
}

void MusicDecks::showFillerDialog()
{
    m_fillerDialogVisible = true;
    say(u"Music visible"_s);
    Q_EMIT m_notify.changed();
}

void MusicDecks::hideFillerDialog() {}

void MusicDecks::selectFillerTrack(int) {}

void MusicDecks::loadFillerTrackToDeck(int, bool) {}

void MusicDecks::ejectFillerDeck(bool) {}

void MusicDecks::previousFillerTrack() {}

void MusicDecks::nextFillerTrack() {}

void MusicDecks::previousFillerTrackForDeck(bool) {}

void MusicDecks::nextFillerTrackForDeck(bool) {}

void MusicDecks::loadFillerPlaylistTrackForDeck(int, bool) {}

void MusicDecks::toggleFillerAutoplay() {}

void MusicDecks::toggleFillerDeckAutoFade(bool) {}

void MusicDecks::playPauseFillerDeckA() {}

void MusicDecks::playPauseFillerDeckB() {}

void MusicDecks::stopFillerDecks() {}

void MusicDecks::stopFillerDeck(bool) {}

void MusicDecks::updateFillerDeckProgress(bool, double, double) {}

void MusicDecks::finishFillerDeck(bool) {}

void MusicDecks::completeFillerFadeOut(bool) {}

void MusicDecks::reportFillerError(bool, const QString &) {}

void MusicDecks::startBetweenSingers() {}

void MusicDecks::fadeOutForKaraoke() {}

void MusicDecks::scheduleFillerMediaPreloads() {}

} // namespace kest::qtquick
