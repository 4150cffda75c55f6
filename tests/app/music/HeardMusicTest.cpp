// The real window plays tones into a silent room, and we read the level of each pitch over time.
#include "KaraokeFile.h"
#include "MusicFixture.h"
#include "SoundServer.h"

#include "base/Clock.h"
#include "operator/PublishedState.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "reports/HistoryPanel.h"
#include "rotation/QueueActivation.h"
#include "shell/KestQtQuickApp.h"
#include "sound/AudioOutputs.h"
#include "sound/AudioRoutes.h"

#include <QDropEvent>
#include <QMimeData>
#include <QQuickItem>
#include <QQuickWindow>

#include <complex>
#include <random>

extern void qml_register_types_KestQtQuick();

using namespace kest::test;

namespace {

constexpr int firstPitch = 2000, secondPitch = 3000, songPitch = 1000;
constexpr double framesPerSecond = 50;

/// Records from its making. A level is read every 20 ms, as a share of a track at full volume.
class Recording
{
public:
    Recording()
    {
        m_recorder.start(u"parec"_s, {u"--device=first.monitor"_s, u"--format=float32le"_s, u"--rate=48000"_s,
                                      u"--channels=1"_s, u"--raw"_s, u"--latency-msec=5"_s});
        EXPECT_TRUE(m_recorder.waitForReadyRead());
    }
    ~Recording()
    {
        m_recorder.terminate();
        m_recorder.waitForFinished();
    }

    QList<double> levels(int pitch)
    {
        constexpr int frame = 960;
        constexpr double fullVolume = 0.5 * 0.8 * 0.5; // the tone, the application, the Music
        m_bytes += m_recorder.readAll();
        const auto *samples = reinterpret_cast<const float *>(m_bytes.constData());
        QList<double> &levels = m_levels[pitch];
        while ((levels.size() + 1) * frame * 4 <= m_bytes.size()) {
            std::complex<double> sum;
            for (int i = 0; i < frame; ++i)
                sum += double(samples[levels.size() * frame + i]) * std::polar(1.0, 2 * M_PI * pitch * i / 48000);
            levels.append(2 * std::abs(sum) / frame / fullVolume);
        }
        return levels;
    }
    /// The longest stretch of silence since that frame, in milliseconds.
    int longestSilence(qsizetype since)
    {
        int hole = 0, longest = 0;
        const QList<double> first = levels(firstPitch), second = levels(secondPitch), song = levels(songPitch);
        for (qsizetype at = since; at < std::min({first.size(), second.size(), song.size()}); ++at)
            longest = std::max(longest, hole = first[at] + second[at] + song[at] < 0.05 ? hole + 20 : 0);
        return longest;
    }
    double now(int pitch)
    {
        const QList<double> all = levels(pitch);
        return all.isEmpty() ? 0 : all.last();
    }

private:
    QProcess m_recorder;
    QByteArray m_bytes;
    QHash<int, QList<double>> m_levels;
};

/// The first frame from `from` on whose level is beyond the mark, upwards or downwards.
qsizetype crossing(const QList<double> &levels, double mark, bool upwards, qsizetype from = 0)
{
    while (from < levels.size() && (levels[from] > mark) != upwards)
        ++from;
    return from;
}

struct HeardMusic : testing::Test
{
    HeardMusic()
    {
        qputenv("KEST_REAL_MEDIA_SMOKE", "1");
        SoundServer::instance();
        qml_register_types_KestQtQuick();
        program = std::make_unique<KestQtQuickApp>();
        program->operatorState().profiles->completeStartupProfileSelection();
        state().session->confirmSessionReady();
        state().windows->setSafetyMode(false);
        state().volumes->setAppVolume(0.8);
        decks().setFillerVolume(0.5);
        EXPECT_TRUE(program->load());
    }
    ~HeardMusic() override { qunsetenv("KEST_REAL_MEDIA_SMOKE"); }

