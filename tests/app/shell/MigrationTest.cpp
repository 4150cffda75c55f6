// Settings and data of the time when the program carried another maker's name.
#include "TestFiles.h"
#include "shell/DataRootMigration.h"
#include "shell/IdentityMigration.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QLockFile>
#include <QSettings>
#include <QTemporaryDir>

#include <functional>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct DataMigration : testing::Test
{
    QTemporaryDir home;
    const QString from = home.filePath("old/Kest"), to = home.filePath("new/Kest");
    QString error;

    QStringList left() const
    {
        return QDir(home.filePath("new")).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }
};

} // namespace

TEST_F(DataMigration, BringsEverythingButLocks)
{
    write(from + "/event.json", "{}");
    write(from + "/equalizer/.hidden/a b.json", "gains");
    write(from + "/event.lock", "data");
    QFile abandoned(from + "/event.lock");
    ASSERT_TRUE(abandoned.open(QIODevice::ReadWrite));
    abandoned.setFileTime(QDateTime::fromSecsSinceEpoch(1'000'000'000), QFileDevice::FileModificationTime);
    abandoned.close();
    QDir().mkpath(to);
    ASSERT_TRUE(migrateLegacyDataRoot(from, to, &error)) << error.toStdString();
    QFile copy(to + "/equalizer/.hidden/a b.json");
    ASSERT_TRUE(copy.open(QIODevice::ReadOnly));
    EXPECT_EQ(copy.readAll(), "gains");
    EXPECT_FALSE(QFile::exists(to + "/event.lock"));
    EXPECT_TRUE(QFile::exists(from + "/event.json"));
    EXPECT_EQ(left(), QStringList{"Kest"});
}

TEST_F(DataMigration, RefusesWhatItCannotCopyFaithfully)
{
    QLockFile running(from + "/event.lock");
    const struct
    {
        const char *error;
        std::function<void()> prepare, undo;
    } cases[] = {
        {"Legacy data contains links, special files or too many entries.",
         [&] { QFile::link("/etc/hostname", from + "/link"); }, [&] { QFile::remove(from + "/link"); }},
        {"Close the legacy application before migrating its data.", [&] { ASSERT_TRUE(running.tryLock()); },
         [&] { running.unlock(); }},
        {"New data root is not a directory.", [&] { write(to, "data"); }, [&] { QFile::remove(to); }},
        {"New data root is a symbolic link.", [&] { QFile::link(from, to); }, [&] { QFile::remove(to); }},
    };
    write(from + "/event.json", "data");
    QDir().mkpath(home.filePath("new"));
    for (const auto &c : cases) {
        c.prepare();
        EXPECT_FALSE(migrateLegacyDataRoot(from, to, &error)) << c.error;
        EXPECT_EQ(error, c.error);
        c.undo();
        EXPECT_TRUE(left().isEmpty()) << c.error;
    }
    EXPECT_TRUE(migrateLegacyDataRoot(from, to, &error));
}

TEST_F(DataMigration, LeavesDataThatIsThereAlone)
{
    write(from + "/event.json", "old");
    write(to + "/.mine", "data");
    EXPECT_TRUE(migrateLegacyDataRoot(from, to, &error));
    EXPECT_FALSE(QFile::exists(to + "/event.json"));
}

namespace {

struct IdentityMigration : testing::Test
{
    QTemporaryDir home;
    const QString application = QCoreApplication::applicationName();
    QString error;

    IdentityMigration()
    {
        qputenv("XDG_CONFIG_HOME", home.filePath("config").toUtf8());
        qputenv("XDG_DATA_HOME", home.filePath("data").toUtf8());
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, home.filePath("config"));
        QCoreApplication::setOrganizationName("Marrow Lane Studio");
        QSettings().setValue("playback/jogSeconds", 9);
        QSettings().setValue("profile/name", "Old");
        write(home.filePath("data/Marrow Lane Studio/" + application + "/event.json"), "data");
        setMakerIdentity();
    }
};

} // namespace

TEST_F(IdentityMigration, RunsOnceAndKeepsWhatIsSetAnew)
{
    QSettings().setValue("profile/name", "New");
    ASSERT_TRUE(migrateSettingsIdentity({}, false, error)) << error.toStdString();
    EXPECT_EQ(QCoreApplication::organizationName(), "Tallow Sound");
    EXPECT_EQ(QSettings().value("playback/jogSeconds").toInt(), 9);
    EXPECT_EQ(QSettings().value("profile/name"), "New");
    const QString data = home.filePath("data/Tallow Sound/" + application);
    EXPECT_TRUE(QFile::exists(data + "/event.json"));
    QDir(data).removeRecursively();
    EXPECT_TRUE(migrateSettingsIdentity({}, false, error));
    EXPECT_FALSE(QFile::exists(data));
}

TEST_F(IdentityMigration, TriesAgainAfterAFailure)
{
    const QString link = home.filePath("data/Marrow Lane Studio/" + application + "/link");
    ASSERT_TRUE(QFile::link("/etc/hostname", link));
    EXPECT_FALSE(migrateSettingsIdentity({}, false, error));
    EXPECT_FALSE(QSettings().contains("playback/jogSeconds"));
    QFile::remove(link);
    EXPECT_TRUE(migrateSettingsIdentity({}, false, error)) << error.toStdString();
    EXPECT_EQ(QSettings().value("playback/jogSeconds").toInt(), 9);
}

TEST_F(IdentityMigration, KeepsNobodyFromAShowWhoHasNothingToBringOver)
{
    const QString settings = QFileInfo(QSettings().fileName()).path();
    ASSERT_TRUE(QDir().mkpath(QSettings().fileName()));
    EXPECT_TRUE(migrateSettingsIdentity({}, false, error)) << "present settings that cannot be read";
    QDir(home.path()).removeRecursively();
    write(settings, "no folder");
    EXPECT_TRUE(migrateSettingsIdentity({}, false, error)) << "a first start that can store nothing";
}

TEST_F(IdentityMigration, IsolatedRunsTouchNothing)
{
    EXPECT_TRUE(migrateSettingsIdentity({}, true, error));
    EXPECT_TRUE(QSettings().allKeys().isEmpty());
}
