#include "Takes.h"
#include "playback/Transport.h"
#include "recording/BundleAssets.h"
#include "recording/KestRecordingController.h"
#include "recording/RecordingBundle.h"
#include "rotation/NextPerformance.h"

#include <QSignalSpy>

#include <sys/resource.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// No file of this process grows beyond a size.
struct SmallDisk
{
    explicit SmallDisk(rlim_t bytes)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit small{bytes, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~SmallDisk() { setrlimit(RLIMIT_FSIZE, &usual); }

    rlimit usual{};
};

TEST_F(Takes, RecorderWritesWhatItsSummarySays)
{
    const struct
    {
        const char *format;
        int rate, tracks;
        qint64 maximum;
        const char *magic;
        int realRate;
    } cases[] = {{"flac", 48000, 5, 24000, "fLaC", 48000},
                 {"WAV-PCM", 0, 0, 4000, "fLaC", 8000},
                 {"wav-pcm", 500000, 2, 1000, "RIFF", 192000}};
    KestMultitrackRecorder recorder;
    QSignalSpy stopped(&recorder, &KestMultitrackRecorder::stopped);
    const QString path = folder.filePath("new/take");
    for (const auto &c : cases) {
        const auto tracks = KestMultitrackRecorder::planTracks(false, true).first(c.tracks);
        ASSERT_TRUE(recorder.start({path, c.format, tracks, c.rate, c.maximum})) << c.format;
        recorder.stop();
        recorder.stop();
        ASSERT_EQ(stopped.size(), 1);
        EXPECT_EQ(stopped.takeFirst(), (QVariantList{path, true, QString()}));
        const QJsonObject summary = jsonOf(path + ".json");
        EXPECT_TRUE(contentOf(path).startsWith(c.magic));
        EXPECT_EQ(summary["sampleRate"], c.realRate);
        EXPECT_EQ(summary["channels"], std::max(c.tracks, 1));
        EXPECT_EQ(summary["framesWritten"], c.maximum);

        QProcess probe;
        probe.start("ffprobe", {"-show_entries", "stream=sample_rate,channels,duration_ts", "-of", "csv=p=0", path});
        probe.waitForFinished();
        EXPECT_EQ(probe.readAll().trimmed(), u"%1,%2,%3"_s.arg(c.realRate).arg(std::max(c.tracks, 1)).arg(c.maximum));
    }
}

TEST_F(Takes, NineTracksAreRefusedAndLeaveNoFile)
{
    KestMultitrackRecorder recorder;
    const QString path = folder.filePath("take.flac");
    EXPECT_FALSE(recorder.start({.outputPath = path, .tracks = QList<RecordingTrack>(9)}));
    EXPECT_EQ(recorder.errorString(),
              "Could not open FLAC recording file: FLAC__STREAM_ENCODER_INIT_STATUS_INVALID_NUMBER_OF_CHANNELS");
    EXPECT_FALSE(recorder.isRecording() || QFile::exists(path));
}

TEST_F(Takes, WavTakeNoticesAFullDisk)
{
    KestMultitrackRecorder recorder;
    ASSERT_TRUE(recorder.start({folder.filePath("take.wav"), "wav-pcm", {}, 48000, 48000}));
    const SmallDisk disk(10000);
    recorder.stop();
    EXPECT_EQ(recorder.errorString(), "Could not write recording file: File too large");
    EXPECT_EQ(QFileInfo(folder.filePath("take.wav")).size(), 44 + 2 * recorder.framesWritten());
}

TEST_F(Takes, FullDiskEndsTheTakeAndKeepsItsSound)
{
    takes.setRecordingDefaultFormat(" flac ");
    takes.startRecording();
    const QString path = takes.recordingLastFilePath();
    {
        const SmallDisk disk(rlim_t(QFileInfo(path).size() + 100));
        ASSERT_TRUE(QTest::qWaitFor([this] { return !takes.recordingArmed(); }, 20s));
    }
    EXPECT_TRUE(takes.recordingStatus().startsWith("Recording failed: Could not write FLAC recording frames: "));
    EXPECT_EQ(state.property("toastMessage"), takes.recordingStatus());
    EXPECT_TRUE(passesFlacTest(path));
    EXPECT_GT(channelOf(path, 0).size(), 0);
    EXPECT_TRUE(desktopWasLeftAlone());
}

TEST_F(Takes, WhatIsRecordedIsOnTheDiskEvenWhenItIsSilence)
{
    takes.startRecording();
    ASSERT_TRUE(recordsUpTo(48000));
    EXPECT_GT(channelOf(capture(), 0).size(), 36000);
}

TEST_F(Takes, NoTakeReplacesAnother)
{
    for (const char *format : {"flac", "kest-bundle"}) {
        takes.setRecordingDefaultFormat(format);
        QSet<QString> paths;
        for (int take = 0; take < 3; ++take) {
            takes.startRecording();
            takes.stopRecording();
            paths.insert(takes.recordingLastFilePath());
            EXPECT_EQ(status(), "Recording saved: " + QFileInfo(takes.recordingLastFilePath()).fileName());
        }
        EXPECT_EQ(paths.size(), 3) << format;
    }
    EXPECT_TRUE(desktop.opens(QStringList(6, folder.filePath("takes"))));
}

TEST_F(Takes, WithoutAPlayerOrAFileManagerTheDjHearsOfIt)
{
    takes.setRecordingOpenFolderAfterStop(false);
    takes.startRecording();
    takes.stopRecording();
    takes.openRecordingPreview();
    EXPECT_EQ(status(), "Recording preview opened");
    takes.openRecordingDestinationFolder();
    EXPECT_TRUE(QTest::qWaitFor([this] { return status() == "Recording folder opened"; }));

    const ProgramPath nothing("/none");
    takes.openRecordingPreview();
    EXPECT_EQ(status(), "No player could open " + takes.recordingLastFilePath());
    takes.setRecordingOpenFolderAfterStop(true);
    takes.stopRecording();
    const QString failure = "No file manager could open " + folder.filePath("takes");
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == failure; })) << status().toStdString();
}