    KestQtQuickOperatorState &state() { return program->operatorState(); }
    MusicDecks &decks() { return *state().music; }
    static bool await(const std::function<bool()> &condition) { return QTest::qWaitFor(condition, 60000); }

    void add(const QString &path)
    {
        state().playlists->addFillerTrack(path);
        ASSERT_TRUE(await([this] { return state().mediaWorkInFlight == 0; }));
    }
    QString makeTone(int pitch, double seconds)
    {
        const QString path = folder.filePath(u"%1.wav"_s.arg(pitch));
        const QString tone = u"aevalsrc='0.5*sin(2*PI*%1*t)':c=stereo:s=48000:d=%2"_s.arg(pitch).arg(seconds);
        EXPECT_EQ(QProcess::execute("ffmpeg", {"-loglevel", "error", "-f", "lavfi", "-i", tone, path}), 0);
        return path;
    }
    void addTone(int pitch, double seconds) { add(makeTone(pitch, seconds)); }

    QTemporaryDir folder;
    std::unique_ptr<KestQtQuickApp> program;
};

} // namespace

TEST_F(HeardMusic, FadesAndCrossfadesFollowTheirCurves)
{
    addTone(firstPitch, 30);
    addTone(secondPitch, 30);
    decks().setFillerFadeInSeconds(2);
    decks().setFillerFadeOutSeconds(2);
    decks().setFillerAutoTransitionSeconds(3);
    Recording room;
    decks().toggleFillerAutoplay();
    ASSERT_TRUE(await([&] { return decks().fillerDeckAStatus() == "playing" && room.now(firstPitch) > 0.97; }));
    decks().nextFillerTrack();
    ASSERT_TRUE(await([&] { return decks().fillerDeckAStatus() == "paused" && room.now(secondPitch) > 0.97; }));
    decks().fadeOutForKaraoke();
    ASSERT_TRUE(await([&] { return decks().fillerDeckBStatus() == "paused" && room.now(secondPitch) < 0.01; }));

    const QList<double> first = room.levels(firstPitch), second = room.levels(secondPitch);
    // A straight line of two seconds takes half a second for each quarter.
    const auto secondsBetween = [](const QList<double> &levels, double from, double to, qsizetype start) {
        return double(crossing(levels, to, to > from, start) - crossing(levels, from, to > from, start)) /
               framesPerSecond;
    };
    const qsizetype crossed = crossing(second, 0.97, true);
    for (const double quarter : {0.25, 0.5}) {
        EXPECT_NEAR(secondsBetween(first, quarter, quarter + 0.25, 0), 0.5, 0.2);
        EXPECT_NEAR(secondsBetween(second, quarter + 0.25, quarter, crossed), 0.5, 0.2);
    }
    EXPECT_GT(secondsBetween(second, 0.08, 0.02, crossed), 0.05) << "the end of the fade is cut off";
    EXPECT_GT(secondsBetween(first, 0.08, 0.02, crossing(first, 0.97, true)), 0.05)
        << "the end of the crossfade is cut off";
    qsizetype middle = crossing(second, 0.3, true);
    while (middle < crossed && second[middle] < first.value(middle))
        ++middle;
    EXPECT_NEAR(second.value(middle), 0.71, 0.08);
    EXPECT_LT(std::ranges::max(first + second), 1.03);
}

