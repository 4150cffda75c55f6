#pragma once
// For tests of the Qt layer: an application object, and settings and data folders that vanish with the run.
#include "base/Literals.h"
#include "playback/MediaFile.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>
#include <QSettings>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace kest::test {

/// Before the application is made: settings and data of its own, below `home`.
inline void leaveTheUserAlone(const QTemporaryDir &home)
{
    qputenv("KEST_UI_SMOKE_DATA_ROOT", home.filePath("data").toUtf8());
    qputenv("KEST_PORTABLE_SETTINGS_PATH", home.filePath("kest.json").toUtf8());
    qputenv("XDG_CACHE_HOME", home.filePath("cache").toUtf8()); // the media index
    qputenv("KEST_REMOTE_LOOPBACK", "1");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/dev/null"); // the file manager is there
    qtquick::preparePlayers();
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    QCoreApplication::setOrganizationName("Tallow Sound");
    QCoreApplication::setApplicationName("Kest Karaoke Tests");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, home.path());
}

/// Every test begins a night of its own: the program would bring back the event and the settings of the test before.
class FreshNight : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo &) override
    {
        const QDir data(qEnvironmentVariable("KEST_UI_SMOKE_DATA_ROOT"));
        for (const QFileInfo &entry :
             data.entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot)) {
            if (entry.fileName() != u"logs") // the trace makes its folder once a run
                entry.isDir() && !entry.isSymLink() ? QDir(entry.filePath()).removeRecursively()
                                                    : QFile::remove(entry.filePath());
        }
        const QFileInfo document(qEnvironmentVariable("KEST_PORTABLE_SETTINGS_PATH"));
        for (const QString &name : {document.fileName(), u"profile-security*"_s}) {
            for (const QFileInfo &file :
                 document.dir().entryInfoList({name}, QDir::Files | QDir::System | QDir::Hidden))
                QFile::remove(file.filePath());
        }
        QSettings().clear();
    }
};

inline int runAppTests(int argc, char **argv)
{
    QTemporaryDir home;
    leaveTheUserAlone(home);
    QGuiApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshNight);
    return RUN_ALL_TESTS();
}

} // namespace kest::test

#define KEST_APP_TEST_MAIN                                                                                             \
    int main(int argc, char **argv)                                                                                    \
    {                                                                                                                  \
        return kest::test::runAppTests(argc, argv);                                                                    \
    }
