// Nights of the two Music decks.
#include "selftest/Scenarios.h"

#include "music/MusicDecks.h"
#include "selftest/Workflow.h"
#include "sound/AudioRoutes.h"
#include "sound/Effects.h"
#include "sound/Equalizer.h"

#include <QQuickItem>
#include <QQuickWindow>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

using Show = KestQtQuickOperatorState;

/// Expects each of these to be true, beside `values`.
QJsonObject all(std::initializer_list<const char *> flags, QJsonObject values = {})
{
    for (const char *flag : flags)
        values.insert(QLatin1StringView(flag), true);
    return values;
}

void observeDeck(QJsonObject &seen, const Show &show, DeckId id)
{
    constexpr double live = 0.005;
    const bool isA = id == DeckId::A;
    const KestQtQuickAudioProcessor &processor = isA ? show.sound->deckA() : show.sound->deckB();
    const QVariantList bands =
        isA ? show.equalizer->fillerDeckAEqualizerMeterLevels() : show.equalizer->fillerDeckBEqualizerMeterLevels();
    double spectrum = 0;
    for (const QVariant &band : bands)
        spectrum = std::max(spectrum, band.toDouble());
    const double peak = processor.peakAmplitude();
    const DeckStatus status = show.music->deck(id).status;
    const QVariantMap snapshot = processor.bufferSnapshot();
    const QJsonObject deck{{"Spectrum", spectrum},
                           {"SpectrumLive", spectrum > live},
                           {"SpectrumSilent", spectrum == 0},
                           {"SpectrumEnabled", snapshot.value(u"spectralMeterEnabled"_s).toBool()},
                           {"Peak", peak},
                           {"PeakLive", peak > live},
                           {"PeakSilent", peak == 0},
                           {"Playing", status == DeckStatus::Playing},
                           {"Paused", status == DeckStatus::Paused},
                           {"Idle", status == DeckStatus::Idle},
                           {"Title", isA ? show.music->fillerDeckATitle() : show.music->fillerDeckBTitle()}};
    for (auto value = deck.begin(); value != deck.end(); ++value)
        seen.insert(deckLetter(id).toLower() + value.key(), *value);
}

QJsonObject observeDecks(const Show &show, QJsonObject seen)
{
    for (const DeckId id : bothDecks)
        observeDeck(seen, show, id);
    seen.insert("crossfader", show.music->fillerCrossfader());
    return seen;
}

/// The number of the last change of the sound's controls that the deck's output has heard of.
quint64 appliedControls(const KestQtQuickAudioProcessor &processor)
{
    return processor.bufferSnapshot().value(u"appliedControlSequence"_s).toULongLong();
}

/// The same track on both decks, quietly, with nothing automatic.
void stageBothDecks(MusicDecks &music)
{
    music.setFillerAutoTransitionEnabled(false);
    music.setFillerDeckMode("dual");
    music.setFillerVolume(0.04);
    music.setFillerCrossfader(0);
    music.loadFillerTrackToDeck(0, true);
    music.loadFillerTrackToDeck(0, false);
}

void showEqualizerOf(MusicDecks &music, DeckId id)
{
    music.setShowFillerDeckEqualizer(true);
    music.setFillerDeckAEqualizerVisible(id == DeckId::A);
    music.setFillerDeckBEqualizerVisible(id == DeckId::B);
}

QVariantList transportSnapshot(const MusicDecks &music)
{
    return {music.fillerDeckAStatus(),
            music.fillerDeckBStatus(),
            music.fillerDeckAMediaUrl(),
            music.fillerDeckBMediaUrl(),
            music.fillerDeckAPositionMilliseconds(),
            music.fillerDeckBPositionMilliseconds(),
            music.fillerCrossfader()};
}

/// Without a turn of the event loop, in which the decks would move on.
bool clickInMusicWindow(Workflow &night, const QString &name)
{
    for (QQuickItem *item : night.window()->findChildren<QQuickItem *>(name)) {
        const QQuickWindow *window = item->window();
        if (item->isVisible() && window && window->isVisible() && window->title() == u"Kest Music")
            return QMetaObject::invokeMethod(item, "clicked", Qt::DirectConnection);
    }
    return false;
}

void checkFadeButtons(Workflow &night, QJsonObject &results)
{
    const MusicDecks &music = *night.operatorState.music;
    const struct
    {
        const char *button;
        bool a, b;
    } clicks[] = {{"fillerAutoFadeA", false, true},
                  {"fillerAutoFadeB", false, false},
                  {"fillerAutoFadeA", true, false},
                  {"fillerAutoFadeB", true, true}};
    const QVariantList before = transportSnapshot(music);
    bool independent = true, unchanged = true;
    for (const auto &click : clicks) {
        independent &= clickInMusicWindow(night, click.button) && music.fillerDeckAAutoFadeEnabled() == click.a &&
                       music.fillerDeckBAutoFadeEnabled() == click.b;
        unchanged &= transportSnapshot(music) == before;
    }
    results["fadeModesIndependent"] = independent;
    results["fadeTransportUnchanged"] = unchanged;
}

