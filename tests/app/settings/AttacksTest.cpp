// Documents that are damaged, too large, or no documents; and settings that must not revert.
#include "SettingsFixture.h"

#include "base/Literals.h"
#include "music/MusicPlaylists.h"
#include "settings/Settings.h"

#include <QDir>
#include <QTest>

#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// A document of exactly this size that sets the jog interval.
QByteArray documentOfSize(qsizetype size)
{
    const QByteArray head = R"({"playback":{"jogSeconds":11},"other":")", tail = R"("})";
    return head + QByteArray(size - head.size() - tail.size(), 'x') + tail;
}

QStringList damagedFiles(const QString &document)
{
    return QFileInfo(document).dir().entryList({QFileInfo(document).fileName() + ".damaged-*"});
}

} // namespace

TEST_F(SettingsTest, DamagedDocumentIsKeptUnderAnotherName)
{
    const struct
    {
        const char *name;
        QByteArray bytes;
    } cases[] = {
        {"typing error", R"({"playback": {"jogSeconds": 11,}})"},
        {"no object", "[1, 2]"},
        {"one byte too many", documentOfSize(1'048'577)},
        {"deeply nested", QByteArray(100'000, '[')},
    };
    int kept = 0;
    for (const auto &c : cases) {
        writePortable(c.bytes);
        start();
        EXPECT_EQ(read("jogSeconds"), 5) << c.name;
        stop();
        ASSERT_EQ(damagedFiles(document).size(), ++kept) << c.name;
        EXPECT_TRUE(portable().contains("playback")) << c.name;
    }
    QStringList contents;
    const QStringList names = damagedFiles(document);
    for (const QString &name : names)
        contents.append(contentOf(QFileInfo(document).dir().filePath(name)));
    for (const auto &c : cases)
        EXPECT_TRUE(contents.contains(QString::fromUtf8(c.bytes))) << c.name;
}

TEST_F(SettingsTest, LargestDocumentIsRead)
{
    writePortable(documentOfSize(1'048'576));
    start();
    EXPECT_EQ(read("jogSeconds"), 11);
}

TEST_F(SettingsTest, WhatIsNoFileIsLeftAlone)
{
    const QString target = document + ".target";
    write(target, R"({"playback": {"jogSeconds": 11}})");
    ASSERT_TRUE(QFile::link(target, document));
    start();
    set("remoteQueuePort", 9001);
    EXPECT_EQ(read("jogSeconds"), 5);
    stop();
    EXPECT_TRUE(QFileInfo(document).isSymLink());
    EXPECT_EQ(contentOf(target), R"({"playback": {"jogSeconds": 11}})");

    QFile::remove(document);
    ASSERT_EQ(::mkfifo(QFile::encodeName(document), 0600), 0);
    start();
    EXPECT_EQ(read("remoteQueuePort"), 9001);
    stop();
    EXPECT_FALSE(QFileInfo(document).isFile());
    QFile::remove(document);
}

TEST_F(SettingsTest, OldDocumentDoesNotBringOldSettingsBack)
{
    start();
    set("jogSeconds", 9);
    restart();
    for (int i = 0; i < 10'000; ++i)
        state->playlists->settings.fillerTracks.append(u"/music/a folder with a name/%1.mp3"_s.arg(i));
    set("jogSeconds", 12);
    restart();
    EXPECT_EQ(portable("playback/jogSeconds"), 9) << "the document should be too large to be written";
    EXPECT_EQ(read("jogSeconds"), 12);
    EXPECT_EQ(read("fillerTracks").toStringList().size(), 10'000);
}

// The background has failed, but the window has not heard of it yet.
TEST_F(SettingsTest, WriteThatFailedUnnoticedIsNoSuccessAndIsTriedAgain)
{
    ASSERT_TRUE(QDir().mkpath(document));
    start();
    state->workQueue->waitForDone();
    EXPECT_FALSE(state->settings->saveAndSync());
    ASSERT_TRUE(QDir().rmdir(document));
    EXPECT_TRUE(state->settings->saveAndSync());
    EXPECT_EQ(portable("playback/jogSeconds"), 5);
}

TEST_F(SettingsTest, LockThatStaysBehindHoldsUpNoSave)
{
    start();
    finishWriting();
    const QString lock = QSettings().fileName() + ".lock";
    write(lock, QByteArray::number(QCoreApplication::applicationPid()) + "\n\n\n"); // This process could not remove it.
    set("jogSeconds", 7);
    EXPECT_TRUE(state->settings->saveAndSync());
    EXPECT_EQ(QSettings().value("playback/jogSeconds").toInt(), 7);

    ASSERT_TRUE(QDir().mkpath(lock)); // Nobody can.
    set("jogSeconds", 8);
    EXPECT_FALSE(state->settings->saveAndSync());
    EXPECT_EQ(read("status"), "Settings cannot be saved to " + QSettings().fileName());
    ASSERT_TRUE(QDir().rmdir(lock));
    EXPECT_TRUE(state->settings->saveAndSync());
    EXPECT_EQ(QSettings().value("playback/jogSeconds").toInt(), 8);
}

TEST_F(SettingsTest, EditReplacesADocumentThatCouldNotBeWritten)
{
    ASSERT_TRUE(QDir().mkpath(document));
    start();
    EXPECT_FALSE(state->settings->saveAndSync());
    ASSERT_TRUE(QDir().rmdir(document));
    writePortable(R"({"playback": {"jogSeconds": 33}})");
    EXPECT_TRUE(QTest::qWaitFor([&] { return read("jogSeconds") == 33; }, 5000));
    finishWriting();
    EXPECT_EQ(portable("playback/jogSeconds"), 33);
}

TEST_F(SettingsTest, EditsFromOutsideArriveWhileTheProgramRuns)
{
    start();
    finishWriting();
    QJsonObject edited = portable();
    edited["playback"] = QJsonObject{{"jogSeconds", 33}};
    writePortable(QJsonDocument(edited).toJson());
    EXPECT_TRUE(QTest::qWaitFor([&] { return read("jogSeconds") == 33; }, 5000));
    EXPECT_EQ(read("status"), "Portable settings reloaded");
    QFile::remove(document);
    EXPECT_TRUE(QTest::qWaitFor([&] { return portable("playback/jogSeconds") == 33; }, 5000));
    writePortable("{");
    EXPECT_TRUE(QTest::qWaitFor([&] { return read("status") == "Portable settings could not be reloaded"; }, 5000));
    EXPECT_EQ(contentOf(document), "{");
}

TEST_F(SettingsTest, EditOutlastsASaveOfTheSameMoment)
{
    start();
    finishWriting();
    QJsonObject edited = portable();
    QJsonObject playback = edited["playback"].toObject();
    playback["jogSeconds"] = 33;
    edited["playback"] = playback;
    writePortable(QJsonDocument(edited).toJson());
    set("karaokeSkipSeconds", 7);
    state->settings->saveSettings();
    finishWriting();
    EXPECT_EQ(portable("playback/jogSeconds"), 33);
    EXPECT_EQ(portable("playback/karaokeSkipSeconds"), 7);
    EXPECT_TRUE(QTest::qWaitFor([&] { return read("jogSeconds") == 33; }, 5000));
    EXPECT_EQ(read("karaokeSkipSeconds"), 7);
}

TEST_F(SettingsTest, SliderIsSavedWhenItIsReleased)
{
    start();
    finishWriting();
    for (const double volume : {0.1, 0.2, 0.3})
        set("appVolume", volume);
    EXPECT_NE(QSettings().value("playback/appVolume").toDouble(), 0.3);
    QMetaObject::invokeMethod(state.get(), "flushControlSettings");
    finishWriting();
    EXPECT_EQ(QSettings().value("playback/appVolume").toDouble(), 0.3);
}
