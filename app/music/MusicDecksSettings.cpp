// The mixer, the modes and the view.
#include "music/MusicDecks.h"

#include "music/MusicPlaylists.h"
#include "recovery/EventRecovery.h"

#include <cmath>

namespace kest::qtquick {

namespace {

template <typename T>
bool take(T &setting, const T &value)
{
    return std::exchange(setting, value) != value;
}

} // namespace

// --- The mixer -------------------------------------------------------------------------------------------------------

bool MusicDecks::setNumber(double &setting, double value, const QString &status)
{
    if (std::abs(setting - value) < 0.0001)
        return false;
    setting = value;
    if (!status.isEmpty())
        say(status);
    saveSoon();
    publishDerivedState();
    return true;
}

void MusicDecks::setGain(double &setting, double value)
{
    setNumber(setting, kest_settings_clamp_volume(value, kest_core_default_scale()));
}

void MusicDecks::setSeconds(double &setting, double value)
{
    setNumber(setting, kest_settings_clamp_fade_seconds(value));
}

void MusicDecks::setFillerVolume(double value)
{
    const double volume = kest_settings_clamp_volume(value, kest_core_default_value_045());
    if (setNumber(settings.fillerVolume, volume, u"Music volume %1%"_s.arg(std::lround(volume * 100))))
        m_features.recovery->autosaveSoon();
}

void MusicDecks::setFillerCrossfader(double value)
{
    stopCrossfade();
    const double position = kest_settings_clamp_crossfader(value);
    const QString status = u"Music crossfader %1%"_s.arg(std::lround(kest_filler_crossfader_mix(position) * 100));
    if (!setNumber(settings.fillerCrossfader, position, status))
        publishDerivedState(); // a crossfade may have ended
    finishEndedDeck();
}

void MusicDecks::setFillerCrossfaderCurve(const QString &value)
{
    changeControl(settings.fillerCrossfaderCurve, coreText(kest_settings_normalize_crossfader_curve(value.toUtf8())));
}

void MusicDecks::toggleFillerDeckAutoFade(bool deckA)
{
    bool &enabled = deckA ? settings.fillerDeckAAutoFadeEnabled : settings.fillerDeckBAutoFadeEnabled;
    changeControl(enabled, !enabled);
}

// --- The modes -------------------------------------------------------------------------------------------------------

void MusicDecks::setFillerMode(const QString &value)
{
    if (!take(settings.fillerMode, coreText(kest_settings_normalize_filler_mode(value.toUtf8()))))
        return;
    if (!fillerEnabled()) {
        silence();
        followTracks();
    }
    saveDecks();
    tell(u"Music mode: %1"_s.arg(settings.fillerMode));
}

void MusicDecks::setFillerDeckMode(const QString &value)
{
    if (!take(settings.fillerDeckMode, normalizedDeckMode(value)))
        return;
    if (settings.fillerDeckMode == u"single") {
        stopCrossfade();
        silence(DeckId::B);
        if (m_decks.a.isRunning())
            settings.fillerCrossfader = crossfaderEnd(DeckId::A);
        followTracks();
    }
    saveDecks();
    Q_EMIT m_notify.changed();
    finishEndedDeck();
}

void MusicDecks::setFillerShuffle(bool value)
{
    if (!take(settings.fillerShuffle, value))
        return;
    apply(fillerOrderTransition(state()));
    saveDecks();
    tell(value ? u"Music shuffle enabled"_s : u"Music shuffle disabled"_s);
}

void MusicDecks::setFillerTrackBehavior(const QString &value)
{
    if (!take(settings.fillerTrackBehavior, normalizedTrackBehavior(value)))
        return;
    m_features.playlists->forgetConsumedTracks();
    cueFillerDeckB();
    followTracks();
    saveDecks();
    tell(consumesTracks() ? u"Played Music leaves the playlist, until you choose Retain"_s
                          : u"Played Music stays in the playlist"_s);
}

// --- The view --------------------------------------------------------------------------------------------------------

void MusicDecks::setShowFillerDeckEqualizer(bool value)
{
    change(settings.showFillerDeckEqualizer, value, &OperatorSignals::changed,
           value ? u"Music deck EQ visible"_s : u"Music deck EQ hidden"_s);
}

void MusicDecks::setFillerDeckAEqualizerVisible(bool value)
{
    change(settings.fillerDeckAEqualizerVisible, value, &OperatorSignals::changed);
}

void MusicDecks::setFillerDeckBEqualizerVisible(bool value)
{
    change(settings.fillerDeckBEqualizerVisible, value, &OperatorSignals::changed);
}

void MusicDecks::cycleFillerDeckView()
{
    bool &a = settings.fillerDeckAEqualizerVisible, &b = settings.fillerDeckBEqualizerVisible;
    const bool showsA = settings.showFillerDeckEqualizer && a && !b;
    const bool showsB = settings.showFillerDeckEqualizer && b && !a;
    a = !showsA && !showsB;
    b = showsA;
    settings.showFillerDeckEqualizer = a || b;
    settings.fillerDeckMode = u"dual"_s;
    saveDecks();
    tell(a ? u"Music view: A+EQ"_s : b ? u"Music view: EQ+B"_s : u"Music view: A+B"_s);
}

void MusicDecks::showFillerDialog()
{
    m_fillerDialogVisible = true;
    tell(u"Music visible"_s);
}

void MusicDecks::hideFillerDialog()
{
    m_fillerDialogVisible = false;
    tell(u"Music hidden"_s);
}

} // namespace kest::qtquick