void checkHeader(Workflow &night, QJsonObject &results)
{
    const auto *header = night.window()->findChild<QQuickItem *>("fillerDialogHeader");
    const auto *first = night.window()->findChild<QQuickItem *>("fillerDialogDeckModeSelector");
    const auto *last = night.window()->findChild<QQuickItem *>("fillerDialogOrderSelector");
    const auto *close = header ? header->findChild<QQuickItem *>("dialogCloseButton") : nullptr;
    results["musicHeaderCentered"] = false;
    if (!first || !last || !close)
        return;
    const auto leftOf = [header](const QQuickItem *item) { return item->mapToItem(header, QPointF()).x(); };
    const double optionsEnd = leftOf(last) + last->width();
    const double offset = (leftOf(first) + optionsEnd - header->width()) / 2;
    results["musicHeaderOffset"] = offset;
    results["musicHeaderCentered"] =
        std::abs(offset) < 2 && header->width() - leftOf(close) - close->width() < 6 && optionsEnd < leftOf(close);
    night.savePicture(header->window(), ".music");
}

void addMeterSteps(Workflow &night, MusicDecks &music)
{
    const auto showA = [&music] { showEqualizerOf(music, DeckId::A); };
    const auto showB = [&music] { showEqualizerOf(music, DeckId::B); };
    night.addStep("Stage both Music decks independently", all({"aPaused", "bPaused"}), [&night, &music, showA] {
        music.showFillerDialog();
        night.bringToFront("Kest Music"); // the tracks are short: it must not be built while they play
        stageBothDecks(music);
        showA();
    });
    night.addStep("Deck A produces its own visible spectrum",
                  all({"aPlaying", "aSpectrumEnabled", "aSpectrumLive", "aPeakLive", "bPeakSilent"}),
                  [&music] { music.playPauseFillerDeckA(); });
    const QJsonObject onlyA = all({"bSpectrumSilent", "bPeakSilent", "aPeakLive"});
    const QJsonObject onlyB = all({"aSpectrumSilent", "aPeakSilent", "bPeakLive"});
    night.addStep("Showing paused Deck B never mirrors playing Deck A", all({"bSpectrumEnabled"}, onlyA), showB);
    night.addStep("Paused Deck B stays silent while Deck A continues", onlyA).holdMs = 250;
    night.addStep("Show Deck A again before pausing it", all({"aSpectrumEnabled", "aSpectrumLive"}), showA);
    night.addStep("Pause A while B plays and keep A's visible EQ silent",
                  all({"aPaused", "bPlaying", "aSpectrumEnabled"}, onlyB), [&music] {
                      music.playPauseFillerDeckB();
                      music.playPauseFillerDeckA();
                  });
    night.addStep("Paused Deck A stays silent while Deck B continues", onlyB).holdMs = 350;
    night.addStep("Deck B produces its own visible spectrum",
                  all({"bSpectrumEnabled", "bSpectrumLive", "bPeakLive", "aPeakSilent"}), showB);
    night.addStep("Pause B while A plays and keep B's visible EQ silent",
                  all({"bPaused", "aPlaying", "bSpectrumEnabled"}, onlyA), [&music] {
                      music.playPauseFillerDeckA();
                      music.playPauseFillerDeckB();
                  });
    night.addStep("Paused Deck B stays silent after swapping back", onlyA).holdMs = 350;
}

void addWindowSteps(Workflow &night, MusicDecks &music, const std::shared_ptr<QJsonObject> &results)
{
    const QJsonObject bothSound = all({"aPlaying", "bPlaying", "aPeakLive", "bPeakLive"});
    night.addStep("Both decks play before changing their fade modes", bothSound, [&music] {
        music.setShowFillerDeckEqualizer(false);
        music.setFillerDeckAAutoFadeEnabled(true);
        music.setFillerDeckBAutoFadeEnabled(true);
        music.playPauseFillerDeckB();
    });
    night.addStep("Music fade buttons preserve both transports and toggle independently",
                  all({"fadeModesIndependent", "fadeTransportUnchanged", "aPlaying", "bPlaying"}),
                  [&night, results] { checkFadeButtons(night, *results); });
    night.addStep("Both decks keep producing audio after fade toggles", bothSound).holdMs = 350;
    night.addStep("Music header centers options and keeps Close at the right", all({"musicHeaderCentered"}),
                  [&night, results] { checkHeader(night, *results); });
}

