// The equalizer as it follows the singers of a night, and those of the Music decks.
#include "EventFixture.h"
#include "SoundServer.h"

#include "playback/Transport.h"
#include "rotation/QueueActivation.h"
#include "settings/Settings.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"
#include "sound/EqualizerFiles.h"
#include "sound/KeyAndTempo.h"

#include <QFile>

#include <cmath>

using namespace kest::qtquick;

namespace {

struct SingersEqualizer : kest::test::Event
{
    int ann = sing("Ann"), bob = sing("Bob");
    Equalizer &equalizer = *state.equalizer;

    void goLive(int singerId)
    {
        queue(singerId, {QString("song %1").arg(singerId)});
        state.activation->activateQueueEntryNow(kest_core_queue_id(core, 0), singerId, kest_core_queue_song_id(core, 0),
                                                false);
    }
    double band(int index) const { return equalizer.equalizerGains()[index].toDouble(); }
};

} // namespace

TEST_F(SingersEqualizer, EverySingerGetsTheirOwnBack)
{
    goLive(ann);
    equalizer.setEqualizerBandGain(2, 5);
    goLive(bob);
    equalizer.resetEqualizer();
    equalizer.setEqualizerBandGain(2, -3);
    goLive(ann);
    EXPECT_EQ(band(2), 5);
    goLive(bob);
    EXPECT_EQ(band(2), -3);
}

TEST_F(SingersEqualizer, OutlivesAChangeOfVenueOrProfile)
{
    goLive(ann);
    equalizer.setEqualizerBandGain(2, 5);
    state.settings->applyDJProfileSettings(state.settings->defaultDJProfileSettings());
    EXPECT_EQ(band(2), 5) << "Ann is still on stage";

    state.currentSong->performanceUnloaded();
    kest_core_clear_current(core); // as a restored night takes the place of this one
    state.settings->applyDJProfileSettings(state.settings->defaultDJProfileSettings());
    EXPECT_EQ(band(2), 0);
    state.refreshPublishedState();
    goLive(ann);
    EXPECT_EQ(band(2), 5);
}

TEST_F(SingersEqualizer, IsFoundByNameWhenTheIdHasChanged)
{
    ASSERT_TRUE(saveEqualizerPresetFile(singerEqualizerPath(901, "Cid"), QVariantList(15, 3.0), "singer"));
    ASSERT_TRUE(saveEqualizerPresetFile(singerEqualizerPath(902, "El-Cid"), QVariantList(15, -6.0), "singer"));
    goLive(sing("Cid"));
    EXPECT_EQ(band(0), 3);
}

TEST_F(SingersEqualizer, GainsAreBoundAndLinked)
{
    equalizer.setEqualizerBandGain(0, 20);
    EXPECT_EQ(status(), "Equalizer band 1 set to 12.0 dB");
    equalizer.setEqualizerBandGain(0, std::nan(""));
    EXPECT_EQ(band(0), 0);
    equalizer.setEqualizerBandsLocked(true);
    equalizer.setEqualizerBandGain(4, 2);
    EXPECT_EQ(equalizer.equalizerGains(), QVariantList(15, 2.0));
    equalizer.setEqualizerBandGain(15, 9);
    EXPECT_EQ(equalizer.equalizerGains(), QVariantList(15, 2.0));
}

TEST_F(SingersEqualizer, DamagedFilesAreNotUsed)
{
    ASSERT_TRUE(saveEqualizerPresetFile(singerDefaultEqualizerPath(), QVariantList(15, 4.0), "singerDefault"));
    EXPECT_EQ(loadEqualizerGainsFile(singerDefaultEqualizerPath()), QVariantList(15, 4.0));
    QFile file(singerDefaultEqualizerPath());
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(R"({"gains": [1, 2, 3]})");
    file.close();
    EXPECT_FALSE(loadEqualizerGainsFile(singerDefaultEqualizerPath()));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(R"({"gains": ["x", 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16]})");
    file.close();
    EXPECT_EQ(loadEqualizerGainsFile(singerDefaultEqualizerPath()),
              (QVariantList{0.0, 2.0, 3.0, 4.0, 5.0, 6.0, 7.0, 8.0, 9.0, 10.0, 11.0, 12.0, 12.0, 12.0, 12.0}));
    EXPECT_EQ(singerEqualizerPath(7, " ../Ann Marie! ").section('/', -2), "singers/7-.._Ann_Marie_.json");
}

TEST_F(SingersEqualizer, KeyAndTempoAreForOneVoice)
{
    KeyAndTempo &voice = *state.keyAndTempo;
    for (const int singer : {ann, bob})
        queue(singer, {QString("first of %1").arg(singer), QString("second of %1").arg(singer)});
    state.transport->playPause();
    voice.setPlaybackKeySemitones(3);
    voice.setPlaybackTempo(1.2);
    state.transport->stopPlayback();
    state.transport->playPause();
    EXPECT_EQ(voice.playbackKeySemitones(), 3) << "the same singer tries again";

    state.transport->nextPerformance();
    EXPECT_EQ(voice.playbackKeySemitones(), 0);
    EXPECT_EQ(voice.playbackTempo(), 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == "Key 0 and tempo 1.00x again for the next singer"; }));

    voice.setPlaybackKeySemitones(-2);
    state.transport->finishCurrentPlayback();
    EXPECT_EQ(voice.playbackKeySemitones(), 0);
    voice.setPlaybackKeySemitones(4); // for the next one
    state.transport->nextPerformance();
    state.transport->playPause();
    EXPECT_EQ(voice.playbackKeySemitones(), 4);
}

TEST(DeckEqualizer, ShapesItsOwnDeckAtHalfStrength)
{
    SoundServer::instance();
    KestQtQuickOperatorState state;
    Equalizer &equalizer = *state.equalizer;
    const auto settlesAt = [](KestQtQuickAudioProcessor &deck, double peak) {
        const auto reached = [&] {
            Q_EMIT deck.audioBufferOutput()->audioBufferReceived(tone(20));
            QTest::qWait(20);
            return std::abs(deck.peakAmplitude() - peak) < 0.02;
        };
        return QTest::qWaitFor(reached, 8000);
    };
    constexpr int bandOfTheTone = 6;

    equalizer.setFillerDeckEqualizerBandGain(true, bandOfTheTone, -20);
    equalizer.setFillerDeckEqualizerBandGain(false, 15, 3);
    EXPECT_EQ(state.property("status").toString(), "Deck B EQ band 7 set to -12.0 dB");
    EXPECT_TRUE(equalizer.fillerEqualizerRouteEnabled());
    EXPECT_TRUE(settlesAt(state.sound->deckB(), 0.25)) << state.sound->deckB().peakAmplitude();
    EXPECT_TRUE(settlesAt(state.sound->deckA(), 0.5)) << state.sound->deckA().peakAmplitude();

    equalizer.resetFillerDeckEqualizer(true);
    EXPECT_EQ(state.property("status").toString(), "Deck B EQ reset to flat");
    EXPECT_FALSE(equalizer.fillerEqualizerRouteEnabled());
    EXPECT_TRUE(settlesAt(state.sound->deckB(), 0.5)) << state.sound->deckB().peakAmplitude();
}
