#include "AppTest.h"
#include "CrashNight.h"

/// With these arguments it is the program that the crash tests kill.
int main(int argc, char **argv)
{
    qputenv("KEST_INDEXER_BIN", KEST_INDEXER);
    if (argc != 5 || QByteArrayView(argv[1]) != "--night")
        return kest::test::runAppTests(argc, argv);
    QCoreApplication::setOrganizationName("Tallow Sound");
    QCoreApplication::setApplicationName("Kest Karaoke Tests");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, QFileInfo(argv[2]).path());
    QGuiApplication application(argc, argv);
    return kest::test::runNightUntilKilled(argv[2], argv[3], QByteArrayView(argv[4]) == "quiet");
}
