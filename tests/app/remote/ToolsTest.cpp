#include "Venue.h"
#include "base/StructuredText.h"

#include "library/MediaFolders.h"
#include "platform/SafeFiles.h"
#include "playback/Transport.h"
#include "remote/RemoteOperations.h"

#include <QDir>
#include <QSignalSpy>
#include <QTemporaryDir>

#include <array>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct Tool : Venue
{
    const QJsonObject descriptor = json(readWholeFile(runtimeControlFilePath(), 1 << 20).bytes);

    Answer operate(const QByteArray &body) { return askAsTool("POST /api/operation", body); }
    Answer startJob(const QString &operation, const QJsonObject &parameters = {})
    {
        return askAsTool("POST /api/jobs", compactJson({{"operation", operation}, {"parameters", parameters}}));
    }
    Answer finished(const Answer &accepted)
    {
        EXPECT_EQ(accepted.status, 202) << accepted.message();
        Answer job;
        const QByteArray line = "GET " + accepted["statusUrl"].toString().toUtf8();
        EXPECT_TRUE(QTest::qWaitFor([&] { return (job = askAsTool(line)).status != 202; }, 60'000));
        return job;
    }

    QByteArray exchange(const QByteArray &bytes)
    {
        QLocalSocket socket;
        socket.connectToServer(descriptor["fullServerName"].toString());
        socket.write(bytes);
        EXPECT_TRUE(QTest::qWaitFor([&] { return socket.state() == QLocalSocket::UnconnectedState; }, 20'000));
        return socket.readAll();
    }
    QByteArray text(const QString &name, QJsonObject more = {}) const
    {
        more["token"] = descriptor["token"];
        more["command"] = name;
        return compactJson(more);
    }
    Answer command(const QString &name, const QJsonObject &parameters = {})
    {
        const QJsonObject reply = json(exchange(text(name, {{"parameters", parameters}}) + '\n'));
        return {reply["statusCode"].toInt(), reply};
    }
};

QByteArray frame(const QByteArray &body)
{
    return "KEST-DATA " + QByteArray::number(body.size()) + '\n' + body;
}

} // namespace

TEST_F(Tool, OperationsReachTheCoreOrTheProgram)
{
    EXPECT_EQ(askAsTool("GET /api/operations")["operations"].toArray().size(), 62);
    const std::pair<const char *, int> cases[] = {
        {R"({"operation":" "})", 400},
        {R"({"operation":"FILLER_STATE"})", 404},
        {R"({"operation":"filler_set_playlist"})", 404},
        {R"({"operation":"app_hide_window"})", 409},
        {R"({"operation":"delete_singer","parameters":{"singerId":"x"}})", 400},
        {R"({"operation":"media_set_folder","parameters":{"path":"/etc/passwd"}})", 422},
        {R"({"operation":"media_set_folder","parameters":{"path":"."}})", 422},
        {R"({"operation":5,"name":"add_singer","parameters":{"name":"Ann"}})", 200},
        {R"({"name":"filler_set_volume","parameters":{"value":0.25,"volume":0.8}})", 200},
    };
    for (const auto &[body, code] : cases)
        EXPECT_EQ(operate(body).status, code) << body;
    EXPECT_TRUE(state.mediaFolders->activeFolders().isEmpty());
    EXPECT_EQ(state.rotation->singerRows().size(), 1);
    EXPECT_EQ(operate(R"({"name":"filler_state"})")["volume"], 0.25);
    operate(R"({"name":"app_status_message","parameters":{"message":"Last\ncall"}})");
    EXPECT_EQ(status(), "Last\ncall");

    const quint64 revision = state.mediaIndex->libraryRevision();
    operate(R"({"name":"add_song","parameters":{"path":"/a.mp3","title":"A","artist":"B","format":"mp3"}})");
    EXPECT_GT(state.mediaIndex->libraryRevision(), revision);
}

TEST_F(Tool, SongThatAToolStartsCountsAsStarted)
{
    queue(sing("Ann"), {"One"});
    operate(R"({"name":"advance"})");
    EXPECT_TRUE(state.currentSong->hasLoadedPerformance());
    operate(R"({"name":"play"})");
    EXPECT_TRUE(state.currentSong->performance().currentPerformanceStarted);
    operate(R"({"name":"clear_current"})");
    EXPECT_FALSE(state.currentSong->performance().currentPerformanceStarted);
}

TEST_F(Tool, SongThatAToolLeavesCountsAsSungWhenItWasHeard)
{
    const int ann = sing("Ann"), bo = sing("Bo");
    queue(ann, {"One"});
    queue(bo, {"Two", "Three"});
    const auto operation = [&](const QString &name, const QJsonObject &parameters = {}) {
        return operate(compactJson({{"name", name}, {"parameters", parameters}}))["changed"].toBool();
    };
    EXPECT_TRUE(operation("advance"));
    operation("play");
    EXPECT_TRUE(operation("advance_for_singer", {{"singerId", bo}}));
    EXPECT_EQ(sung(), QStringList()) << "nobody heard it";
    EXPECT_EQ(queued(), (QStringList{"One", "Three"}));
    operation("play");
    hear(60);
    EXPECT_TRUE(operation("advance"));
    EXPECT_EQ(sung(), QStringList("Two"));
    EXPECT_EQ(loaded(), "One");
    operation("play");
    hear(240);
    state.transport->finishCurrentPlayback();
    EXPECT_TRUE(operation("activate_queued_entry", {{"queueEntryId", kest_core_queue_id(core, 0)}}));
    EXPECT_EQ(sung(), (QStringList{"Two", "One"}));
    EXPECT_EQ(queued(), QStringList());
    EXPECT_FALSE(operation("advance")) << "nobody else can sing";
    EXPECT_EQ(loaded(), "");
    EXPECT_EQ(queued(), QStringList("Three")) << "nobody heard it";
    EXPECT_TRUE(operation("advance"));
    operation("play");
    hear(60);
    EXPECT_FALSE(operation("advance"));
    EXPECT_EQ(sung(), (QStringList{"Two", "One", "Three"}));
    EXPECT_EQ(state.currentSong->currentPath(), "");
}

TEST_F(Tool, SongSungToItsEndStaysSungWhateverAToolDoesNext)
{
    const int ann = sing("Ann"), bo = sing("Bo");
    queue(ann, {"One"});
    queue(bo, {"Two"});
    const auto afterItsEnd = [&](const QString &name, const QJsonObject &parameters = {}) {
        operate(R"({"name":"play"})");
        state.transport->finishCurrentPlayback();
        EXPECT_EQ(operate(compactJson({{"name", name}, {"parameters", parameters}}))["changed"], true)
            << name.toStdString();
    };
    operate(R"({"name":"advance"})");
    afterItsEnd("advance");
    afterItsEnd("previous");
    EXPECT_EQ(loaded(), "One") << "the one before the song just sung";
    EXPECT_EQ(sung(), QStringList("Two"));
    afterItsEnd("restore_current", {{"songId", song("Three")}, {"singerId", bo}});
    EXPECT_EQ(sung(), (QStringList{"Two", "One"}));
    afterItsEnd("play");
    EXPECT_EQ(loaded(), "Three");
    EXPECT_EQ(sung(), (QStringList{"Two", "One", "Three"}));
    afterItsEnd("delete_singer", {{"singerId", bo}});
    EXPECT_EQ(sung(), (QStringList{"Two", "One", "Three", "Three"}));
    EXPECT_EQ(queued(), QStringList());
}

TEST_F(Tool, EditsOfAToolLeaveUndoToTheOperatorsOwn)
{
    sing("Ann");
    operate(R"({"name":"add_singer","parameters":{"name":"Bo"}})");
    state.timeline->undo(); // it would take Bo back and say "Add singer Ann"
    EXPECT_EQ(status(), "Nothing to undo");
    EXPECT_EQ(singers(), (QStringList{"Ann", "Bo"}));
    queue(sing("Cleo"), {"One", "Two"});
    state.timeline->undo();
    EXPECT_TRUE(queued().isEmpty());
    state.timeline->redo();
    EXPECT_EQ(operate(R"({"name":"operator_history_undo"})")["changed"], true);
    EXPECT_TRUE(queued().isEmpty());

    queue(1, {"Three"});
    operate(R"({"name":"advance"})"); // no step of the core, and yet the next click counts
    sing("Dan");
    EXPECT_EQ(singers(), (QStringList{"Ann", "Bo", "Cleo", "Dan"}));
    state.timeline->undo();
    EXPECT_EQ(singers().size(), 3);
}

TEST(RemoteOperationRequest, MalformedIndexIsNoRow)
{
    const auto request =
        parseRemoteOperationRequest(json(R"({"parameters":{"a":2.5,"b":"x","c":null,"d":2,"e":"3"}})"));
    for (const auto &[key, index] : {std::pair{"a", -1}, {"b", -1}, {"c", -1}, {"d", 2}, {"e", 3}, {"absent", -1}})
        EXPECT_EQ(request.integer(key, -1), index) << key;
}

TEST_F(Tool, ProbeRunsAsAJobUntilItIsForgotten)
{
    const QTemporaryDir folder;
    const Answer accepted = startJob(
        "performance_probe",
        {{"skipWriteTest", true}, {"diagnosticsDirectory", folder.path()}, {"targetDirectory", folder.path()}});
    const Answer job = finished(accepted);
    EXPECT_EQ(job["status"], "succeeded") << job.message();
    EXPECT_TRUE(job["result"].isObject());
    const QByteArray url = accepted["statusUrl"].toString().toUtf8();
    EXPECT_EQ(askAsTool("DELETE " + url).status, 200);
    EXPECT_EQ(askAsTool("GET " + url).status, 404);
    EXPECT_EQ(askAsTool("GET /api/jobs/").status, 400);
    EXPECT_EQ(startJob("state").status, 409);
}

TEST_F(Tool, LongWorkIsAnsweredInItsReplyWhileTheNightGoesOn)
{
    const QTemporaryDir media;
    ASSERT_TRUE(replaceWholeFile(media.filePath("Ann - One.mp3"), "sound"));
    const quint64 revision = state.mediaIndex->libraryRevision();
    const auto port = quint16(listen());
    const auto operation = [&](const QString &name, const QJsonObject &parameters) {
        const QByteArray body = compactJson({{"operation", name}, {"parameters", parameters}});
        QTcpSocket tool;
        tool.connectToHost(QHostAddress::LocalHost, port);
        tool.write("POST /api/operation HTTP/1.1\r\nContent-Type: application/json\r\nAuthorization: Bearer " +
                   state.localControl->operatorToken().toUtf8() +
                   "\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" + body);
        EXPECT_TRUE(QTest::qWaitFor([&] { return tool.state() == QTcpSocket::UnconnectedState; }, 60'000));
        const QByteArray reply = tool.readAll();
        EXPECT_TRUE(reply.startsWith("HTTP/1.1 200 ")) << reply.toStdString();
        return json(reply.sliced(reply.indexOf("\r\n\r\n") + 4));
    };
    const QJsonObject scanned = operation("scan_folder", {{"folderPath", media.path()}});
    EXPECT_EQ(scanned["indexed"], 1);
    EXPECT_EQ(scanned["message"], "Folder scanned");
    EXPECT_GT(state.mediaIndex->libraryRevision(), revision);
    EXPECT_EQ(ask("GET /api/search?q=one")["results"].toArray().size(), 1);
    operation("performance_probe", {{"skipWriteTest", true}, {"diagnosticsDirectory", media.path()}});
}

TEST_F(Tool, LibraryJobIndexesItsFolderBesideTheActiveOnes)
{
    const QTemporaryDir media;
    for (const char *file : {"a/Ann - One.mp3", "b/Bo - Two.mp3"})
        ASSERT_TRUE(replaceWholeFile(media.filePath(file), "sound"));
    const QString replace = "replace_library_from_folder";
    EXPECT_EQ(startJob(replace, {{"path", "a"}}).status, 400);
    EXPECT_EQ(startJob(replace, {{"path", media.filePath("c")}}).status, 404);

    const Answer first = startJob(replace, {{"path", media.filePath("a")}});
    EXPECT_EQ(first["jobId"], "4611686018427387904");
    EXPECT_EQ(askAsTool("DELETE /api/jobs/4611686018427387904").status, 409);
    EXPECT_EQ(finished(first)["result"]["indexed"], 1);
    EXPECT_EQ(finished(startJob(replace, {{"path", media.filePath("b")}}))["result"]["indexed"], 2);
    EXPECT_EQ(askAsTool("DELETE /api/jobs/4611686018427387904").status, 200);
    EXPECT_EQ(state.remoteOperations->appOwnedJobCount(), 1);

    ASSERT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }, 60'000));
    queue(sing("Ann"), {"Waiting"});
    EXPECT_EQ(startJob("media_rebuild_library").status, 409);
    state.mediaFolders->settings = {};
}

TEST_F(Tool, OvertakenJobsEndWithTheLastRebuildAndThenMakeRoom)
{
    const QTemporaryDir media;
    ASSERT_TRUE(replaceWholeFile(media.filePath("Ann - One.mp3"), "sound"));
    const auto start = [&] { return startJob("replace_library_from_folder", {{"path", media.path()}}); };
    const Answer first = start();
    for (int running = 1; running < 64; ++running)
        ASSERT_EQ(start().status, 202);
    EXPECT_EQ(start().message(), "Too many app-owned operation jobs are retained");

    EXPECT_EQ(finished(first)["state"], "succeeded");
    EXPECT_EQ(finished(start())["state"], "succeeded");
    EXPECT_EQ(state.remoteOperations->appOwnedJobCount(), 64);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }, 60'000));
    state.mediaFolders->settings = {};
}

TEST_F(Tool, PhonesAndToolsWaitWhileAnIndexJoinsTheLibrary)
{
    const QTemporaryDir media;
    ASSERT_TRUE(replaceWholeFile(media.filePath("Ann - One.mp3"), "sound"));
    QList<int> answers;
    QObject listener;
    QObject::connect(&state, &OperatorSignals::changed, &listener, [&] {
        if (!state.mediaIndex->mediaIndexing() || !answers.isEmpty())
            return;
        answers = {ask("GET /api/search?q=one").status, ask("POST /queue", "{}").status,
                   askAsTool("GET /api/operations").status, operate(R"({"name":"media_rebuild_library"})").status,
                   operate(R"({"name":"filler_state"})").status};
        EXPECT_EQ(ask("GET /api/state")["mediaIndexing"], true);
    });
    EXPECT_EQ(
        operate(compactJson({{"name", "media_set_folder"}, {"parameters", QJsonObject{{"folder", media.path()}}}}))
            .status,
        202);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !answers.isEmpty(); }, 60'000));
    EXPECT_EQ(answers, (QList<int>{503, 503, 503, 409, 200}));
    state.mediaFolders->settings = {};
}

TEST_F(Tool, DescriptorIsPrivateAndEveryCommandItNamesExists)
{
    EXPECT_FALSE(QFile::permissions(runtimeControlFilePath()) & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_FALSE(QFile::permissions(descriptor["fullServerName"].toString()) & (QFile::WriteGroup | QFile::WriteOther));
    int quits = 0;
    state.localControl->setQuit([&] { ++quits; });
    const QJsonArray names = descriptor["commands"].toArray();
    EXPECT_EQ(names.size(), 28);
    for (const QJsonValue &name : names) {
        const Answer answer = command(name.toString());
        EXPECT_EQ(answer.status, 200) << name.toString().toStdString();
        EXPECT_FALSE(compactJson(answer.body).contains(":null")) << compactJson(answer.body).toStdString();
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return quits == 2; }));
}

TEST_F(Tool, LocalSocketRefusesWhatIsNoCommand)
{
    const std::pair<QByteArray, const char *> cases[] = {
        {text("\tstate ") + "\r\nmore", R"("status":"ok","statusCode":200})"},
        {text("State") + '\n', "Unknown local control command"},
        {R"({"token":"wrong","command":"nonsense"})"
         "\n",
         "token is invalid"},
        {"[]\n", "Command must be a JSON object"},
        {QByteArray(65537, 'x'), "Command too large"},
        {"KEST-DATA 0\n", "Invalid structured frame length"},
        {"KEST-DATA +2\n{}", "Invalid structured frame length"},
        {"KEST-DATA 65521\n", "Invalid structured frame length"},
        {"KEST-DATA 2\n{}x", "One command per connection"},
        {frame(R"({"responseFormat":"JSON"})"), "responseFormat must be"},
    };
    for (const auto &[bytes, expected] : cases)
        EXPECT_TRUE(exchange(bytes).contains(expected)) << bytes.left(80).toStdString();
}

TEST_F(Tool, LocalSocketHasRoomFor64)
{
    std::array<QLocalSocket, 64> idle;
    for (QLocalSocket &socket : idle) {
        socket.connectToServer(descriptor["fullServerName"].toString());
        QTest::qWait(1); // the system keeps only some of those that nobody has taken yet
    }
    EXPECT_EQ(json(exchange({}))["message"], "Too many local control connections");
    idle[0].write(text("state") + '\n');
    ASSERT_TRUE(QTest::qWaitFor([&] { return idle[0].bytesAvailable() > 0; }));
    EXPECT_EQ(command("state").status, 200);
}

TEST_F(Tool, FramedCommandsMayBeGcfBothWays)
{
    sing("Ann");
    const QByteArray reply =
        exchange(frame(convertedDocument(text("singers", {{"responseFormat", "gcf"}}), KEST_VELT_FORMAT_GCF)));
    const QByteArray payload = reply.sliced(reply.indexOf('\n') + 1);
    EXPECT_EQ(reply, frame(payload));
    EXPECT_TRUE(payload.startsWith("GCF"));
    EXPECT_EQ(json(convertedDocument(payload, KEST_VELT_FORMAT_JSON))["singers"].toArray()[0].toObject()["name"],
              "Ann");
}

TEST_F(Tool, LocalEditsTakeWholeIndexesOnly)
{
    const QSignalSpy picker(&state, &OperatorSignals::songSearchRequested);
    command("singer_add", {{"name", "Ann"}});
    EXPECT_TRUE(picker.isEmpty()) << "it would take the keyboard from the operator";
    EXPECT_EQ(command("singer_add", {{"name", "Bo"}}).message(), "Added singer Bo");
    for (const QJsonValue &index : {QJsonValue(0.5), QJsonValue("0"), QJsonValue(1e10)})
        command("singer_delete", {{"index", index}});
    command("singer_move", {{"index", 1}, {"direction", -1}});
    EXPECT_EQ(singers(), (QStringList{"Bo", "Ann"}));

    queue(kest_core_singer_id(core, 0), {"One", "Two"});
    command("queue_to_singer", {{"index", 1}, {"singerIndex", 1}});
    command("queue_remove", {{"index", 0}});
    const QJsonArray rows = command("queue")["queue"].toArray();
    ASSERT_EQ(rows.size(), 1);
    EXPECT_EQ(rows[0]["singer"], "Ann");
    EXPECT_EQ(command("checkpoint").message(), "Event recovery saved");
}

TEST_F(Tool, QuitIsRefusedWhileTheNightCannotBeSaved)
{
    bool quit = false;
    state.localControl->setQuit([&] { quit = true; });
    sing("Ann");
    const QString saved = isolatedDataRoot() + "/event-recovery.json";
    ASSERT_EQ(command("checkpoint").status, 200);
    ASSERT_TRUE(QFile::remove(saved) && QDir().mkdir(saved));
    EXPECT_EQ(command("quit").status, 409);
    EXPECT_EQ(command("state").status, 200);
    EXPECT_FALSE(quit);
    QDir().rmdir(saved);
}
