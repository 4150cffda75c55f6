#include "base/Literals.h"
#include "recovery/KestRecoveryWriter.h"
#include "recovery/RecoveryArchives.h"

#include <QDir>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QTemporaryDir>

#include <atomic>
#include <barrier>
#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace kest::qtquick;

namespace {

QJsonObject night(const QString &name)
{
    return {{"schemaVersion", 2}, {"sessionCustomName", name}};
}

struct Writer : testing::Test
{
    QTemporaryDir root;
    EventRecoveryPaths paths = eventRecoveryPaths(root.path() + "/new/folder");

    QByteArray content(const QString &path) const
    {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    QString name(const QString &path) const
    {
        return QJsonDocument::fromJson(content(path)).object()["sessionCustomName"].toString();
    }
    void put(const QString &path, const QByteArray &bytes)
    {
        QDir().mkpath(QFileInfo(path).path());
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
};

} // namespace

TEST_F(Writer, KeepsThePreviousGoodFileAsTheBackup)
{
    KestRecoveryWriter writer(paths, {});
    ASSERT_TRUE(writer.available()) << writer.statusText().toStdString();
    for (const char *save : {"first", "second", "third"}) {
        writer.submit(night(save), true);
        EXPECT_TRUE(writer.waitForIdle().ok);
    }
    EXPECT_EQ(name(paths.recoveryFile), "third");
    EXPECT_EQ(name(paths.backupFile), "second");

    put(paths.recoveryFile, "{damaged");
    writer.submit(night("fourth"), true);
    EXPECT_TRUE(writer.waitForIdle().ok);
    EXPECT_EQ(name(paths.recoveryFile), "fourth");
    EXPECT_EQ(name(paths.backupFile), "second") << "the damaged file replaced the good one";
}

TEST_F(Writer, LetsTheOldestPerformancesOfAnEventThatOutgrowsItsFileGiveWay)
{
    QJsonArray history;
    for (int i = 1; i <= 35; ++i)
        history.append(QJsonObject{{"id", i}, {"singerId", 0}, {"path", QString(1 << 20, 'a')}});
    QJsonObject years = night("years");
    years["history"] = history;
    KestRecoveryWriter writer(paths, {});
    writer.submit(years, true);
    const auto result = writer.waitForIdle();
    EXPECT_TRUE(result.ok) << result.message.toStdString();
    QString archive;
    EXPECT_TRUE(archiveEventDocument(paths, years, 50, 1 << 30, archive));
    for (const QString &path :
         {paths.recoveryFile, u"%1/%2/event-recovery.json"_s.arg(paths.archivesFolder, archive)}) {
        QJsonObject stored;
        ASSERT_TRUE(readRecoveryDocumentFile(path, stored));
        const QJsonArray kept = stored["history"].toArray();
        EXPECT_EQ(kept.last()["id"], 35);
        EXPECT_EQ(kept.first()["id"], 36 - kept.size());
        EXPECT_GT(kept.size(), 27) << "31 fit";
        EXPECT_EQ(stored["sessionCustomName"], "years");
    }
}

TEST_F(Writer, LeavesTheFileOfANewerProgramAlone)
{
    const QByteArray newer = R"({"schemaVersion":3,"singers":[]})", backup = "{}";
    put(paths.recoveryFile, newer);
    put(paths.backupFile, backup);
    KestRecoveryWriter writer(paths, {});
    writer.submit(night("tonight"), false);
    const auto result = writer.waitForIdle();
    EXPECT_TRUE(!result.ok && result.isProtected);
    EXPECT_EQ(result.message, "Saved event uses a newer recovery schema and is protected");
    EXPECT_EQ(content(paths.recoveryFile), newer);
    EXPECT_EQ(content(paths.backupFile), backup);
}

TEST_F(Writer, BelongsToOneAtATimeAndLeavesNoLockBehind)
{
    {
        KestRecoveryWriter owner(paths, {}), second(paths, {});
        EXPECT_TRUE(owner.available());
        EXPECT_FALSE(second.available());
        EXPECT_EQ(second.statusText(), "Another Kest process owns this event; close it before editing or saving");
        EXPECT_EQ(second.submit(night("intruder"), true), 0);
        EXPECT_TRUE(second.waitForIdle().isProtected);
    }
    EXPECT_FALSE(QFile::exists(paths.recoveryFile + ".lock"));
    EXPECT_FALSE(QFile::exists(paths.recoveryFile));
}

TEST_F(Writer, SavesOnceAFolderThatCouldNotBeWrittenCanBe)
{
    const QString blocked = root.path() + "/new";
    put(blocked, "no folder");
    KestRecoveryWriter writer(paths, {});
    EXPECT_TRUE(writer.available()) << "the show goes on";
    writer.submit(night("tonight"), true);
    const auto refused = writer.waitForIdle();
    EXPECT_TRUE(!refused.ok && !refused.isProtected);
    EXPECT_EQ(refused.message, "Could not create the event recovery folder");
    ASSERT_TRUE(QFile::remove(blocked));
    writer.submit(night("tonight"), true);
    EXPECT_TRUE(writer.waitForIdle().ok);
    EXPECT_EQ(name(paths.recoveryFile), "tonight");
    EXPECT_FALSE(KestRecoveryWriter(paths, {}).available()) << "the lock is held by now";
}

TEST_F(Writer, TakesOverALockThatNoLivingProcessHolds)
{
    const QString lock = paths.recoveryFile + ".lock";
    for (const QByteArray &left : {QByteArray(), QByteArray(40, '\0'), "1\nKest Karaoke\nthe-old-host-name\n"_ba}) {
        put(lock, left);
        EXPECT_TRUE(KestRecoveryWriter(paths, {}).available()) << left.constData();
    }
    ASSERT_EQ(mkfifo(qPrintable(lock), 0600), 0);
    EXPECT_TRUE(KestRecoveryWriter(paths, {}).available());
}

TEST_F(Writer, IsOnlyOneOfSeveralThatFindALockThatNamesNobody)
{
    constexpr int starters = 4;
    for (int round = 0; round < 200; ++round) {
        put(paths.recoveryFile + ".lock", {});
        std::atomic_int owners = 0;
        std::barrier together(starters);
        const auto start = [&] {
            together.arrive_and_wait();
            const ProcessLock lock(paths.recoveryFile + ".lock");
            owners += lock.held();
            together.arrive_and_wait();
        };
        std::vector<std::jthread> threads;
        for (int i = 0; i < starters; ++i)
            threads.emplace_back(start);
        threads.clear();
        ASSERT_EQ(owners, 1) << "round " << round;
    }
}

TEST_F(Writer, WritesOnlyTheNewestOfWhatCameMeanwhileAndTheLastOneBeforeItEnds)
{
    std::atomic_bool proceed = false;
    std::vector<qint64> written;
    {
        KestRecoveryWriter writer(paths, [&](const KestRecoveryWriter::Result &result) {
            written.push_back(result.generation);
            while (!proceed)
                std::this_thread::yield();
        });
        writer.submit(night("first"), true);
        while (!QFile::exists(paths.recoveryFile))
            std::this_thread::yield();
        for (const char *save : {"second", "third", "fourth"})
            writer.submit(night(save), true);
        proceed = true;
    }
    EXPECT_EQ(written, (std::vector<qint64>{1, 4}));
    EXPECT_EQ(name(paths.recoveryFile), "fourth");
}