void addHandoffSteps(Workflow &night, MusicDecks &music)
{
    night.addStep("Stage selected playlist songs for manual transition", all({"aPlaying", "bPaused"}), [&music] {
        music.stopFillerDecks();
        music.setFillerAutoTransitionEnabled(true);
        music.setFillerAutoTransitionSeconds(0.05);
        music.setFillerFadeInSeconds(0);
        music.loadFillerTrackToDeck(0, true);
        music.loadFillerTrackToDeck(1, false);
        music.playPauseFillerDeckA();
    });
    night.addStep("Next on Deck A starts a handoff to Deck B's selected song",
                  all({"aPlaying", "bPlaying"},
                      {{"bTitle", "bell.mp3"}, {"statusText", "Manually transitioning from Music deck A to B"}}),
                  [&music] { music.nextFillerTrackForDeck(true); });
    night.addStep("Deck A handoff completes on Deck B", all({"aPaused", "bPlaying"}, {{"crossfader", 1}})).timeoutMs =
        2000;
    night.addStep("Next on Deck B starts a handoff to Deck A's selected song",
                  all({"aPlaying", "bPlaying"},
                      {{"aTitle", "applause.mp3"}, {"statusText", "Manually transitioning from Music deck B to A"}}),
                  [&music] { music.nextFillerTrackForDeck(false); });
    night.addStep("Deck B handoff completes on Deck A", all({"aPlaying", "bPaused"}, {{"crossfader", -1}})).timeoutMs =
        2000;
    night
        .addStep("Stopping Deck A leaves paused Deck B untouched", all({"aIdle", "bPaused"}),
                 [&music] { music.stopFillerDeck(true); })
        .holdMs = 350;
    night
        .addStep("Stopping both decks clears all metering",
                 all({"aPeakSilent", "bPeakSilent", "aSpectrumSilent", "bSpectrumSilent", "aIdle", "bIdle"}),
                 [&music] { music.stopFillerDecks(); })
        .holdMs = 350;
}

} // namespace

void musicEqualizerIsolation(Workflow &night, const NightClips &)
{
    Show &show = night.operatorState;
    const auto results = std::make_shared<QJsonObject>();
    night.extraObserver = [&show, results] { return observeDecks(show, *results); };
    addMeterSteps(night, *show.music);
    addWindowSteps(night, *show.music, results);
    addHandoffSteps(night, *show.music);
}

void effectsTapAgainstMusic(Workflow &night, const NightClips &)
{
    Show &show = night.operatorState;
    Effects &effects = *show.effects;
    const auto controlsBefore = std::make_shared<std::pair<quint64, quint64>>();
    night.extraObserver = [&show, &effects, controlsBefore] {
        return observeDecks(show, {{"aControlsApplied", appliedControls(show.sound->deckA()) > controlsBefore->first},
                                   {"bControlsApplied", appliedControls(show.sound->deckB()) > controlsBefore->second},
                                   {"armedEffectPattern", effects.armedEffectPattern()},
                                   {"activeEffectPattern", effects.activeEffectPattern()},
                                   {"echoMix", effects.echoMix()},
                                   {"echoDelayMilliseconds", effects.echoDelayMilliseconds()}});
    };
    night.addStep("Stage BM decks for the effects mock", all({"aPlaying", "bPlaying"}), [&music = *show.music] {
        stageBothDecks(music);
        music.playPauseFillerDeckA();
        music.playPauseFillerDeckB();
    });
    night.addStep("Arm Echo pattern training", {{"armedEffectPattern", "echo"}, {"activeEffectPattern", ""}},
                  [&effects] {
                      effects.setEchoMix(0.55);
                      effects.setEchoDelayMilliseconds(180);
                      effects.armEffectPattern("echo");
                  });
    const std::pair<const char *, Qt::Key> taps[] = {{"Record first Ctrl+Enter tap against BM", Qt::Key_Enter},
                                                     {"Record second Ctrl+Enter tap against BM", Qt::Key_Enter},
                                                     {"Record third Ctrl+Return tap against BM", Qt::Key_Return}};
    for (const auto &[name, key] : taps) {
        const auto tap = [&night, &effects, key] {
            night.sendKey(key, {}, Qt::ControlModifier);
            effects.tapArmedEffectPattern();
        };
        night.addStep(name, {{"armedEffectPattern", "echo"}}, tap).holdMs = 650;
    }
    const QJsonObject looping = all({"aPlaying", "bPlaying", "aControlsApplied", "bControlsApplied"},
                                    {{"armedEffectPattern", ""}, {"activeEffectPattern", "echo"}});
    night
        .addStep("Finish listening commits and loops Echo", looping,
                 [&show, &effects, controlsBefore] {
                     *controlsBefore = {appliedControls(show.sound->deckA()), appliedControls(show.sound->deckB())};
                     effects.finishArmedEffectPattern();
                 })
        .timeoutMs = 1200;
}

} // namespace kest::qtquick