TEST_F(Takes, TakeWithoutAnyInputStartsAndSaysThatItIsSilent)
{
    server.removeOutput(plugged.takeLast());
    ASSERT_TRUE(lists({}));
    takes.startRecording();
    EXPECT_TRUE(takes.recordingArmed());
    EXPECT_EQ(status(), u"Recording Kest bundle: %1 (silent: no microphone or line input is connected)"_s.arg(
                            QFileInfo(takes.recordingLastFilePath()).fileName()));
    takes.stopRecording();
    EXPECT_EQ(manifest()["tracks"].toArray().size(), 5);
}

TEST_F(Takes, ButtonStaysOffWhenNothingCanBeRecorded)
{
    ASSERT_TRUE(replaceWholeFile(folder.filePath("file"), "x"));
    const struct
    {
        QString format, folder, status;
    } cases[] = {
        {"mp3", folder.path(), "Recording currently supports Kest bundles and FLAC only"},
        {"flac", folder.filePath("file"), "Could not create recording folder"},
        {"flac", "/proc", "Recording failed: Could not open FLAC recording file: "},
        {"kest-bundle", "/proc", "Recording bundle failed: Could not create recording bundle folder: /proc/Kest"},
    };
    for (const auto &c : cases) {
        takes.setRecordingDefaultFormat(c.format);
        takes.setRecordingDestinationFolder(c.folder);
        takes.startRecording();
        EXPECT_FALSE(takes.recordingArmed());
        EXPECT_TRUE(status().startsWith(c.status)) << status().toStdString();
    }
}

TEST_F(Takes, DestinationIsAnAbsolutePathOrTheUsualFolder)
{
    EXPECT_TRUE(takes.setRecordingDestinationFolderUrl("file:///data/my%20takes/"));
    EXPECT_FALSE(takes.setRecordingDestinationFolder("takes"));
    EXPECT_EQ(status(), "Recording folder must be an absolute path");
    EXPECT_EQ(takes.recordingDestinationFolder(), "/data/my takes");
    EXPECT_TRUE(takes.resetRecordingDestinationFolder());
    EXPECT_TRUE(takes.recordingDestinationFolder().endsWith("/Kest Recordings"));
}

TEST_F(Takes, TakeThatWasDeletedIsNotCalledSaved)
{
    for (const char *format : {"flac", "kest-bundle"}) {
        takes.setRecordingDefaultFormat(format);
        takes.startRecording();
        QDir(takes.recordingDestinationFolder()).removeRecursively();
        takes.stopRecording();
        EXPECT_TRUE(status().startsWith("Recording failed: ")) << format;
        takes.openRecordingPreview();
        EXPECT_EQ(status(), "No recording take exists yet") << format;
    }
}

TEST_F(Takes, QuittingCompletesTheTake)
{
    takes.startRecording();
    EXPECT_EQ(manifest()["status"], "recording");
    QTest::qSleep(1600); // more than a tick may write
    state.beginShutdown();
    EXPECT_EQ(manifest()["status"], "saved");
    const qint64 frames = channelOf(capture(), 4).size();
    EXPECT_GE(frames, 76800);
    EXPECT_EQ(manifest()["capture"].toObject()["framesWritten"], frames);
    EXPECT_EQ(jsonOf(capture() + ".json")["framesWritten"], frames);
    EXPECT_TRUE(desktopWasLeftAlone());
}