TEST_F(HeardMusic, MakesWayForEveryStartOfASong)
{
    addTone(firstPitch, 60);
    addTone(secondPitch, 60);
    decks().setFillerMode("between");
    ASSERT_TRUE(makeKaraokeSong(folder.filePath("song"), 60));
    ASSERT_TRUE(state().rotation->addSinger("Ann"));
    const auto queueSong = [this] {
        const int before = kest_core_queue_count(state().core.get());
        const QByteArray path = folder.filePath("song.mp3").toUtf8();
        kest_core *core = state().core.get();
        const int known = kest_core_song_id_for_path(core, path);
        kest_core_enqueue(core, known > 0 ? known : kest_core_add_song(core, path, "Song", "Artist", "mp3"),
                          kest_core_singer_id(core, 0));
        state().refreshPublishedState();
        return before;
    };
    Transport &transport = *state().transport;
    const struct
    {
        const char *name;
        std::function<void()> start, end;
    } cases[] = {
        {"Play", [&] { transport.playPause(); },
         [&] {
             transport.playPause();
             decks().playPauseFillerDeckA();
         }},
        {"resume", [&] { transport.playPause(); }, [&] { transport.finishCurrentPlayback(); }},
        {"Play now",
         [&] {
             state().activation->requestQueueEntryActivation(queueSong(), true);
             state().activation->confirmQueueActivation();
         },
         [&] { transport.stopPlayback(); }},
        {"Replay", [&] { state().history->replayHistoryEntry(0, 0); }, [&] { transport.stopPlayback(); }},
    };
    queueSong();
    Recording room;
    const auto loudest = [&] { return std::max(room.now(firstPitch), room.now(secondPitch)); };
    decks().startBetweenSingers();
    ASSERT_TRUE(await([&] { return loudest() > 0.9; }));
    for (const auto &c : cases) {
        decks().nextFillerTrack(); // in mid-crossfade
        c.start();
        ASSERT_EQ(transport.playbackStatus(), "playing") << c.name;
        EXPECT_TRUE(await([&] { return !decks().isAnyDeckRunning() && loudest() < 0.01; })) << c.name;
        const Stopwatch silence;
        c.end();
        ASSERT_TRUE(await([&] { return loudest() > 0.9; })) << c.name;
        std::printf("after %s, Music is back within %.0f ms\n", c.name, silence.elapsedMilliseconds());
    }
}

TEST_F(HeardMusic, OneAndTwoTracksLoopWithAndWithoutCrossfades)
{
    for (const int pitch : {firstPitch, secondPitch}) {
        addTone(pitch, 1);
        for (const double transition : {0.0, 0.4}) {
            decks().setFillerAutoTransitionSeconds(transition);
            Recording room;
            const auto either = [&room] {
                const QList<double> first = room.levels(firstPitch), second = room.levels(secondPitch);
                QList<double> levels;
                std::ranges::transform(first, second, std::back_inserter(levels), std::plus());
                return levels;
            };
            decks().toggleFillerAutoplay();
            ASSERT_TRUE(await([&] {
                return std::ranges::count_if(either(), [](double level) { return level > 0.3; }) > 4 * framesPerSecond;
            })) << transition;
            decks().stopFillerDecks();
            EXPECT_GT(std::ranges::max(room.levels(pitch)), 0.3);
            const QList<double> levels = either();
            qsizetype hole = 0;
            for (qsizetype at = crossing(levels, 0.3, true); at < levels.size();) {
                const qsizetype from = crossing(levels, 0.05, false, at);
                at = crossing(levels, 0.05, true, from);
                hole = std::max(hole, at - from);
            }
            std::printf("longest silence with a transition of %.1f s: %lld ms\n", transition, hole * 20);
            EXPECT_LT(hole, framesPerSecond);
        }
    }
}

TEST_F(HeardMusic, LongTrackThatWasPutAsideIsHeardAgainWhenTheShortOneEnds)
{
    addTone(firstPitch, 60);
    addTone(secondPitch, 4);
    decks().setFillerMode("continuous");
    decks().setFillerAutoTransitionSeconds(1);
    for (const bool crossfades : {true, false}) {
        decks().setFillerAutoTransitionEnabled(crossfades);
        Recording room;
        decks().playPauseFillerDeckA();
        ASSERT_TRUE(await([&] { return room.now(firstPitch) > 0.9; }));
        decks().playPauseFillerDeckB();
        ASSERT_TRUE(await([&] { return room.now(secondPitch) > 0.9; }));
        const qsizetype changed = room.levels(firstPitch).size();
        ASSERT_TRUE(await([&] { return room.now(firstPitch) > 0.9; })) << crossfades;
        EXPECT_LT(room.longestSilence(changed), 1000) << crossfades;
        decks().stopFillerDecks();
    }
}

