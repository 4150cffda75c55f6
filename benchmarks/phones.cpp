// What a phone costs the operator's window on a late night: 100,000 songs, 2,000 logins, 100 singers, 1,000 queued
// songs, 2,000 sung ones and 250 waiting requests, with the requests on screen. The baseline is the same before all
// that came.
#include "benchmarks/program.h"
#include "benchmarks/timing.h"
#include "library/MediaIndexing.h"
#include "operator/PublishedState.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"
#include "rotation/SingerRotation.h"

#include <cstdio>

using namespace kest::qtquick;

namespace {

void addSongs(kest_core *core, int from, int to)
{
    for (int i = from; i < to; ++i) {
        const QByteArray title = "Song " + QByteArray::number(i), artist = "Band " + QByteArray::number(i % 977);
        kest_core_add_song(core, "/songs/" + artist + " - " + title + ".mp3", title, artist, "mp3");
    }
}

void fillNight(KestQtQuickOperatorState &state)
{
    kest_core *core = state.core.get();
    addSongs(core, 100, 100'000);
    QList<NewRemoteSinger> logins;
    for (int i = 0; i < 2000; ++i)
        logins.append({u"Singer %1"_s.arg(i), i < 100 ? u"123456"_s : QString(), u"remote"_s});
    KestRemoteSingerStore(remoteSingerStorePath())
        .ensureRemoteSingers(state.remoteSingers->remoteSingerScope(), logins);
    for (int i = 0; i < 100; ++i) {
        const QByteArray name = logins[i].name.toUtf8();
        const int singer = kest_core_add_singer(core, name);
        for (int song = 1; song <= 20; ++song) {
            kest_core_restore_history_entry(core, 20 * i + song, singer, name, 1.7e9 + song);
            if (song <= 10)
                kest_core_enqueue(core, 10 * i + song, singer);
        }
    }
    for (int i = 0; i < 250; ++i) {
        state.remoteRequests->remoteQueueJson({{"singer", logins[i % 100].name},
                                               {"code", "123456"},
                                               {"songId", 1},
                                               {"libraryRevision", double(state.mediaIndex->libraryRevision())}},
                                              u"127.0.0.1"_s);
    }
    state.published->refreshPublishedState();
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    state.remoteRequests->showRemoteRequests();

    int sent = 0, refused = 0;
    const auto phone = [&](const QByteArray &line, const QJsonObject &body = {}) {
        const QByteArray request = line + " HTTP/1.1\r\nContent-Type: application/json\r\n\r\n" + compactJson(body);
        refused += state.remote->processRemoteRequest(request, QString::number(++sent)).status >= 400;
    };
    const QJsonObject ann{{"singer", "Ann"}, {"code", "123456"}, {"confirm", "123456"}};
    const struct
    {
        const char *name;
        double aim;
        std::function<void()> run;
    } works[] = {
        {"search", 16, [&] { phone("GET /api/search?q=band%2042%20song&limit=40"); }},
        {"state", 16, [&] { phone("GET /api/state"); }},
        {"login", 16, [&] { phone("POST /api/singer/login", ann); }},
        {"favourites", 16, [&] { phone("POST /api/singer/favorites", ann); }},
        {"request", 16,
         [&] {
             QJsonObject body = ann;
             body["songId"] = 1;
             body["libraryRevision"] = double(state.mediaIndex->libraryRevision());
             phone("POST /api/queue", body);
         }},
        {"claim", 100,
         [&] {
             QJsonObject body = ann;
             body["singer"] = u"Guest %1"_s.arg(sent);
             phone("POST /api/singer", body);
         }},
        {"move a singer", 50, [&] { state.rotation->moveSinger(0, 1); }},
    };
    const auto measureAll = [&] {
        std::vector<double> times;
        for (const auto &work : works)
            times.push_back(typicalMilliseconds(9, work.run));
        return times;
    };

    addSongs(state.core.get(), 0, 100);
    phone("POST /api/singer", ann);
    for (const char *name : {"Ann", "Bo"})
        kest_core_add_singer(state.core.get(), name);
    state.published->refreshPublishedState();
    const std::vector<double> early = measureAll();
    fillNight(state);
    const std::vector<double> late = measureAll();
    for (std::size_t i = 0; i < late.size(); ++i)
        std::printf("%-14s %6.1f ms, %5.1f times the early night's %.2f ms (aim: under %.0f ms)\n", works[i].name,
                    late[i], late[i] / early[i], early[i], works[i].aim);
    return refused == 0 ? 0 : 1;
}
