// The owner looks back at past nights. The operator state is driven from a script, as the window drives it.
#include "reports/SessionHistory.h"
#include "EventFixture.h"
#include "TestFiles.h"
#include "recovery/EventRecovery.h"
#include "reports/SessionHistoryTimeline.h"

#include <QDir>
#include <QFile>
#include <QJSEngine>
#include <QJsonDocument>
#include <QSettings>
#include <QSignalSpy>
#include <QTest>

#include <filesystem>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct PastNights : kest::test::Event
{
    EventRecoveryPaths paths = eventRecoveryPaths();
    QJSEngine script;

    PastNights()
    {
        QDir(paths.archivesFolder).removeRecursively();
        QDir(paths.sessionHistoryFolder).removeRecursively();
        state.sessionHistory->settings = {};
        QJSEngine::setObjectOwnership(&state, QJSEngine::CppOwnership);
        script.globalObject().setProperty("s", script.newQObject(&state));
    }

    std::string ask(const QString &code) { return script.evaluate(code).toString().toStdString(); }
    /// One key of every row of a list.
    std::string column(const char *list, const char *key)
    {
        return ask(u"Array.from(s.%1).map(row => row.%2).join('|')"_s.arg(list, key));
    }
    void settle()
    {
        ASSERT_TRUE(QTest::qWaitFor([&] { return state.mediaWorkInFlight == 0; }));
    }
    void open()
    {
        ASSERT_EQ(ask("s.unlockAuditAdmin('')"), "true");
        settle();
    }

    /// A session in the history, older by its number. Answers its file.
    QString store(int age, const QByteArray &document)
    {
        const QString folder = u"%1/2020/01/recovery-%2"_s.arg(paths.sessionHistoryFolder).arg(age);
        QDir().mkpath(folder);
        QFile file(folder + "/event-recovery.json");
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(document) > 0);
        std::filesystem::last_write_time(folder.toStdString(),
                                         std::filesystem::file_time_type::clock::now() - std::chrono::minutes(age));
        return file.fileName();
    }
    static QByteArray night(const char *singer, int performances, QDate day = QDate::currentDate())
    {
        QJsonArray history;
        for (int i = 0; i < performances; ++i)
            history.append(QJsonObject{{"singerId", 1},
                                       {"singer", singer},
                                       {"path", "/song.mp3"},
                                       {"title", u"Song %1"_s.arg(i)},
                                       {"aborted", i == 1},
                                       {"playedAt", QDateTime(day, {20, 0}).addSecs(60 * i).toSecsSinceEpoch()}});
        return QJsonDocument(QJsonObject{{"schemaVersion", 2},
                                         {"profileId", singer},
                                         {"singers", QJsonArray{QJsonObject{{"id", 1}, {"name", singer}}}},
                                         {"history", history}})
            .toJson();
    }
};

} // namespace

TEST_F(PastNights, OpenOnlyToTheOwner)
{
    const struct
    {
        const char *call, *answer, *status;
        const char *after; // prompt, panel, admitted, password set, sessions, timeline rows
    } steps[] = {
        {"showAuditAdmin()", "undefined", "Session History requires owner password", "1,0,0,0,0,0"},
        {"setAuditAdminPassword('a', 'a')", "false", "Unlock Session History before changing the password",
         "1,0,0,0,0,0"},
        {"unlockAuditAdmin('anything')", "true", "Session History visible", "0,1,1,0,1,1"},
        {"setAuditAdminPassword(' ', ' ')", "false", "Owner password cannot be empty", "0,1,1,0,1,1"},
        {"setAuditAdminPassword('key', 'Key')", "false", "Owner passwords do not match", "0,1,1,0,1,1"},
        {"setAuditAdminPassword(' key', 'key ')", "true", "Owner password updated", "0,1,1,1,1,1"},
        {"showAuditAdmin()", "undefined", "Session History visible", "0,1,1,1,1,1"},
        {"lockAuditAdmin()", "undefined", "Session History locked", "0,0,0,1,0,0"},
        {"refreshAuditSessions()", "undefined", "Unlock Session History to review sessions", "0,0,0,1,0,0"},
        {"clearAuditAdminPassword('key')", "false", "Unlock Session History before clearing the password",
         "0,0,0,1,0,0"},
        {"showAuditAdmin()", "undefined", "Session History requires owner password", "1,0,0,1,0,0"},
        {"unlockAuditAdmin('')", "false", "Owner password is incorrect", "1,0,0,1,0,0"},
        {"unlockAuditAdmin(' key')", "false", "Owner password is incorrect", "1,0,0,1,0,0"},
        {"unlockAuditAdmin('key')", "true", "Session History visible", "0,1,1,1,1,1"},
        {"clearAuditAdminPassword('other')", "false", "Owner password is incorrect", "0,1,1,1,1,1"},
        {"clearAuditAdminPassword('key')", "true", "Owner password cleared", "0,1,1,0,1,1"},
        {"hideAuditAdmin()", "undefined", "Admin hidden and locked", "0,0,0,0,0,0"},
    };
    for (const auto &step : steps) {
        EXPECT_EQ(ask(u"s."_s + step.call), step.answer) << step.call;
        EXPECT_EQ(ask("s.status"), step.status) << step.call;
        EXPECT_EQ(ask("[s.auditAdminGateVisible, s.auditAdminVisible, s.auditAdminUnlocked, s.auditAdminPasswordSet, "
                      "s.auditSessionRows.length, s.auditActionRows.length].map(Number)"),
                  step.after)
            << step.call;
    }
}

