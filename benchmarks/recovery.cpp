// What it costs to keep an event safe, and to bring one back whose drive has moved.
// Saving: 200 singers, 500 queued songs and 2,000 performances, on the GUI thread; the baseline reads the same texts
// from the event and drops them. Restoring: 10,000 queued songs and a library of 100,000; the baseline finds every song
// where it was. Looking back: a letter typed into the Session History's search, with that night running and 200 stored
// ones of 150 performances; the baseline reads the stored ones.
#include "base/EventReader.h"
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/PublishedState.h"
#include "recovery/EventSnapshot.h"
#include "recovery/KestRecoveryWriter.h"
#include "recovery/RecoveryArchives.h"
#include "recovery/RecoveryRestore.h"
#include "reports/SessionHistory.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "benchmarks/timing.h" // after Qt, whose headers use std::chrono::milliseconds by its short name

#include <cstdio>

using namespace kest::qtquick;

namespace {

QByteArray songPath(const char *drive, int number)
{
    return u"/%1/karaoke/Artist %2 - A title of usual length %3.mp3"_s.arg(QLatin1StringView(drive))
        .arg(number % 5000)
        .arg(number)
        .toUtf8();
}

void fillLibrary(kest_core *core, int songs)
{
    for (int i = 0; i < songs; ++i)
        kest_core_add_song(core, songPath("media", i), "A title of usual length", "Artist", "mp3");
}

void saving(kest_core *core, const Features &features)
{
    fillLibrary(core, 3000);
    for (int i = 0; i < 200; ++i)
        kest_core_add_singer(core, u"Singer number %1"_s.arg(i).toUtf8());
    for (int i = 0; i < 500; ++i)
        kest_core_enqueue(core, i + 1, kest_core_singer_id(core, i % 200));
    for (int i = 0; i < 2000; ++i)
        kest_core_restore_history_entry(core, i + 1, kest_core_singer_id(core, i % 200), "Singer number",
                                        1700000000.0 + i);

    qsizetype read = 0;
    const double baseline = typicalMilliseconds(101, [&] {
        for (int i = 0; i < 500; ++i) {
            for (const auto text : {kest_core_queue_path, kest_core_queue_title, kest_core_queue_artist,
                                    kest_core_queue_cdg_path, kest_core_queue_singer_name})
                read += coreText(text(core, i)).size();
        }
        for (int i = 0; i < 2000; ++i) {
            for (const auto text : {kest_core_history_path, kest_core_history_title, kest_core_history_artist,
                                    kest_core_history_cdg_path, kest_core_history_singer_name})
                read += coreText(text(core, i)).size();
        }
    });
    const double time = typicalMilliseconds(101, [&] { read += eventRecoveryDocument(features).size(); });
    std::printf("saving    %6.2f ms, %.1f times reading the texts (aim: under 10 ms) [%lld]\n", time, time / baseline,
                qint64(read));
}

void lookingBack(KestQtQuickOperatorState &state)
{
    QJsonObject night = eventRecoveryDocument(state);
    QJsonArray history = night[u"history"].toArray();
    while (history.size() > 150)
        history.removeLast();
    night[u"history"] = history;
    night.remove(u"queue");
    const QString folder = eventRecoveryPaths().sessionHistoryFolder;
    for (int i = 0; i < 200; ++i)
        writeFileAtomically(u"%1/recovery-%2/event-recovery.json"_s.arg(folder).arg(i), QJsonDocument(night).toJson());
    RecoveryArchiveListing listing;
    const double baseline = milliseconds([&] { listRecoveryArchives(listing, folder, true); });

    state.published->refreshPublishedState();
    state.sessionHistory->unlockAuditAdmin({});
    while (state.sessionHistory->auditSessionRows().size() < 2)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    const double time = typicalMilliseconds(21, [&] { state.sessionHistory->setAuditSessionFilters("usual", "all"); });
    std::printf("searching %6.2f ms, %.2f times reading the stored nights\n", time, time / baseline);
}

double restoring(const char *drive)
{
    RecoveryRestoreContext context;
    context.core = createSharedCore();
    fillLibrary(context.core.get(), 100'000);
    QJsonArray queue;
    for (int i = 0; i < 10'000; ++i)
        queue.append(QJsonObject{{"singerId", 1},
                                 {"karaokeProvider", ""},
                                 {"path", QString::fromUtf8(songPath(drive, i * 7919 % 100'000))}});
    const QJsonObject document{{"singers", QJsonArray{QJsonObject{{"id", 1}, {"name", "Ann"}}}}, {"queue", queue}};
    const std::atomic_bool cancelled = false;
    QString error;
    const double time = milliseconds([&] { error = restoreEvent(document, context, cancelled); });
    if (!error.isEmpty())
        std::printf("%s\n", qPrintable(error));
    return time;
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    {
        KestQtQuickOperatorState state;
        saving(state.core.get(), state);
        lookingBack(state);
    }
    const double unmoved = restoring("media"), moved = restoring("otherdrive");
    std::printf("restoring %6.0f ms, %.1f times songs that stayed in place (%.0f ms)\n", moved, moved / unmoved,
                unmoved);
}
