// Session files of the earlier desktop shell.
#include "ReportsFixture.h"

#include "recovery/LegacySession.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <sys/stat.h>

using namespace kest::qtquick;

namespace {

/// A sound file with some of its members replaced.
QJsonObject legacy(const QByteArray &changes = {})
{
    QJsonObject session = QJsonDocument::fromJson(R"({"version": 2, "mediaFolderPath": "", "playbackPosition": 12.5,
        "musicVolume": 1, "fillerVolume": 0.5, "fillerTracks": [], "queue": [], "history": [], "current": null,
        "singers": [{"id": 4, "name": "Old Ann"}, {"id": 5, "name": "Old Bob"}], "singerStates": {"5": "Away"}})")
                              .object();
    const QJsonDocument changed = QJsonDocument::fromJson('{' + changes + '}');
    EXPECT_TRUE(changed.isObject()) << changes.constData();
    for (const QString &key : changed.object().keys())
        session[key] = changed[key];
    return session;
}

TEST(LegacySession, NamesTheFirstThingThatIsWrong)
{
    const char *reference = "Invalid singer or media reference in session";
    const char *relative = "Inconsistent relative media path in session";
    const auto queued = [](const QByteArray &relativePath) {
        return R"("mediaFolderPath": "/m", "queue": [{"singerId": 4, "songPath": "/m/x.mp3", "songRelativePath": )" +
               relativePath + "}]";
    };
    const struct
    {
        QByteArray changes;
        const char *error;
    } cases[] = {
        {R"("version": 3)", "Unsupported native Mac session version"},
        {R"("version": 1.5)", "Unsupported native Mac session version"},
        {R"("mediaFolderPath": "songs")", "The session media folder must be absolute"},
        {R"("history": {}, "fillerTracks": 0)", "Missing session list: history"},
        {R"("playbackPosition": -1)", "Invalid saved playback position"},
        {R"("musicVolume": 1.01)", "Invalid saved volume"},
        {R"("singers": [{"id": 1, "name": "A"}, {"id": 1, "name": "B"}], "current": 7)", "Invalid or duplicate singer"},
        {R"("singers": [{"id": 1, "name": " "}])", "Invalid or duplicate singer"},
        {R"("queue": [{"singerId": 9, "songPath": "/x.mp3"}])", reference},
        {R"("history": [{"singerId": 9, "songPath": "/x.mp3"}])", ""},
        {R"("current": {"singerId": 4, "songPath": "x.mp3"})", reference},
        {R"("current": 7)", "Invalid loaded performance"},
        {queued(R"("x.mp3")"), ""},
        {queued("null"), ""},
        {queued(R"("X.mp3")"), relative},
        {queued(R"("../m/x.mp3")"), relative},
        {queued(R"("../m/x.mp3")") + R"(, "version": 1)", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(convertLegacySession(legacy(c.changes)).error.toStdString(), c.error) << c.changes.constData();
}

TEST(LegacySession, BecomesARecoveryDocument)
{
    const QJsonObject document =
        convertLegacySession(legacy(R"("current": {"singerId": 4, "songPath": "/x.mp3", "title": "X"})")).document;
    EXPECT_TRUE(isValidEventRecoveryDocument(document));
    EXPECT_EQ(document["playbackPositionMilliseconds"], 12500);
    EXPECT_EQ(document["singers"][0]["state"], "Ready");
    EXPECT_EQ(document["singers"][1]["state"], "Away");
    EXPECT_EQ(document["current"], (QJsonObject{{"singerId", 4}, {"path", "/x.mp3"}, {"title", "X"}}));
}

struct LegacyImport : kest::test::Reports
{
    LegacyImport() { sing("Tonight"); }

    static QString savedSinger(int index)
    {
        const QJsonObject saved = readEventRecovery(eventRecoveryPaths()).document;
        return saved["singers"][index]["name"].toString();
    }
    void expectTonightIsStillSaved()
    {
        EXPECT_FALSE(state.recovery->recoveryProtected());
        sing("Latecomer");
        EXPECT_TRUE(QTest::qWaitFor([] { return savedSinger(1) == "Latecomer"; }, 20000));
        EXPECT_EQ(savedSinger(0), "Tonight");
    }
};

TEST_F(LegacyImport, ReplacesTonightAndArchivesIt)
{
    const QString song = put("song.mp3", "music");
    const QByteArray queue = R"("queue": [{"singerId": 5, "songPath": ")" + song.toUtf8() + "\"}]";
    const QString file = put("old night.json", QJsonDocument(legacy(queue)).toJson());
    ASSERT_TRUE(state.recovery->importLegacySession(QUrl::fromLocalFile(file).toString(QUrl::FullyEncoded)));
    // The status line soon tells of the new filename cache.
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return said() == "Imported legacy native session; previous session archived"; }, 20000))
        << said();
    settle();
    const QList<QueueEntry> waiting = EventReader(state.core.get()).queue();
    EXPECT_EQ(waiting.value(0).singer.name, "Old Bob");
    EXPECT_EQ(waiting.value(0).song.path, song);
    EXPECT_EQ(savedSinger(0), "Old Ann");
    EXPECT_EQ(state.recovery->recoveryArchiveRows().value(0).toMap()["preview"], "Tonight");
}

TEST_F(LegacyImport, OfABadFileTouchesNothing)
{
    ASSERT_EQ(mkfifo(QFile::encodeName(at("pipe")), 0600), 0);
    const struct
    {
        QString file;
        const char *status;
    } cases[] = {
        {at("missing"), "No such file or directory"},
        {at("pipe"), "Session file is not a regular file"},
        {put("empty", ""), "Invalid session JSON"},
        {put("cut", QJsonDocument(legacy()).toJson().chopped(9)), "Invalid session JSON"},
        {put("deep", QByteArray(R"({"a":)").repeated(100000)), "Invalid session JSON"},
        {put("large", QByteArray((32 << 20) + 1, ' ')), "Session file is too large"},
        {put("invalid",
             QJsonDocument(legacy(R"("queue": [{"singerId": 4, "songPath": "/x.mp3", "karaokeProvider": 5}])"))
                 .toJson()),
         "Invalid session data"},
    };
    for (const auto &c : cases) {
        EXPECT_FALSE(state.recovery->importLegacySession(c.file));
        EXPECT_EQ(said(), c.status) << qPrintable(c.file);
    }
    expectTonightIsStillSaved();
}

TEST_F(LegacyImport, FromAnotherComputerDoesNotStopTheSaving)
{
    const QString file = put("old.json", QJsonDocument(legacy(R"("mediaFolderPath": "/Volumes/Elsewhere")")).toJson());
    ASSERT_TRUE(state.recovery->importLegacySession(file));
    settle();
    EXPECT_TRUE(status().startsWith("Saved session protected: ")) << said();
    expectTonightIsStillSaved();
}

} // namespace