TEST_F(PastNights, KeepOnlyTheHashOfThePasswordAndShowNothingOnceLocked)
{
    store(1, night("Ann", 3));
    ask("s.unlockAuditAdmin(''); s.setAuditAdminPassword('abc', 'abc'); s.lockAuditAdmin()");
    EXPECT_TRUE(QTest::qWaitFor([] {
        return QSettings().value("admin/passwordHash") ==
               "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";
    }));
    settle(); // the listing arrives behind the lock
    ask("s.selectAuditSession(1); s.setAuditSessionFilters('Ann', 'today')");
    EXPECT_EQ(ask("[s.auditSessionRows.length, s.auditActionRows.length, s.auditSessionSearchText]"), "0,0,");
}

TEST_F(PastNights, AnnounceTheNetworkLogWhenTheLockTurns)
{
    QSignalSpy told(&state, &OperatorSignals::networkRequestLogChanged);
    open();
    EXPECT_EQ(told.size(), 1);
    ask("s.hideAuditAdmin()");
    EXPECT_EQ(told.size(), 2);
}

TEST_F(PastNights, ShowAnEndedShowAsItWas)
{
    const int ann = sing("Ann");
    sing("Bob");
    queue(ann, {"One", "Two", "Three"});
    kest_core_activate_queued_entry(core, kest_core_queue_id(core, 0));
    ASSERT_TRUE(kest_core_advance_for_singer(core, ann));
    state.refreshPublishedState();
    open();
    EXPECT_EQ(column("auditSessionRows", "detail"), "Snapshot-only · loaded: Two");
    EXPECT_EQ(column("auditActionRows", "action"),
              "Added 'Ann'.|Added 'Bob'.|Loaded 'Artist - Two' for Ann.|"
              "Queued 'Artist - Three' to Ann.|Ann sang 'Artist - One' successfully.");
    const std::string times = column("auditActionRows", "when"), events = column("auditActionRows", "event");

    ask("s.archiveCurrentSessionAndStartFresh(); s.refreshAuditSessions()");
    EXPECT_EQ(column("auditSessionRows", "date"), "Live");
    settle();
    EXPECT_EQ(column("auditSessionRows", "date"), "Live|Session History");
    EXPECT_EQ(column("auditSessionRows", "summary"),
              "0 singers, 0 queued, 0 performed, 0 failed|2 singers, 1 queued, 1 performed, 0 failed");
    EXPECT_EQ(column("auditActionRows", "action"), "No session activity has been recorded yet.");

    QSignalSpy told(&state, &OperatorSignals::auditSelectionChanged);
    ask("s.selectAuditSession(99)");
    EXPECT_EQ(told.size(), 1);
    EXPECT_EQ(ask("s.selectedAuditSessionIndex"), "1");
    EXPECT_EQ(column("auditActionRows", "event"), events);
    EXPECT_EQ(column("auditActionRows", "when"), times);
    ask("s.selectAuditSession(-4)");
    EXPECT_EQ(column("auditActionRows", "event"), "Status");
}

