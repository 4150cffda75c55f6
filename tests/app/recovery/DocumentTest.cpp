#include "TestFiles.h"
#include "recovery/EventRecoveryDocument.h"

#include "kest_core.h"
#include "recovery/KestRecoveryWriter.h"
#include "recovery/RecoveryRestore.h"
#include "recovery/SessionDocument.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

QJsonArray repeated(const QJsonObject &entry, int count)
{
    QJsonArray array;
    for (int i = 0; i < count; ++i)
        array.append(entry);
    return array;
}

} // namespace

TEST(RecoveryDocument, IsValidOnlyWhenEverythingInItCanBeRestored)
{
    const struct
    {
        const char *text;
        bool valid;
    } cases[] = {
        {R"({"schemaVersion":2})", true},
        {R"({"schemaVersion":1})", true},
        {R"({"schemaVersion":3})", false},
        {R"({"schemaVersion":"2"})", false},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}]})", true},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"  "}]})", false},
        {R"({"schemaVersion":2,"singers":[{"id":1.5,"name":"Ann"}]})", false},
        {R"({"schemaVersion":2,"singers":["Ann"]})", false},
        {R"({"schemaVersion":2,"singers":{"id":1,"name":"Ann"}})", false},
        {R"({"schemaVersion":2,"queue":"x"})", false},
        {R"({"schemaVersion":2,"history":7})", false},
        {R"({"schemaVersion":2,"history":[{"singerId":0,"path":"/a.mp3"}]})", true},
        {R"({"schemaVersion":2,"queue":[{"singerId":0,"path":"/a.mp3"}]})", false},
        {R"({"schemaVersion":2,"current":{"singerId":0,"path":"/a.mp3"}})", false},
        {R"({"schemaVersion":2,"queue":[{"singerId":1,"path":"","songId":0}]})", false},
        {R"({"schemaVersion":2,"queue":[{"singerId":1,"songId":4,"karaokeProvider":"Sc1"}]})", true},
        {R"({"schemaVersion":2,"queue":[{"singerId":1,"songId":4,"karaokeProvider":"A-1"}]})", false},
        {R"({"schemaVersion":2,"queue":[{"singerId":1,"songId":4,"karaokeProvider":"ABCD"}]})", false},
        {R"({"schemaVersion":2,"queue":[{"singerId":1,"songId":4,"karaokeProvider":null}]})", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(isValidEventRecoveryDocument(json(c.text)), c.valid) << c.text;

    QJsonObject crowd{{"schemaVersion", 2}, {"singers", repeated({{"id", 1}, {"name", "Ann"}}, 10000)}};
    EXPECT_TRUE(isValidEventRecoveryDocument(crowd));
    crowd["singers"] = repeated({{"id", 1}, {"name", "Ann"}}, 10001);
    EXPECT_FALSE(isValidEventRecoveryDocument(crowd));
    EXPECT_TRUE(isValidEventRecoveryDocument({{"schemaVersion", 2}, {"mediaFolder", QString(65536, u'é')}}));
    EXPECT_FALSE(isValidEventRecoveryDocument({{"schemaVersion", 2}, {"mediaFolder", QString(65537, u'é')}}));
}

TEST(RecoveryDocument, IsReadFromTheBackupWhenTheFileIsDamaged)
{
    const char *good = R"({"schemaVersion":2,"sessionCustomName":"good"})";
    const char *newer = R"({"schemaVersion":3})";
    const struct
    {
        const char *file, *backup;
        bool ok, usedBackup, exists, newer;
    } cases[] = {
        {good, "{", true, false, true, false},
        {"{", good, true, true, true, false},
        {"", good, true, true, true, false},
        {nullptr, good, true, true, true, false},
        {newer, good, true, true, true, true},
        {"[]", nullptr, false, false, true, false},
        {nullptr, nullptr, false, false, false, false},
    };
    for (const auto &c : cases) {
        QTemporaryDir root;
        const EventRecoveryPaths paths = eventRecoveryPaths(root.path());
        for (const auto &[path, text] :
             {std::pair(paths.recoveryFile, c.file), std::pair(paths.backupFile, c.backup)}) {
            QFile file(path);
            if (text && file.open(QIODevice::WriteOnly))
                file.write(text);
        }
        const EventRecoveryRead read = readEventRecovery(paths);
        EXPECT_EQ(std::tuple(read.ok, read.usedBackup, read.fileExists, read.newerSchema),
                  std::tuple(c.ok, c.usedBackup, c.exists, c.newer))
            << (c.file ? c.file : "no file");
        EXPECT_EQ(read.document["sessionCustomName"].toString(), c.ok ? "good" : "");
    }
}

TEST(RestorePlan, KeepsWhatTheDocumentSaysWithinItsLimits)
{
    const EventMusic now{"manual", "dual", 0.3, {"a", "b", "c"}, 1};
    RecoveryRestorePlan plan = buildRecoveryRestorePlan(
        json(R"({"playbackPositionMilliseconds":700000000,"selectedSingerIndex":4,"fillerCurrentIndex":7,
                 "fillerDeckMode":"Single","current":{"singerId":1}})"),
        -1, now);
    EXPECT_EQ(plan.playbackPositionMilliseconds, 604800000);
    EXPECT_TRUE(plan.restorePlaybackPosition);
    EXPECT_EQ(plan.selectedSingerIndex, 4);
    EXPECT_EQ(plan.music.currentIndex, 2);
    EXPECT_EQ(plan.music.deckMode, "single");
    EXPECT_EQ(plan.music.tracks, now.tracks);
    EXPECT_EQ(plan.music.volume, 0.3);

    plan = buildRecoveryRestorePlan(
        json(
            R"({"playbackPositionMilliseconds":-5,"selectedSingerIndex":4,"fillerCurrentIndex":0,"fillerTracks":[""]})"),
        2, now);
    EXPECT_EQ(plan.playbackPositionMilliseconds, 0);
    EXPECT_FALSE(plan.restorePlaybackPosition);
    EXPECT_EQ(plan.selectedSingerIndex, 2);
    EXPECT_EQ(plan.music.currentIndex, -1);
}

TEST(SessionDocument, KnowsFailedPerformancesAndTheirOrder)
{
    const QJsonArray history = json(R"({"h":[{"playedAt":30,"status":"Stopped"},{"aborted":true},
        {"playedAt":10,"status":"done"},{"playedAt":20,"status":"CANCELLED"}]})")["h"]
                                   .toArray();
    EXPECT_EQ(countFailedPerformances(history), 3);
    QList<QJsonObject> sorted;
    for (const QJsonValue &entry : history)
        sorted.append(entry.toObject());
    std::sort(sorted.begin(), sorted.end(), wasPlayedBefore);
    QList<int> times;
    for (const QJsonObject &entry : sorted)
        times.append(entry["playedAt"].toInt());
    EXPECT_EQ(times, (QList<int>{10, 20, 30, 0}));
}
