// What recording and the soundboard cost the window: the work of a take, the start of a bundle, a clip's way to the
// player.
#include "benchmarks/program.h"
#include "program.h"
#include "timing.h"

#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "recording/Recordings.h"
#include "recording/TakeFile.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"
#include "soundboard/Soundboard.h"

#include <cmath>
#include <cstdio>
#include <random>
#include <sys/resource.h>

using namespace kest::qtquick;

namespace {

template <typename Condition>
void runUntil(Condition done)
{
    while (!done())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

long peakMegabytes()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

/// Eight noisy voices, in the recorder's steps of 20 ms.
bool encodeTake(const QString &path, int minutes)
{
    constexpr std::size_t tracks = 8, rate = 48000, ticksASecond = 50, tick = tracks * rate / ticksASecond;
    std::minstd_rand noise;
    std::vector<qint16> second(tracks * rate);
    for (std::size_t i = 0; i < second.size(); ++i)
        second[i] = qint16(8000 * std::sin(double(i / tracks * (i % tracks + 3)) / 100) + double(noise() % 400));
    const auto take = TakeFile::flac();
    if (!take->open(path, tracks, rate))
        return false;
    const long memoryBefore = peakMegabytes();
    double work = 0, longest = 0;
    for (std::size_t step = 0; step < std::size_t(minutes) * 60 * ticksASecond; ++step) {
        const double start = threadTime();
        if (!take->write(std::span(second).subspan(step % ticksASecond * tick, tick)))
            return false;
        const double took = threadTime() - start;
        work += took;
        longest = std::max(longest, took);
    }
    take->finish();
    std::printf("%d minutes of eight tracks: %.2f%% of their length (limit 3), longest tick %.1f ms (limit 10), "
                "%ld MB more memory\n",
                minutes, work / (minutes * 600), longest, peakMegabytes() - memoryBefore);
    return true;
}

bool startBundle(KestQtQuickOperatorState &state, const QTemporaryDir &home)
{
    QFile video(home.filePath("concert.mp4"));
    if (!video.open(QIODevice::WriteOnly) || !video.resize(1LL << 30))
        return false;
    state.session->confirmSessionReady();
    state.rotation->addSinger("Ann");
    const int song = kest_core_add_song(state.core.get(), video.fileName().toUtf8(), "Concert", "Artist", "mp4");
    state.queueing->queueSongIdsForSinger({{song}, state.rotation->selectedSingerId()}, false);
    state.nextPerformance->advanceRotation();
    state.recordings->setRecordingDestinationFolder(home.filePath("takes"));
    const double held = milliseconds([&] { state.recordings->startRecording(); });
    const double copied = milliseconds([&] { runUntil([&] { return state.mediaWorkInFlight == 0; }); });
    std::printf("bundle with a video of 1 GiB: the window waits %.1f ms (limit 100), the copy takes %.0f ms\n", held,
                copied);
    return state.recordings->recordingStatus().startsWith("Recording Kest bundle");
}

void pressButton(Soundboard &board)
{
    runUntil([&] { return board.controller()->initialized(); });
    int press = 0;
    const double loaded = typicalMilliseconds(20, [&] {
        board.playSoundboardClip(press++);
        runUntil([&] { return !board.controller()->pendingLoad().isRunning(); });
    });
    std::printf("from the click until the player has the clip: %.1f ms (150 until it is heard)\n", loaded);
}

} // namespace

/// The argument is the length of the take in minutes.
int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    if (!encodeTake(application.home.filePath("take.flac"), std::max(1, application.arguments().value(1, "5").toInt())))
        return 1;
    KestQtQuickOperatorState state;
    pressButton(*state.soundboardClips);
    return startBundle(state, application.home) ? 0 : 1;
}
