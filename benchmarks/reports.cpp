// What looking back costs the show: exporting a large library, searching stored nights, and the four windows being
// open.
//   bench_reports [songs]
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "benchmarks/timing.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/PublishedState.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "reports/LibraryExports.h"
#include "reports/SessionHistory.h"
#include "reports/Statistics.h"
#include "shell/KestQtQuickLayoutModel.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>
#include <QThread>

#include <cstdio>

using namespace kest::qtquick;
using State = KestQtQuickOperatorState;

namespace {

/// Waits for all background work. Answers the longest time for which the GUI thread could not have made a frame.
double settle(State &state)
{
    double longest = 0;
    do {
        QThread::msleep(2);
        longest = std::max(longest, milliseconds([&] {
                               kest_core_queue_count(state.core.get());
                               QCoreApplication::processEvents();
                           }));
    } while (state.mediaWorkInFlight > 0);
    return longest;
}

void exportLibrary(const QTemporaryDir &home, int songs)
{
    auto state = std::make_unique<State>();
    for (int i = 0; i < songs; ++i) {
        const QByteArray title = "Song number " + QByteArray::number(i);
        const QByteArray artist = "Artist " + QByteArray::number(i % 9973);
        kest_core_add_song(state->core.get(), "/songs/" + artist + " - " + title + ".mp3", title, artist, "mp3");
    }
    settle(*state);
    LibraryExports &exports = *state->libraryExports;
    const auto measure = [&](const char *name, auto start) {
        double longest = 0;
        const double total = milliseconds([&] {
            longest = milliseconds(start);
            longest = std::max(longest, settle(*state));
        });
        std::printf("%-4s %8.0f ms, longest frame %5.1f ms (%s)\n", name, total, longest,
                    qPrintable(state->property("status").toString()));
    };
    measure("CSV", [&] { exports.exportLibraryCsv(home.filePath("songs")); });
    measure("PDF", [&] { exports.exportLibraryPdf(home.filePath("songs"), true, true); });
    exports.exportLibraryPdf(home.filePath("songs"), false, false);
    std::printf("quitting meanwhile %.0f ms\n", milliseconds([&] { state.reset(); }));
}

void storeNights(int nights, int performances)
{
    for (int night = 0; night < nights; ++night) {
        QJsonArray history;
        for (int i = 0; i < performances; ++i) {
            history.append(QJsonObject{{"singerId", 1},
                                       {"singer", u"Singer %1"_s.arg((night + i) % 400)},
                                       {"title", u"Song number %1"_s.arg(night * i)},
                                       {"artist", u"Artist %1"_s.arg(i)},
                                       {"path", "/songs/a.mp3"},
                                       {"playedAt", 1.6e9 + 86400 * night + 200 * i}});
        }
        const QJsonObject document{
            {"schemaVersion", 2}, {"singers", QJsonArray()}, {"queue", QJsonArray()}, {"history", history}};
        const QString folder = u"%1/2020/01/recovery-%2"_s.arg(eventRecoveryPaths().sessionHistoryFolder).arg(night);
        QDir().mkpath(folder);
        writeFileAtomically(folder + "/event-recovery.json", QJsonDocument(document).toJson());
    }
}

std::unique_ptr<QObject> make(QQmlEngine &engine, const char *type)
{
    QQmlComponent component(&engine, "KestQtQuick", type);
    std::unique_ptr<QObject> window(component.create());
    if (!window)
        qFatal("%s", qPrintable(component.errorString()));
    return window;
}

void search(State &state, QQuickWindow &window)
{
    const QString typed = u"singer 123"_s;
    const auto key = [&](qsizetype length) {
        state.sessionHistory->setAuditSessionFilters(typed.left(length), {});
        QCoreApplication::processEvents();
    };
    double slowest = 0;
    for (qsizetype length = 1; length <= typed.size(); ++length)
        slowest = std::max(slowest, milliseconds([&] { key(length); }));
    std::printf("slowest key in the search %.1f ms (%d of 301 sessions left)\n", slowest,
                int(state.sessionHistory->auditSessionRows().size()));

    key(6);
    state.sessionHistory->selectAuditSession(0);
    settle(state);
    auto *log = window.findChild<QQuickItem *>("auditActionList");
    const double still = typicalMilliseconds(31, [&] { window.grabWindow(); });
    const double scrolled = typicalMilliseconds(101, [&] {
        log->setProperty("contentY", log->property("contentY").toDouble() + 70);
        window.grabWindow();
    });
    std::printf("a frame of scrolling %d marked rows %.1f ms, of standing still %.1f ms\n",
                int(state.sessionHistory->auditReportMatchRows().size()), scrolled, still);
}

void openWindows()
{
    storeNights(300, 200);
    State state;
    settle(state);
    KestQtQuickLayoutModel layout;
    QQmlEngine engine;
    engine.addImportPath(u"qrc:/qt/qml"_s);
    engine.rootContext()->setContextProperties({{u"operatorState"_s, QVariant::fromValue<QObject *>(&state)},
                                                {u"layout"_s, QVariant::fromValue<QObject *>(&layout)},
                                                {u"uiSmokeMode"_s, false}});
    for (int i = 0; i < 2000; ++i)
        kest_core_restore_history_entry_with_song(state.core.get(), "/songs/a.mp3", "Song", "Artist", 1, "Singer 1",
                                                  1.7e9 + i);
    state.published->refreshPublishedState();
    for (int i = 0; i < 500; ++i)
        state.statistics->captureStatisticsSnapshotNow();
    settle(state);
    const auto announce = [&] { return typicalMilliseconds(51, [&] { Q_EMIT state.changed(); }); };
    const double alone = announce();

    const auto history = make(engine, "HistoryDialog"), statistics = make(engine, "StatisticsDialog");
    const auto properties = make(engine, "SessionManagementDialog");
    std::unique_ptr<QObject> audit;
    std::printf("Session History at the start %.1f ms\n",
                milliseconds([&] { audit = make(engine, "AuditAdminPanel"); }));
    state.history->showHistoryDialog();
    state.statistics->showStatisticsDialog();
    state.session->showSessionDialog();
    state.sessionHistory->unlockAuditAdmin({});
    settle(state);
    std::printf("one change %.2f ms with the four windows, %.2f ms without\n", announce(), alone);
    search(state, static_cast<QQuickWindow &>(*audit));
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    openWindows();
    QDir(application.home.filePath("data")).removeRecursively();
    exportLibrary(application.home, argc > 1 ? std::atoi(argv[1]) : 500000);
}
