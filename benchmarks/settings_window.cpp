// The Settings and help windows in the running program, drawn without a graphics card: opening, turning to another
// pane, searching, scrolling, and what the loaded window adds to every notification. The baseline of a frame is the
// same window drawn again unchanged. Times are the work of the window's thread. The argument is the number of media
// issues.
#include "audience/AudienceAds.h"
#include "base/Literals.h"
#include "benchmarks/turns.h"
#include "library/MediaPreflight.h"
#include "profiles/DjProfiles.h"
#include "shell/KestQtQuickApp.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickStyle>
#include <QQuickWindow>
#include <kest_core.h>

#include <cstdio>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;

namespace {

void waitForFrame(QQuickWindow &window)
{
    QEventLoop loop;
    QObject::connect(&window, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit, Qt::QueuedConnection);
    window.update();
    loop.exec();
}

template <typename Change>
double untilDrawn(QQuickWindow &window, Change change)
{
    const double before = threadTime();
    change();
    waitForFrame(window);
    return threadTime() - before;
}

/// Of so many steps, the time that the given share stays under.
template <typename Step>
double percentile(int percent, int steps, Step timeOfStep)
{
    std::vector<double> times;
    for (int step = 0; step < steps; ++step)
        times.push_back(timeOfStep(step));
    std::ranges::sort(times);
    return times[(times.size() - 1) * std::size_t(percent) / 100];
}

double notification(KestQtQuickOperatorState &state)
{
    return percentile(50, 100, [&](int) {
        const double before = threadTime();
        Q_EMIT state.changed();
        return threadTime() - before;
    });
}

void fill(KestQtQuickOperatorState &state, int issues, int cards)
{
    for (int song = 0; song < issues; ++song)
        kest_core_add_song(state.core.get(), u"/gone/%1.mp3"_s.arg(song).toUtf8(), "Title", "Artist", "mp3");
    longestTurn([&] { state.preflight->runMediaPreflight(); }, [&] { return !state.isBusy(); });
    state.ads->setScheduledAudienceAds(QVariantList(cards, QVariantMap{{u"text"_s, u"Happy hour"_s}}));
    std::printf("%d media issues, %d ad cards\n", state.preflight->mediaPreflightIssueCount(), cards);
}

QQuickWindow &openFirst(KestQtQuickOperatorState &state, QObject &operatorWindow)
{
    const QObject *loader = operatorWindow.findChild<QObject *>("settingsDialogLoader");
    QQuickWindow *window = nullptr;
    const double before = threadTime();
    const Hold longest = longestTurn([&] { QMetaObject::invokeMethod(&state, "showSettingsDialog"); },
                                     [&] {
                                         window = qvariant_cast<QQuickWindow *>(loader->property("item"));
                                         return window && window->isExposed();
                                     });
    std::printf("first opening        %7.1f ms, longest hold %.1f ms\n", threadTime() - before, longest.work);
    return *window;
}

void measurePanes(QQuickWindow &window)
{
    const auto showPane = [&](int pane) {
        return untilDrawn(window, [&] { QMetaObject::invokeMethod(&window, "showPane", pane); });
    };
    std::printf("unchanged frame      %7.1f ms\n", percentile(50, 20, [&](int) { return untilDrawn(window, [] {}); }));
    for (const char *visit : {"first", "again"}) {
        std::printf("each pane, %s    ", visit);
        for (int pane = 1; pane <= 14; ++pane)
            std::printf(" %.0f", showPane(pane % 14));
        std::printf(" ms, from Theme on\n");
    }
    std::printf("key in the search    %7.1f ms\n", percentile(100, 12, [&](int letters) {
                    const QVariant query = u"media sources"_s.left(letters + 1);
                    return untilDrawn(window,
                                      [&] { QMetaObject::invokeMethod(&window, "applySettingsSearch", query); });
                }));
    const auto *stack = window.findChild<QQuickItem *>("settingsPaneStack");
    for (const int pane : {0, 7, 8}) {
        showPane(pane);
        auto *page = qvariant_cast<QObject *>(stack->childItems().at(pane)->property("contentItem"));
        std::printf(
            "scrolling, 95 of 100 %7.1f ms  %s\n",
            percentile(95, 100,
                       [&](int step) { return untilDrawn(window, [&] { page->setProperty("contentY", 10 * step); }); }),
            qPrintable(window.title()));
    }
}

void measureHelp(QObject &operatorWindow)
{
    const double before = threadTime();
    QQmlComponent guide(qmlEngine(&operatorWindow), "KestQtQuick", "HelpDialog");
    QQmlComponent search(qmlEngine(&operatorWindow), "KestQtQuick", "HelpSearchDialog");
    const std::unique_ptr<QObject> windows[] = {std::unique_ptr<QObject>(guide.create()),
                                                std::unique_ptr<QObject>(search.create())};
    std::printf("making both helps    %7.1f ms\n", threadTime() - before);
    auto &window = static_cast<QQuickWindow &>(*windows[1]);
    untilDrawn(window, [&] { window.show(); });
    QObject *field = window.findChild<QObject *>("helpSearchField");
    std::printf("key in help search   %7.1f ms\n", percentile(100, 12, [&](int letters) {
                    return untilDrawn(window,
                                      [&] { field->setProperty("text", u"second screen"_s.left(letters + 1)); });
                }));
}

} // namespace

int main(int argc, char **argv)
{
    const QTemporaryDir home;
    leaveTheUserAlone(home);
    qputenv("QT_QUICK_BACKEND", "software");
    TimedApplication application(argc, argv);
    QCoreApplication::setOrganizationName(u"Benchmark"_s);
    QQuickStyle::setStyle(u"Basic"_s);
    qml_register_types_KestQtQuick();

    KestQtQuickApp program;
    program.operatorState().profiles->completeStartupProfileSelection();
    if (!program.load())
        return 1;
    KestQtQuickOperatorState &state = program.operatorState();
    fill(state, argc > 1 ? std::atoi(argv[1]) : 10'000, argc > 2 ? std::atoi(argv[2]) : 128);
    const double without = notification(state);

    QQuickWindow &window = openFirst(state, *program.operatorWindow());
    const auto asOnFullHd = [&] { window.resize(1010, 972); };
    untilDrawn(window, asOnFullHd);
    untilDrawn(window, asOnFullHd); // after it has placed itself
    measurePanes(window);
    const double shown = notification(state);
    QMetaObject::invokeMethod(&state, "hideSettingsDialog");
    std::printf("one notification     %7.2f ms without the window, %+.2f shown, %+.2f hidden\n", without,
                shown - without, notification(state) - without);
    std::printf("later opening        %7.1f ms\n",
                untilDrawn(window, [&] { QMetaObject::invokeMethod(&state, "showSettingsDialog"); }));
    measureHelp(*program.operatorWindow());
}
