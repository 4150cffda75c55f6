#include "platform/DataLocations.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

namespace {

QString firstLocation(std::initializer_list<QStandardPaths::StandardLocation> locations)
{
    for (const auto location : locations) {
        const QString path = QStandardPaths::writableLocation(location);
        if (!path.isEmpty())
            return path;
    }
    return {};
}

QString movedPortableSettings()
{
    const QString path = qEnvironmentVariable("KEST_PORTABLE_SETTINGS_PATH").trimmed();
    return path.isEmpty() ? path : QFileInfo(path).absoluteFilePath();
}

QString dataPath(QStandardPaths::StandardLocation location, const QString &name)
{
    const QString isolated = isolatedDataRoot();
    return QDir(isolated.isEmpty() ? QStandardPaths::writableLocation(location) : isolated).filePath(name);
}

} // namespace

QString isolatedDataRoot()
{
    return qEnvironmentVariable("KEST_UI_SMOKE_DATA_ROOT").trimmed();
}

QString portableSettingsFilePath()
{
    const QString moved = movedPortableSettings();
    if (!moved.isEmpty())
        return moved;
    const QString base = firstLocation(
        {QStandardPaths::GenericDataLocation, QStandardPaths::AppDataLocation, QStandardPaths::TempLocation});
    return QDir(base).filePath(u"Kest/kest.json"_s);
}

QString profileSecurityStorePath(const QString &baseFolder)
{
    const QString fileName = u"profile-security.kest"_s;
    const QString moved = movedPortableSettings();
    if (!moved.isEmpty())
        return QFileInfo(moved).dir().filePath(fileName);
    const QString base = !baseFolder.isEmpty()
                             ? baseFolder
                             : firstLocation({QStandardPaths::AppDataLocation, QStandardPaths::AppLocalDataLocation,
                                              QStandardPaths::HomeLocation});
    return QDir(base).filePath(fileName);
}

QString remoteSingerStorePath()
{
    return dataPath(QStandardPaths::AppLocalDataLocation, u"remote-singers.json"_s);
}

QString runtimeControlFilePath()
{
    return dataPath(QStandardPaths::AppLocalDataLocation, u"runtime-control.json"_s);
}

QString statisticsDirectory()
{
    return dataPath(QStandardPaths::AppDataLocation, u"statistics"_s);
}

QString equalizerDirectory()
{
    return dataPath(QStandardPaths::AppDataLocation, u"equalizer"_s);
}

QString soundboardClipFolder()
{
    if (const QString isolated = isolatedDataRoot(); !isolated.isEmpty())
        return QDir(isolated).filePath(u"custom-soundboard"_s);
    const QString music = QStandardPaths::writableLocation(QStandardPaths::MusicLocation);
    return QDir(music.isEmpty() ? QDir::home().filePath(u"Music"_s) : music).filePath(u"Kest Soundboard"_s);
}

QString soundboardSetsPath()
{
    return dataPath(QStandardPaths::AppDataLocation, u"soundboard-sets.json"_s);
}

QString usualRecordingFolder()
{
    const QString base = firstLocation({QStandardPaths::MusicLocation, QStandardPaths::AppLocalDataLocation});
    return QDir(base).filePath(u"Kest Recordings"_s);
}

QString songIndexDirectory()
{
    return dataPath(QStandardPaths::CacheLocation, u"fuzzy-index"_s);
}

QString logsDirectory()
{
    QString base = isolatedDataRoot();
    if (base.isEmpty())
        base = QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
    return base.isEmpty() ? base : QDir(base).filePath(u"logs"_s);
}

} // namespace kest::qtquick
