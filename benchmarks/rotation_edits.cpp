// A late night in the operator's window, with every other window loaded: 100 singers, 1,000 queued songs, 2,000 sung
// ones. From the click to the painted picture, and what one round of announcements costs. The baseline is the same in
// an event of two singers without songs: what the window itself costs. The late night has statistics on, and a login
// store of 2,000 singers, which is nearly full. Before that, the start.
#include "base/Literals.h"
#include "benchmarks/every_window.h"
#include "benchmarks/turns.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "operator/PublishedState.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "remote/RemoteSingers.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <vector>

using namespace kest::qtquick;

namespace {

struct Work
{
    const char *name;
    double aim;
    std::function<void(int turn)> run;
};

constexpr double announcementAim = 5;

/// The slowest but one of twenty turns, by the clock, less the time in which others had the processor.
double measure(const Work &work, QQuickWindow &window)
{
    std::vector<double> times;
    for (int turn = 0; turn < 20; ++turn) {
        waitForFrame(window);
        const double before = ownClock();
        work.run(turn);
        QCoreApplication::processEvents();
        if (work.aim > announcementAim) // which changes nothing on screen
            waitForFrame(window);
        times.push_back(ownClock() - before);
    }
    std::ranges::sort(times);
    return times[times.size() - 2];
}

void fill(kest_core *core, int singers, int queued, int sung)
{
    const double now = double(QDateTime::currentSecsSinceEpoch());
    for (int i = kest_core_singer_count(core); i < singers; ++i)
        kest_core_add_singer(core, QByteArray("Singer ") + QByteArray::number(i));
    for (int i = 0; i < std::max(queued, sung); ++i) {
        const QByteArray number = QByteArray::number(i), path = "/songs/Artist " + number + " - Song.mp3";
        const int singer = i % singers;
        const int song = kest_core_add_song(core, path, "Song " + number, "Artist " + number, "mp3");
        if (i < queued)
            kest_core_enqueue(core, song, kest_core_singer_id(core, singer));
        if (i < sung)
            kest_core_restore_history_entry_with_song(core, path, "Song", "Artist", kest_core_singer_id(core, singer),
                                                      kest_core_singer_name(core, singer), now - 60.0 * (sung - i));
    }
}

void fillLoginStore(const KestRemoteSingerScope &scope, int singers)
{
    QList<NewRemoteSinger> known;
    for (int i = 0; i < singers; ++i)
        known.append({u"Singer %1"_s.arg(i), {}, u"dj"_s});
    const KestRemoteSingerStore store(remoteSingerStorePath());
    store.ensureRemoteSingers(scope, known);
    for (int i = 0; i < 100; i += 4)
        store.updateSingerVenueRegular(scope, u"singer %1"_s.arg(i), true);
}

} // namespace

int main(int argc, char **argv)
{
    const double started = ownClock();
    BenchmarkApplication application(argc, argv);
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    QQuickWindow &shown = program.window();
    waitForFrame(shown);
    std::printf("%-28s %6.0f ms (aim: under 3000 ms)\n", "start to the first picture", ownClock() - started);
    loadEveryWindow(program);
    shown.setGeometry(0, 0, 1920, 1080);
    kest_core *core = state.core.get();
    state.session->confirmSessionReady();
    state.windows->setSafetyMode(false);
    // Who leaves a venue is remembered there.
    state.profiles->settings.djProfiles = {
        QJsonObject{{"id", "dj"}, {"venues", QJsonArray{QJsonObject{{"id", "bar"}}}}}};
    state.profiles->settings.selectedDJProfileId = "dj";
    state.venues->settings.selectedVenueId = "bar";

    state.rotation->settings.autoOpenSongPickerAfterSingerAdd = false;
    int guests = 0;

    const Work works[] = {
        {"move a singer", 50, [&](int) { state.rotation->moveSinger(0, 1); }},
        {"mark a singer", 50, [&](int turn) { state.rotation->updateSingerState(1, turn % 2 ? "Ready" : "Away"); }},
        {"queue a song", 50, [&](int) { state.queueing->queueSongById(1, 0); }},
        {"move a song", 50, [&](int turn) { state.queue->moveQueueEntry(0, turn % 2 ? -1 : 1); }},
        {"undo", 50, [&](int) { state.timeline->undo(); }},
        {"select a singer", 50, [&](int turn) { state.rotation->setSelectedSingerIndex(turn % 2); }},
        {"one round of announcements", announcementAim, [&](int) { Q_EMIT state.changed(); }},
        {"add a singer", 50, [&](int) { state.rotation->addSinger(u"Guest %1"_s.arg(++guests)); }},
        {"file a sung song", 50,
         [&](int) {
             kest_core_restore_history_entry(core, 1, kest_core_singer_id(core, 0), "Singer",
                                             double(QDateTime::currentMSecsSinceEpoch()) / 1000);
             state.published->refreshPublishedState();
         }},
        {"delete a singer", 50, [&](int) { state.removedSingers->deleteSinger(0); }},
    };
    const auto measureAll = [&] {
        std::vector<double> times;
        for (const Work &work : works)
            times.push_back(measure(work, shown));
        return times;
    };
    fill(core, 2, 1, 0);
    state.published->refreshPublishedState();
    const std::vector<double> window = measureAll();
    fill(core, 100, 1000, 2000);
    fillLoginStore(state.remoteSingers->remoteSingerScope(), 2000);
    state.published->refreshPublishedState();
    const std::vector<double> night = measureAll();
    for (std::size_t i = 0; i < night.size(); ++i)
        std::printf("%-28s %6.1f ms, %5.1f times the window's own %.1f ms (aim: under %.0f ms)\n", works[i].name,
                    night[i], night[i] / window[i], window[i], works[i].aim);
    return 0;
}