TEST_F(PastNights, SayWhenTheyWereOrThatTheyCannotBeRead)
{
    store(1, night("Ann", 3, {2020, 1, 31}));
    store(2, "{damaged");
    store(3, R"({"schemaVersion":2,"singers":[{"id":7,"name":"Bo"}],"current":{"singerId":7,"path":"/last.mp3"},)"
             R"("currentPerformanceCompleted":true})");
    open();
    EXPECT_EQ(ask("r = s.auditSessionRows[1]; [r.sessionDate, r.sessionStart, r.sessionEnd, r.recordedCount, "
                  "r.performedCount, r.failedCount, r.detail]"),
              "2020-01-31,2020-01-31 8:00 PM,2020-01-31 8:02 PM,3,2,1,Snapshot-only · Ann");
    EXPECT_EQ(ask("r = s.auditSessionRows[2]; [r.summary, r.singerCount, r.valid, r.sourceIndex]"),
              "Needs attention,—,false,2");
    EXPECT_EQ(ask("s.auditSessionRows[3].summary"), "1 singers, 0 queued, 1 performed, 0 failed")
        << "the program was closed after the last song";
    ask("s.selectAuditSession(2)");
    EXPECT_EQ(column("auditActionRows", "action"), "Unreadable session record");
    EXPECT_EQ(column("auditActionRows", "detail"), "Snapshot-only · This session record did not validate");
}

TEST_F(PastNights, AreNarrowedByTheFilters)
{
    const QDate today = QDate::currentDate();
    store(1, night("Ann", 2, today.addDays(-1)));
    store(2, night("Bob", 5, today.addDays(-6)));
    store(3, night("Cid", 1, today.addDays(-7)));
    store(4, night("Dee", 1, today.addYears(-1)));
    open();
    const struct
    {
        const char *filters, *sessions;
    } cases[] = {
        {"'', 'today'", "0"},         {"'', 'yesterday'", "1"},          {"'', 'pastWeek'", "0|1|2"},
        {"'', 'Today'", "0|1|2|3|4"}, {"' LIVE ', 'all'", "0"},          {"'bob song 4', 'all'", "2"},
        {"'bob 4', 'all'", ""},       {"'BÓB söng 4', 'all'", "2"},      {"'', 'all', 1", "1|2|3|4"},
        {"'', 'all', -5, 2", "1|2"},  {"'', 'all', 0, 0, ' Cid '", "3"}, {"'dee', 'thisYear'", ""},
    };
    for (const auto &c : cases) {
        ask(u"s.setAuditSessionFilters(%1)"_s.arg(c.filters));
        EXPECT_EQ(column("auditSessionRows", "sourceIndex"), c.sessions) << c.filters;
        EXPECT_EQ(ask("s.auditActionRows.length > 0"), *c.sessions ? "true" : "false") << c.filters;
    }
    const char *published = "[s.auditSessionSearchText, s.auditSessionDatePreset, s.auditSessionMinimumSingers, "
                            "s.auditSessionMinimumSongs, s.auditSessionProfileFilter, s.auditSessionFromDate, "
                            "s.auditSessionToDate]";
    ask("s.setAuditSessionFilters(' x', 'thisMonth', 20000, 200000, ' ')");
    EXPECT_EQ(ask(published), today.toString("' x,thisMonth,10000,100000,all,'yyyy-MM-01,yyyy-MM-dd").toStdString());
    ask("s.clearAuditSessionFilters()");
    EXPECT_EQ(ask(published), ",all,0,0,all,,");
}

TEST_F(PastNights, KeepTheSelectionAndMarkWhatIsSearched)
{
    store(1, night("Ann", 3));
    store(2, night("Bob", 4));
    open();
    const char *seen = "s.selectedAuditSessionIndex + ' ' + s.auditActionRows[0].singer + ' ' + s.auditReportMatchRows";
    ask("s.selectAuditSession(2); s.setAuditSessionFilters('söng 2', 'all')");
    EXPECT_EQ(ask(seen), "1 Bob 1,2,3,4");
    ask("s.selectAuditSession(0)");
    EXPECT_EQ(ask(seen), "0 Ann 1,2,3");
    ask("s.setAuditSessionFilters('FAILED', 'all', 0, 4)");
    EXPECT_EQ(ask(seen), "0 Bob 2");

    // The filters leave nothing until the listing is back, and the window must hear of the timeline that comes with it.
    ask("s.refreshAuditSessions()");
    QSignalSpy told(&state, &OperatorSignals::auditSelectionChanged);
    settle();
    EXPECT_EQ(told.size(), 1);
    EXPECT_EQ(ask(seen), "0 Bob 2");
}

