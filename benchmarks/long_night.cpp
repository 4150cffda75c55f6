// A night at many times its speed: songs of two seconds with lyrics on the audience's screen, asked for by phone, with
// applause, Music and an ad between them. Two hours hold about 35 songs. Memory, threads and open files must stay
// level; the baseline is the same night after its first 20 songs, when every cache has filled.
#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "benchmarks/program.h"
#include "desk/SessionIdentity.h"
#include "library/MediaIndexing.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/Transport.h"
#include "profiles/DjProfiles.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "rotation/SingerRotation.h"
#include "shell/KestQtQuickApp.h"
#include "sound/KeyAndTempo.h"
#include "soundboard/Soundboard.h"
#include "tests/support/KaraokeFile.h"
#include "tests/support/SoundServer.h"

#include <QGuiApplication>
#include <QTimer>

#include <cstdio>
#include <fstream>
#include <malloc.h>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;

namespace {

struct Usage
{
    double residentMegabytes, heapMegabytes;
    qsizetype threads, files;

    static Usage now()
    {
        double pages = 0;
        std::ifstream("/proc/self/statm") >> pages >> pages;
        const auto count = [](const char *folder) {
            return QDir(folder).entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot).size();
        };
        const auto heap = mallinfo2();
        return {pages * double(sysconf(_SC_PAGESIZE)) / 1e6, double(heap.uordblks + heap.hblkhd) / 1e6,
                count("/proc/self/task"), count("/proc/self/fd")};
    }
};

/// In an event loop of its own, so that what is to be deleted later is.
void await(const char *what, const std::function<bool()> &reached)
{
    QEventLoop loop;
    QTimer pulse;
    pulse.callOnTimeout([&] { reached() ? loop.quit() : void(); });
    pulse.start(20ms);
    QTimer::singleShot(30s, &loop, [what] { qFatal("waited in vain for %s", what); });
    loop.exec();
}

void phone(KestQtQuickOperatorState &state, const QByteArray &line, const QJsonObject &body = {})
{
    static int calls = 0;
    const RemoteHttpReply reply = state.remote->processRemoteRequest(
        line + " HTTP/1.1\r\nContent-Type: application/json\r\n\r\n" + compactJson(body),
        QString::number(++calls % 50));
    if (reply.status >= 400)
        qFatal("%s: %s", line.constData(), reply.body.constData());
}

void oneTurn(KestQtQuickOperatorState &state, const QDir &songs, int turn)
{
    const QString title = u"Song %1"_s.arg(turn);
    for (const QString &suffix : {u".mp3"_s, u".cdg"_s})
        QFile::copy(songs.filePath("first" + suffix), songs.filePath(title + suffix));
    const int songId =
        kest_core_add_song(state.core.get(), songs.filePath(title + ".mp3").toUtf8(), title.toUtf8(), "Band", "mp3");
    QJsonObject body{{"singer", u"Singer %1"_s.arg(turn % 12)}, {"code", "123456"}, {"confirm", "123456"}};
    if (turn < 12)
        phone(state, "POST /api/singer", body);
    phone(state, "GET /api/search?q=song");
    body["songId"] = songId;
    body["libraryRevision"] = double(state.mediaIndex->libraryRevision());
    phone(state, "POST /api/queue", body);
    state.remoteRequests->acceptRemoteQueueRequest(0);

    state.transport->playQueueEntryNow(0);
    state.keyAndTempo->setPlaybackKeySemitones(turn % 5 - 2);
    if (state.transport->playbackStatus() != "playing")
        qFatal("song %d did not start", turn);
    await("the end of the song", [&] { return state.transport->playbackStatus() == "stopped"; });
    state.soundboardClips->playSoundboardClip(turn % 20);
    await("Music", [&] { return state.music->isAnyDeckRunning(); });
    const QDeadlineTimer pause(1s);
    await("the end of the break", [&] { return pause.hasExpired(); });
    state.soundboardClips->stopSoundboard();
}

} // namespace

int main(int argc, char **argv)
{
    const int turns = argc > 1 ? std::atoi(argv[1]) : 100;
    const QTemporaryDir home;
    leaveTheUserAlone(home);
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication application(argc, argv);
    SoundServer::instance();
    qml_register_types_KestQtQuick();
    KestQtQuickApp program;
    if (!kest::test::makeKaraokeSong(home.filePath("first"), 2) ||
        !kest::test::makeKaraokeSong(home.filePath("music"), 20) || !program.load())
        return 1;
    KestQtQuickOperatorState &state = program.operatorState();
    state.profiles->completeStartupProfileSelection();
    state.session->confirmSessionReady();
    state.rotation->setAutoOpenSongPickerAfterSingerAdd(false);
    state.transport->setKaraokeSkipSeconds(0);
    state.playlists->addFillerTrack(home.filePath("music.mp3"));
    state.music->setFillerMode("between");
    state.ads->setScheduledAudienceAds({QVariantMap{{"title", "Bar"},
                                                    {"text", "Two for one"},
                                                    {"enabled", true},
                                                    {"startTime", "00:00"},
                                                    {"endTime", "23:59:59"},
                                                    {"durationSeconds", 600}}});
    state.audience->showAudience();
    await("the start", [&] { return !state.isBusy(); });

    Usage early{};
    for (int turn = 1; turn <= turns; ++turn) {
        oneTurn(state, QDir(home.path()), turn - 1);
        if (turn % 20 != 0)
            continue;
        const Usage usage = Usage::now();
        early = turn == 20 ? usage : early;
        std::printf("%3d songs: %4.0f MB resident (%.2f x), %5.1f MB of heap (%.2f x), %lld threads, %lld open files\n",
                    turn, usage.residentMegabytes, usage.residentMegabytes / early.residentMegabytes,
                    usage.heapMegabytes, usage.heapMegabytes / early.heapMegabytes, usage.threads, usage.files);
        std::fflush(stdout);
    }
}
