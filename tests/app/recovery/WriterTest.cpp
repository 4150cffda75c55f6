#include "recovery/KestRecoveryWriter.h"

#include <QDir>
#include <QFile>
#include <QJsonDocument>
#include <QTemporaryDir>

#include <atomic>
#include <barrier>
#include <gtest/gtest.h>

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
    /// As a power failure a minute ago would have.
    void leaveUnsignedLock()
    {
        QFile lock(paths.recoveryFile + ".lock");
        put(lock.fileName(), {});
        ASSERT_TRUE(lock.open(QIODevice::ReadWrite) &&
                    lock.setFileTime(QDateTime::currentDateTime().addSecs(-60), QFile::FileModificationTime));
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
    put(paths.recoveryFile + ".lock", "999999\nKest Karaoke\nnowhere\n"); // of a machine that is not this one
    {
        KestRecoveryWriter foreign(paths, {});
        EXPECT_FALSE(foreign.available()) << "the lock of another machine was taken over";
    }
    QFile::remove(paths.recoveryFile + ".lock");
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

TEST_F(Writer, TakesOverALockThatNamesNobody)
{
    put(paths.recoveryFile + ".lock", {});
    EXPECT_FALSE(KestRecoveryWriter(paths, {}).available()) << "its owner may be about to sign it";
    leaveUnsignedLock();
    EXPECT_TRUE(KestRecoveryWriter(paths, {}).available());
}

TEST_F(Writer, IsOnlyOneOfSeveralThatFindALockThatNamesNobody)
{
    constexpr int starters = 4;
    for (int round = 0; round < 200; ++round) {
        leaveUnsignedLock();
        std::atomic_int owners = 0;
        std::barrier together(starters);
        const auto start = [&] {
            together.arrive_and_wait();
            const EventLock lock(paths.recoveryFile);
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