TEST_F(PastNights, AreReadOnceAndTheLongOnesAhead)
{
    const QString files[] = {store(1, night("Long", 20)), store(2, night("Short", 19)), store(3, night("Seen", 2))};
    const auto rowsOf = [&](int session) {
        return ask(u"s.selectAuditSession(%1); s.auditActionRows.length"_s.arg(session));
    };
    const auto empty = [](const QString &file) { ASSERT_TRUE(QFile::resize(file, 0)); }; // the folder keeps its time
    open();
    EXPECT_EQ(rowsOf(3), "3");
    for (const QString &file : files)
        empty(file);
    EXPECT_EQ(rowsOf(1) + rowsOf(2) + rowsOf(3), "21"
                                                 "0"
                                                 "3");

    store(2, night("Short", 1));
    EXPECT_EQ(rowsOf(2), "2") << "what could not be read is tried again";
    store(3, night("Seen", 5));
    EXPECT_EQ(rowsOf(3), "6") << "the folder changed";

    QFile rewritten(files[0]);
    ASSERT_TRUE(rewritten.open(QIODevice::WriteOnly) && rewritten.write(night("Long", 1)) > 0 && rewritten.flush());
    ask("s.refreshAuditSessions()");
    settle();
    EXPECT_EQ(rowsOf(1), "2");
}

TEST(SessionList, KnowsAProfileByItsIdOrItsName)
{
    const QVariantList profiles{QVariantMap{{"id", "new"}, {"name", "DJ Ann"}}, QVariantMap{{"id", "bare"}}};
    const struct
    {
        const char *filter, *id, *name;
        bool passes;
    } cases[] = {
        {"new", "old", "dj ann", true}, {"new", "old", "DJ Bob", false}, {"gone", "gone", "", true},
        {"gone", "old", "", false},     {"bare", "old", "", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(auditSessionRowMatches({{"profileId", c.id}, {"profileName", c.name}}, {.profile = c.filter},
                                         profiles, QDate::currentDate()),
                  c.passes)
            << c.filter << ' ' << c.id << ' ' << c.name;
}

TEST(SessionTimelineRows, TellWhateverADocumentHolds)
{
    const struct
    {
        const char *document, *actions;
    } cases[] = {
        {R"({"singers":[{"name":""},7],"current":3})", "No session activity was recorded in this snapshot."},
        {R"({"queue":[null],"current":{"title":"T"}})", "Loaded 'T'.|Queued 'Untitled' to Singer."},
        {R"({"singers":[{"id":7,"name":"A"}],"current":{"singerId":7,"title":"T"},"currentPerformanceCompleted":true})",
         "Added 'A'.|Loaded 'T'.|A sang 'T' successfully."},
        {R"({"history":[{"singer":"%2","title":"%1","durationMs":0,"performedMilliseconds":125400}]})",
         "%2 sang '%1' successfully for 2:05."},
        {R"({"history":[{"status":"Cancelled","durationMilliseconds":59500},{"aborted":true},{"aborted":"true"}]})",
         "Singer started 'Untitled', but the performance was stopped after 1:00.|"
         "Singer started 'Untitled', but the performance was stopped.|Singer sang 'Untitled' successfully."},
        {R"({"history":[{"singer":"C","playedAt":1e300,"durationMs":1e300},{"singer":"D"},{"singer":"A","playedAt":1}]})",
         "A sang 'Untitled' successfully.|C sang 'Untitled' successfully.|D sang 'Untitled' successfully."},
    };
    for (const auto &c : cases) {
        QStringList actions;
        for (const QVariant &row : buildAuditTimelineRows(json(c.document), false, {}))
            actions.append(row.toMap()["action"].toString());
        EXPECT_EQ(actions.join(u'|').toStdString(), c.actions);
    }
}

TEST(JsonValueText, ShowsEveryKindOfValue)
{
    QStringList texts;
    for (const QJsonValue &value : QJsonDocument::fromJson(R"(["a",true,3,0.5,1e20,{"k":1},[1],null])").array())
        texts.append(jsonValueText(value));
    EXPECT_EQ(texts.join(u' ').toStdString(), R"(a true 3 0.5 1e+20 {"k":1} {} {})");
}