TEST_F(HeardMusic, EveningHasNoSilenceThatNobodyAskedFor)
{
    addTone(firstPitch, 60);
    QFile damaged(folder.filePath("damaged.mp3"));
    ASSERT_TRUE(damaged.open(QIODevice::WriteOnly) && damaged.write("no sound in here") > 0 && damaged.flush());
    add(damaged.fileName());
    addTone(secondPitch, 60);
    const QByteArray song = makeTone(songPitch, 60).toUtf8();
    state().session->confirmSessionReady();
    kest_core *core = state().core.get();
    for (const char *name : {"Eve", "Fay", "Gus", "Hal"}) {
        ASSERT_TRUE(await([&] { return state().rotation->addSinger(name); })) << "the last event is still being read";
        const int known = kest_core_song_id_for_path(core, song);
        kest_core_enqueue(core, known > 0 ? known : kest_core_add_song(core, song, "Song", "Artist", "mp3"),
                          state().rotation->selectedSingerId());
    }
    state().published->refreshPublishedState();
    Transport &transport = *state().transport;
    const auto loadAnother = [this] {
        state().activation->requestQueueEntryActivation(0, false);
        state().activation->confirmQueueActivation();
    };
    const struct
    {
        const char *name;
        std::function<void()> step;
        bool isSong;
    } evening[] = {
        {"Music", [&] { decks().playPauseFillerDeckA(); }, false},
        {"the next track, which is damaged", [&] { decks().nextFillerTrack(); }, false},
        {"a song", [&] { transport.playPause(); }, true},
        {"another song, loaded over it", loadAnother, false},
        {"that one", [&] { transport.playPause(); }, true},
        {"the next singer", [&] { transport.nextPerformance(); }, true},
        {"the song's end", [&] { transport.finishCurrentPlayback(); }, false},
    };
    Recording room;
    for (const auto &c : evening) {
        const qsizetype before = room.levels(songPitch).size();
        c.step();
        ASSERT_TRUE(await([&] {
            const double song = room.now(songPitch), music = room.now(firstPitch) + room.now(secondPitch);
            return c.isSong ? song > 0.5 && music < 0.01 : music > 0.9 && song < 0.01;
        })) << c.name;
        if (&c == evening)
            continue;
        std::printf("before %s: %d ms of silence\n", c.name, room.longestSilence(before));
        EXPECT_LT(room.longestSilence(before), 1000) << c.name;
    }
}

TEST_F(HeardMusic, DamagedTrackAndLostOutputAreReportedAndGotOver)
{
    addTone(firstPitch, 60);
    QFile damaged(folder.filePath("damaged.mp3"));
    ASSERT_TRUE(damaged.open(QIODevice::WriteOnly) && damaged.write("no sound in here") > 0 && damaged.flush());
    add(damaged.fileName());
    {
        Recording room;
        decks().playPauseFillerDeckB();
        EXPECT_TRUE(await([&] { return room.now(firstPitch) > 0.9; })) << "the next track takes its place";
        EXPECT_TRUE(state().property("status").toString().startsWith("Music skipped damaged.mp3: "));
    }
    decks().stopFillerDecks();

    const QByteArray module = SoundServer::instance().addOutput(u"third"_s);
    state().audioOutputs->setAudioOutputDeviceId(u"third"_s);
    decks().playPauseFillerDeckA();
    ASSERT_TRUE(await([this] { return state().sound->deckA().renderedFrames() > 0; }));
    SoundServer::instance().removeOutput(module);
    ASSERT_TRUE(await([&] { return decks().deck(DeckId::A).status == DeckStatus::Idle; }));
    EXPECT_TRUE(state().property("status").toString().startsWith("Music deck A error: "));

    state().audioOutputs->setAudioOutputDeviceId(QString());
    Recording room;
    decks().playPauseFillerDeckA();
    EXPECT_TRUE(await([&] { return room.now(firstPitch) > 0.9; }));
}

