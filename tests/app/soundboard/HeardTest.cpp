// The real window plays clips into a silent room.
#include "SoundServer.h"
#include "platform/AudioOutputWatch.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "shell/KestQtQuickApp.h"
#include "sound/AudioOutputs.h"
#include "soundboard/Soundboard.h"

#include <QAudioDevice>
#include <QMediaDevices>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;

namespace {

struct ClipsInTheRoom : testing::Test
{
    void SetUp() override
    {
        qputenv("KEST_REAL_MEDIA_SMOKE", "1");
        qml_register_types_KestQtQuick();
        program = std::make_unique<KestQtQuickApp>();
        program->operatorState().profiles->completeStartupProfileSelection();
        ASSERT_TRUE(program->load());
        ASSERT_TRUE(QTest::qWaitFor([this] { return board().controller()->initialized(); }, 30s));
    }
    void TearDown() override { qunsetenv("KEST_REAL_MEDIA_SMOKE"); }

    Soundboard &board() { return *program->operatorState().soundboardClips; }
    bool cheerStartsOn(const QString &output)
    {
        Listener room(output);
        board().playSoundboardClip(1);
        return QTest::qWaitFor([&] { return room.loudest() > 0.1; }, 10s);
    }
    bool cheerIsHeardOn(const QString &output)
    {
        const bool heard = cheerStartsOn(output);
        Listener room(output);
        board().playSoundboardClip(1);
        EXPECT_LT(room.ringsFor(), 2000) << "after the second press";
        return heard;
    }

    bool endsForWantOfAnOutput()
    {
        return QTest::qWaitFor([this] { return board().activeSoundboardClip().isEmpty(); }, 5s) &&
               program->operatorState().property("status") ==
                   u"Soundboard error: No audio output device is available"_s;
    }

    SoundServer &server = SoundServer::instance();
    std::unique_ptr<KestQtQuickApp> program;
};

TEST_F(ClipsInTheRoom, GoOnWhenTheDefaultOutputIsUnplugged)
{
    const QByteArray module = server.addOutput(u"third"_s);
    server.control({u"set-default-sink"_s, u"third"_s});
    ASSERT_TRUE(QTest::qWaitFor([] { return QMediaDevices::defaultAudioOutput().id() == "third"; }));
    EXPECT_TRUE(cheerIsHeardOn(u"third"_s));
    server.removeOutput(module);
    server.control({u"set-default-sink"_s, u"first"_s});
    EXPECT_TRUE(cheerIsHeardOn(u"first"_s));
}

TEST_F(ClipsInTheRoom, FollowTheChosenOutputAndTheMasterVolume)
{
    KestQtQuickOperatorState &state = program->operatorState();
    state.audioOutputs->setAudioOutputDeviceId(u"second"_s);
    EXPECT_TRUE(cheerIsHeardOn(u"second"_s));
    state.volumes->setAppVolume(0.05);
    Listener room(u"second"_s);
    double peak = 0;
    board().playSoundboardClip(1);
    EXPECT_TRUE(QTest::qWaitFor(
        [&] {
            peak = std::max(peak, room.loudest());
            return board().activeSoundboardClip().isEmpty();
        },
        30s));
    EXPECT_GT(peak, 0.002);
    EXPECT_LT(peak, 0.06);
    state.volumes->setAppVolume(1);
    state.audioOutputs->setAudioOutputDeviceId({});
}

/// Qt's player makes its sound on a thread that ends with the clip.
TEST_F(ClipsInTheRoom, PlayAgainWhenTheServerIsBack)
{
    EXPECT_TRUE(cheerIsHeardOn(u"first"_s));
    server.stop();
    ASSERT_TRUE(QTest::qWaitFor([] { return AudioOutputWatch::outputs().isEmpty(); }));
    server.start();
    ASSERT_TRUE(QTest::qWaitFor([] { return !AudioOutputWatch::outputs().isEmpty(); }, 30s));
    EXPECT_TRUE(cheerIsHeardOn(u"first"_s));
}

/// Qt's player would write on to an output that has ended.
TEST_F(ClipsInTheRoom, EndWithTheServer)
{
    ASSERT_TRUE(cheerStartsOn(u"first"_s));
    server.stop();
    EXPECT_TRUE(endsForWantOfAnOutput());
    server.start();
    ASSERT_TRUE(QTest::qWaitFor([] { return !AudioOutputWatch::outputs().isEmpty(); }, 30s));
    EXPECT_TRUE(cheerIsHeardOn(u"first"_s));
}

TEST_F(ClipsInTheRoom, EndWithTheLastOutputAndPlayWhenOneComes)
{
    ASSERT_TRUE(cheerStartsOn(u"first"_s));
    server.control({u"unload-module"_s, u"module-null-sink"_s});
    EXPECT_TRUE(endsForWantOfAnOutput());
    board().playSoundboardClip(1);
    EXPECT_TRUE(endsForWantOfAnOutput());

    for (const QString &output : {u"first"_s, u"second"_s})
        server.addOutput(output);
    server.control({u"set-default-sink"_s, u"first"_s});
    ASSERT_TRUE(QTest::qWaitFor([] { return QMediaDevices::defaultAudioOutput().id() == "first"; }));
    EXPECT_TRUE(cheerIsHeardOn(u"first"_s));
}

} // namespace
