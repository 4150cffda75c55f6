// The Settings and help windows on a night with 500,000 songs, 10,000 media issues and 128 ad cards, while a song plays
// with its lyrics in the operator's and the audience's window. The processor paints all three. The baseline of a frame
// is the Settings window drawn again unchanged; that of the lyrics is the same song before the window is asked for.
// Times are by the clock, less the time in which others had the processor.
//   bench_settings_window [songs] [silent]
#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "base/Literals.h"
#include "benchmarks/turns.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "library/MediaPreflight.h"
#include "operator/PublishedState.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "selftest/SelfTestSupport.h"
#include "tests/core/cdg_song.h"
#include "tests/support/KaraokeFile.h"
#include "tests/support/SoundServer.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <kest_core.h>

#include <cstdio>

using namespace kest::qtquick;

namespace {

constexpr int issues = 10'000, cards = 128, panes = 14, songSeconds = 240;

/// How long the lyrics stand: the time between two frames of the audience's window that bring a new picture.
class Lyrics : QObject
{
public:
    Lyrics(KestQtQuickOperatorState &state, QQuickWindow &audience)
    {
        connect(&state, &OperatorSignals::cdgFrameChanged, this, [this] { m_fresh = true; });
        connect(&audience, &QQuickWindow::frameSwapped, this, [this] {
            if (std::exchange(m_fresh, false))
                m_longest = std::max(m_longest, ownClock() - std::exchange(m_shownAt, ownClock()));
        });
    }

