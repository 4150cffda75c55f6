// What a playing song costs the GUI thread, which has 33 ms from one lyrics picture to the next: the picture, the
// fades, and the edits of a rotation of 100 singers in between.
#include "benchmarks/program.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/PublishedState.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/KestCdgImageProvider.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"
#include "tests/core/cdg_song.h"
#include "timing.h"

#include <QElapsedTimer>
#include <QFile>
#include <QTimer>

#include <algorithm>
#include <cstdio>
#include <functional>

using namespace kest::qtquick;

namespace {

constexpr int songSeconds = 240;
constexpr double songMilliseconds = songSeconds * 1000.0;

/// Milliseconds until it is so.
double waitFor(const std::function<bool()> &reached)
{
    QElapsedTimer clock;
    clock.start();
    while (!reached() && clock.elapsed() < 20000)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
    return double(clock.nsecsElapsed()) / 1e6;
}

void fill(KestQtQuickOperatorState &state, const QTemporaryDir &songs)
{
    kest_core *core = state.core.get();
    state.session->confirmSessionReady();
    for (int i = 0; i < 100; ++i) {
        const QString path = songs.filePath(QString::number(i));
        if (i < 12) { // the rest of the queue is only looked at
            cdg_song::write((path + ".cdg").toStdString(), cdg_song::typicalSong(songSeconds * 300));
            QFile sound(path + ".mp3");
            if (!sound.open(QIODevice::WriteOnly) || sound.write(QByteArray(10 << 20, 'x')) < 0)
                qFatal("no room for songs");
        }
        const QByteArray name = "Singer " + QByteArray::number(i);
        const int song = kest_core_add_song(core, (path + ".mp3").toUtf8(), name, "Artist", "mp3");
        kest_core_enqueue(core, song, kest_core_add_singer(core, name));
    }
}

/// From the call until the player has the song's bytes.
double changeSong(KestQtQuickOperatorState &state)
{
    const QIODevice *before = state.currentSong->currentMediaDevice();
    QElapsedTimer clock;
    clock.start();
    state.nextPerformance->advanceRotation();
    state.published->refreshPublishedState();
    waitFor([&] {
        const QIODevice *device = state.currentSong->currentMediaDevice();
        return device && device != before;
    });
    return double(clock.nsecsElapsed()) / 1e6;
}

/// The longest time between two pictures in some seconds of playing, and the most work in between. A gap without work
/// is the machine's.
struct Gap
{
    double time = 0, work = 0;
};
Gap longestGap(KestQtQuickOperatorState &state, const std::function<void()> &edit)
{
    Gap longest;
    double last = 0, lastWork = threadTime(), position = 0;
    QElapsedTimer clock;
    clock.start();
    QTimer player, editor;
    player.setTimerType(Qt::PreciseTimer);
    QObject::connect(&player, &QTimer::timeout, [&] {
        state.seeking->updatePlaybackProgress(position += 33, songMilliseconds);
        const double now = double(clock.nsecsElapsed()) / 1e6;
        const double work = threadTime();
        longest = {std::max(longest.time, now - last), std::max(longest.work, work - lastWork)};
        last = now;
        lastWork = work;
    });
    QObject::connect(&editor, &QTimer::timeout, edit);
    player.start(33);
    editor.start(150);
    stand(5000);
    return longest;
}

} // namespace

int main(int argc, char **argv)
{
    QTemporaryDir songs;
    BenchmarkApplication application(argc, argv);

    KestCdgImageProvider pictures;
    KestQtQuickOperatorState state;
    state.cdgFeed->setCdgImageProvider(&pictures);
    fill(state, songs);

    const double fromDisk = changeSong(state);
    waitFor([&] { return state.mediaWorkInFlight == 0; });
    const double preloaded = changeSong(state);
    std::printf("song from disk        %8.2f ms until the player has it\n", fromDisk);
    std::printf("song preloaded        %8.2f ms, %.2f x\n", preloaded, preloaded / fromDisk);

    kest_core_play(state.core.get());
    state.published->refreshPublishedState();
    waitFor([&] { return !state.cdgFeed->cdgFrameDataUrl().isEmpty(); });

    const double seek = milliseconds([&] { state.seeking->seekPlayback(songMilliseconds - 1000); });
    std::printf("first seek            %8.2f ms, nearly to the end\n", seek);

    constexpr int frames = songSeconds * 30;
    kest_cdg_renderer *renderer = kest_cdg_renderer_create();
    kest_cdg_renderer_load(renderer, state.currentSong->currentCdgPath().toUtf8());
    const double drawing = milliseconds([&] {
        for (int i = 0; i < frames; ++i)
            kest_cdg_renderer_render(renderer, i / 30.0);
    });
    kest_cdg_renderer_destroy(renderer);
    double longest = 0;
    const double shown = milliseconds([&] {
        for (int i = 0; i < frames; ++i)
            longest = std::max(longest, milliseconds([&] { state.cdgFeed->renderCdgFrame(i * 1000 / 30.0 + 1); }));
    });
    std::printf("picture drawn         %8.3f ms\n", drawing / frames);
    std::printf("picture published     %8.3f ms, %.2f x; the longest %.2f\n", shown / frames, shown / drawing, longest);

    const auto report = [&] {
        constexpr int reports = 300;
        double total = 0;
        for (int i = 0; i < reports; ++i) {
            waitFor([clock = QElapsedTimer(), first = true]() mutable {
                if (std::exchange(first, false))
                    clock.start();
                return clock.elapsed() > 10;
            });
            total += milliseconds([&] { state.seeking->updatePlaybackProgress(1000 + i * 10, songMilliseconds); });
        }
        return total / reports;
    };
    const double plain = report();
    state.volumes->setIntroFadeSeconds(10);
    state.volumes->setCrossfadeEnabled(true);
    const double fading = report();
    state.volumes->setCrossfadeEnabled(false);
    std::printf("progress              %8.3f ms a report\n", plain);
    std::printf("progress in a fade    %8.3f ms a report, %.2f x\n", fading, fading / plain);

    const Gap quiet = longestGap(state, [] {});
    const Gap busy = longestGap(state, [&] { state.rotation->moveSinger(50, 1); });
    std::printf("longest gap           %8.1f ms between pictures, %.1f of work\n", quiet.time, quiet.work);
    std::printf("  while singers move  %8.1f ms, %.2f x, %.1f of work\n", busy.time, busy.time / quiet.time, busy.work);
    state.cdgFeed->setCdgImageProvider(nullptr);
}