TEST_F(HeardMusic, NoiseWithATracksNameIsSkippedWithoutCuttingTheTrackBeforeIt)
{
    addTone(firstPitch, 8);
    QByteArray noise(200000, '\0');
    std::ranges::generate(noise, std::minstd_rand(7));
    QFile file(folder.filePath("noise.mp3"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(noise) > 0 && file.flush());
    add(file.fileName());
    addTone(secondPitch, 60);
    decks().setFillerAutoTransitionSeconds(3);
    Recording room;
    decks().toggleFillerAutoplay();
    EXPECT_TRUE(await([this] { return state().property("status").toString().startsWith("Music skipped noise.mp3: "); }))
        << qPrintable(state().property("status").toString());
    ASSERT_TRUE(await([&] { return room.now(secondPitch) > 0.97; }));
    const QList<double> first = room.levels(firstPitch);
    EXPECT_GT(std::ranges::count_if(first, [](double level) { return level > 0.1 && level < 0.9; }), framesPerSecond)
        << "it is cut, not crossfaded";
}

TEST_F(HeardMusic, FileDroppedOnThePanelGoesToThatDeckAndIsNotMoved)
{
    auto *window = qobject_cast<QQuickWindow *>(program->operatorWindow());
    const auto *card = window->findChild<QQuickItem *>("fillerCardB");
    ASSERT_TRUE(await([&] { return card->isVisible() && card->width() > 0 && card->height() > 0; }));
    const QPoint middle = card->mapToScene(card->boundingRect().center()).toPoint();
    const QString path = makeTone(firstPitch, 1);
    QMimeData files;
    files.setUrls({QUrl::fromLocalFile(path)});

    const Qt::DropActions offered = Qt::CopyAction | Qt::MoveAction;
    QDragEnterEvent enter(middle, offered, &files, Qt::LeftButton, Qt::NoModifier);
    QDragMoveEvent move(middle, offered, &files, Qt::LeftButton, Qt::NoModifier);
    QDropEvent drop(middle, offered, &files, Qt::LeftButton, Qt::NoModifier);
    for (QDropEvent *event : std::initializer_list<QDropEvent *>{&enter, &move, &drop}) {
        event->setDropAction(Qt::MoveAction);
        QCoreApplication::sendEvent(window, event);
    }
    EXPECT_EQ(move.dropAction(), Qt::CopyAction);
    EXPECT_EQ(drop.dropAction(), Qt::CopyAction);
    EXPECT_TRUE(await([&] { return decks().fillerDeckBPath() == path; }));
}

TEST_F(HeardMusic, TrackThatRunsOutUnderASingerIsFollowedOnlyAtTheBreak)
{
    addTone(firstPitch, 2);
    addTone(secondPitch, 60);
    decks().setFillerAutoTransitionSeconds(0);
    decks().setFillerFadeOutSeconds(4);
    Recording room;
    decks().toggleFillerAutoplay();
    ASSERT_TRUE(await([&] { return room.now(firstPitch) > 0.9; }));
    decks().fadeOutForKaraoke();
    ASSERT_TRUE(await([&] { return !decks().isAnyDeckRunning() && room.now(firstPitch) < 0.01; }));
    const qsizetype theBreak = room.levels(firstPitch).size();
    EXPECT_LT(std::ranges::max(room.levels(secondPitch)), 0.1);

    decks().startBetweenSingers();
    ASSERT_TRUE(await([&] { return room.now(secondPitch) > 0.9; }));
    EXPECT_LT(std::ranges::max(room.levels(firstPitch).sliced(theBreak)), 0.1) << "the old tail";
}