    /// Since the last call.
    double longestStand() { return std::max(std::exchange(m_longest, 0), ownClock() - m_shownAt); }

private:
    bool m_fresh = false;
    double m_shownAt = ownClock(), m_longest = 0;
};

/// No song has its file, so the check runs when there are as many as there are to be issues.
void fill(KestQtQuickOperatorState &state, int songs)
{
    for (int song = 1; song <= songs; ++song) {
        kest_core_add_song(state.core.get(), u"/gone/%1.mp3"_s.arg(song).toUtf8(), "Title", "Artist", "mp3");
        if (song == issues)
            longestTurn([&] { state.preflight->runMediaPreflight(); }, [&] { return !state.isBusy(); });
    }
    state.ads->setScheduledAudienceAds(QVariantList(cards, QVariantMap{{u"text"_s, u"Happy hour"_s}}));
    state.published->refreshPublishedState();
    std::printf("%d songs, %d media issues, %lld ad cards\n", kest_core_song_count(state.core.get()),
                state.preflight->mediaPreflightIssueCount(), state.ads->scheduledAudienceAds().size());
}

/// Its lyrics change with every packet.
void playSong(KestQtQuickOperatorState &state, const QString &path)
{
    if (!kest::test::makeKaraokeSong(path, songSeconds))
        qFatal("no song could be made");
    cdg_song::write((path + ".cdg").toStdString(), cdg_song::typicalSong(300 * songSeconds));
    kest_core *core = state.core.get();
    const int song = kest_core_add_song(core, (path + ".mp3").toUtf8(), "Song", "Band", "mp3");
    kest_core_enqueue(core, song, kest_core_add_singer(core, "Ann"));
    state.published->refreshPublishedState();
    state.transport->playQueueEntryNow(0);
    longestTurn([] {}, [&] { return state.seeking->playbackPositionMilliseconds() > 1000; });
}

QQuickWindow &openFirst(RunningProgram &program)
{
    const QObject *loader = program.window().findChild<QObject *>("settingsDialogLoader");
    QQuickWindow *window = nullptr;
    const Hold before = Hold::clocks();
    const Hold longest = longestTurn([&] { program.operatorState().windows->showSettingsDialog(); },
                                     [&] {
                                         window = qvariant_cast<QQuickWindow *>(loader->property("item"));
                                         return window && window->isExposed();
                                     });
    waitForFrame(*window);
    print(u"first opening, with %1 ms of work"_s.arg(qRound(threadTime() - before.work)), ownClock() - before.whole,
          600);
    print("the longest turn of the event loop meanwhile", longest.whole, 100);
    return *window;
}

double showPane(QQuickWindow &window, int pane)
{
    return untilDrawn(window, [&] { QMetaObject::invokeMethod(&window, "showPane", pane); });
}

void measurePanes(QQuickWindow &window)
{
    std::printf("an unchanged frame of %d x %d takes %.1f ms\n", window.width(), window.height(),
                percentile(50, 20, [&](int) { return untilDrawn(window, [] {}); }));
    for (const char *visit : {"first", "later"}) {
        std::pair<double, QString> slowest;
        for (int pane = 1; pane <= panes; ++pane) {
            const double time = showPane(window, pane % panes);
            slowest = std::max(slowest, {time, window.property("currentSettingsPaneName").toString()});
            stand(1500); // a pane may go on filling
        }
        print(u"the slowest %1 visit of a pane (%2)"_s.arg(visit, slowest.second), slowest.first, 50);
    }
    const auto type = [&](int letters) {
        const QVariant query = u"media sources"_s.left(letters + 1);
        return untilDrawn(window, [&] { QMetaObject::invokeMethod(&window, "applySettingsSearch", query); });
    };
    print("the slowest key in the search", percentile(100, 12, type), 50);
}

/// Down and up again, so that every frame moves the page.
void measureScrolling(QQuickWindow &window, int pane)
{
    showPane(window, pane);
    const auto *stack = window.findChild<QQuickItem *>("settingsPaneStack");
    auto *page = qvariant_cast<QQuickItem *>(
        qvariant_cast<QQuickItem *>(stack->childItems().at(pane)->property("item"))->property("contentItem"));
    const double range = page->property("contentHeight").toDouble() - page->height();
    const auto scroll = [&](int step) {
        return untilDrawn(window, [&] { page->setProperty("contentY", range * (50 - std::abs(49 - step)) / 50); });
    };
    print(u"scrolling %1, 95 of 100 frames"_s.arg(window.property("currentSettingsPaneName").toString()),
          percentile(95, 100, scroll), 25);
}

void measureHelp(QObject &operatorWindow)
{
    const double before = ownClock();
    QQmlComponent guide(qmlEngine(&operatorWindow), "KestQtQuick", "HelpDialog");
    QQmlComponent search(qmlEngine(&operatorWindow), "KestQtQuick", "HelpSearchDialog");
    const std::unique_ptr<QObject> windows[] = {std::unique_ptr<QObject>(guide.create()),
                                                std::unique_ptr<QObject>(search.create())};
    print("making both help windows", ownClock() - before, 50);
    auto &window = static_cast<QQuickWindow &>(*windows[1]);
    untilDrawn(window, [&] { window.show(); });
    QObject *field = window.findChild<QObject *>("helpSearchField");
    const auto type = [&](int letters) {
        return untilDrawn(window, [&] { field->setProperty("text", u"second screen"_s.left(letters + 1)); });
    };
    print("the slowest key in the help's search", percentile(100, 12, type), 50);
}

} // namespace

int main(int argc, char **argv)
{
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    TimedApplication application(argc, argv);
    const bool playing = !application.arguments().contains(u"silent");
    SoundServer::instance();
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    state.session->confirmSessionReady();
    state.audience->showAudience();
    fill(state, std::max(issues, application.arguments().value(1, u"500000"_s).toInt()));
    if (playing)
        playSong(state, application.home.filePath("song"));
    const double without = notification(state);

    Lyrics lyrics(state, *windowTitled(u"Kest Audience"_s));
    const auto printLyrics = [&](const char *when) {
        if (playing)
            print(u"the lyrics' longest stand %1"_s.arg(when), lyrics.longestStand(), 100);
    };
    stand(2000);
    printLyrics("before");
    QQuickWindow &window = openFirst(program);
    stand(2000); // the other panes are being made
    printLyrics("meanwhile");
    measurePanes(window);
    for (const int pane : {0, 7, 8})
        measureScrolling(window, pane);
    printLyrics("through all of this");

    print("added to one notification, shown", notification(state) - without, 2);
    state.windows->hideSettingsDialog();
    print("added to one notification, hidden", notification(state) - without, 2);
    print("a later opening", untilDrawn(window, [&] { state.windows->showSettingsDialog(); }), 100);
    measureHelp(program.window());
}