struct BundleOfASong : Takes
{
    BundleOfASong()
    {
        for (const char *name : {"Night.mp3", "Night.cdg", "Night.lrc", "Other.cdg"})
            EXPECT_TRUE(replaceWholeFile(folder.filePath(name), QByteArray(name).repeated(200000)));
        const int id = kest_core_add_song(core, folder.filePath("Night.mp3").toUtf8(), "Night", "Artist", "mp3");
        state.queueing->queueSongIdsForSinger({{id}, sing("Ann")}, false);
        state.nextPerformance->advanceRotation();
    }
    bool settles()
    {
        return QTest::qWaitFor([this] { return state.mediaWorkInFlight == 0; }, 30s);
    }
};

TEST_F(BundleOfASong, CopiesAreListedWhenTheyAreWholeEvenAfterTheTake)
{
    takes.startRecording();
    takes.stopRecording();
    EXPECT_EQ(manifest()["originalAssets"].toArray().size(), 0);
    ASSERT_TRUE(settles());
    QStringList names;
    for (const QJsonValue asset : manifest()["originalAssets"].toArray()) {
        names.append(asset["fileName"].toString());
        EXPECT_TRUE(contentOf(inBundle(asset["bundlePath"].toString())) == contentOf(asset["sourcePath"].toString()));
    }
    EXPECT_EQ(names, (QStringList{"karaoke-audio-Night.mp3", "karaoke-cdg-Night.cdg", "karaoke-sidecar-Night.lrc"}));
    EXPECT_EQ(manifest()["status"], "saved");
}

TEST_F(BundleOfASong, HoldsTheSongOfItsStartAndNoLaterOne)
{
    auto &controller = dynamic_cast<KestRecordingController &>(*takes.controller());
    const auto copied = [this] {
        EXPECT_TRUE(settles());
        return manifest()["originalAssets"].toArray().size();
    };
    controller.setCurrentKaraokeAssets(" ", {});
    controller.start();
    state.transport->playPause();
    EXPECT_EQ(copied(), 0) << "no song was loaded";
    controller.stop();
    controller.setCurrentKaraokeAssets({}, folder.filePath("Other.cdg"));
    controller.start();
    EXPECT_EQ(copied(), 1);
    controller.stop();
}

TEST_F(BundleOfASong, EverySongHasATakeOfItsOwn)
{
    takes.setRecordingAutoStartWithPerformance(true);
    const auto isArmed = [this](bool armed) {
        return QTest::qWaitFor([&] { return takes.recordingArmed() == armed; }, 20s);
    };
    state.transport->playPause();
    ASSERT_TRUE(isArmed(true));
    const QString first = takes.recordingLastFilePath();
    state.transport->playPause();
    state.transport->playPause();
    QTest::qWait(0);
    EXPECT_EQ(takes.recordingLastFilePath(), first) << "a pause does not cut it";
    EXPECT_TRUE(takes.recordingArmed());

    queue(sing("Bob"), {"Next"});
    state.transport->nextPerformance();
    ASSERT_TRUE(QTest::qWaitFor([&] { return takes.recordingLastFilePath() != first; }, 20s));
    EXPECT_TRUE(takes.recordingArmed());
    state.transport->finishCurrentPlayback();
    EXPECT_TRUE(isArmed(false));
    EXPECT_TRUE(desktopWasLeftAlone()) << "no folder opens in the middle of a night";

    takes.startRecording();
    const QString own = takes.recordingLastFilePath();
    state.transport->playPause();
    state.transport->stopPlayback();
    QTest::qWait(0);
    EXPECT_TRUE(takes.recordingArmed()) << "the operator's own take goes on";
    EXPECT_EQ(takes.recordingLastFilePath(), own);
    takes.setRecordingAutoStartWithPerformance(false);
}

TEST_F(BundleOfASong, FailedCopyLeavesNoPieceAndTheTakeGoesOn)
{
    const SmallDisk disk(500000);
    takes.startRecording();
    ASSERT_TRUE(settles());
    EXPECT_EQ(takes.recordingStatus(), "Recording bundle failed: Could not copy karaoke asset into bundle: Night.mp3");
    EXPECT_TRUE(takes.recordingArmed());
    EXPECT_TRUE(QDir(inBundle("original-media")).isEmpty());
    EXPECT_EQ(manifest()["originalAssets"].toArray().size(), 0);
}

TEST_F(Takes, CopiesHaveNamesThatAnyDiskTellsApart)
{
    for (const char *name : {"A:B.MKV", "A:B.CDG", "A:B.cdg"})
        ASSERT_TRUE(replaceWholeFile(folder.filePath(name), "x"));
    QStringList names;
    for (const BundleAsset &asset : collectKaraokeAssets(folder.filePath("A:B.MKV"), folder.filePath("A:B.CDG")))
        names.append(asset.fileName);
    EXPECT_EQ(names, (QStringList{"karaoke-video-A_B.MKV", "karaoke-cdg-A_B.CDG", "karaoke-cdg-A_B-2.cdg"}));
}

} // namespace
