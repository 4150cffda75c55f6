#include "selftest/PersistedState.h"

#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

constexpr qint64 largestExpectations = 32 * 1024 * 1024; // as large as a saved event may be

constexpr struct
{
    const char *key;
    const char *property;
} stateValues[] = {
    {"selected", "selectedSingerIndex"},
    {"currentPath", "currentPath"},
    {"currentSinger", "currentSinger"},
    {"musicVolume", "musicVolume"},
    {"masterVolumeAtStartup", "masterVolumeAtStartup"},
    {"backgroundVolume", "fillerVolume"},
    {"backgroundTracks", "fillerTracks"},
    {"backgroundShuffle", "fillerShuffle"},
    {"backgroundPlaylist", "fillerPlaylistName"},
    {"backgroundMode", "fillerMode"},
    {"windowMode", "operatorWindowOpenMode"},
    {"equalizerVisible", "equalizerVisible"},
    {"remoteRequestsVisible", "remoteRequestsVisible"},
    {"fillerDialogVisible", "fillerDialogVisible"},
    {"historyDialogVisible", "historyDialogVisible"},
    {"libraryDialogVisible", "libraryDialogVisible"},
    {"statisticsDialogVisible", "statisticsDialogVisible"},
    {"settingsDialogVisible", "settingsDialogVisible"},
    {"loadLastSession", "automaticallyLoadLastSession"},
    {"saveOnQuit", "saveSessionOnQuit"},
    {"quitProtection", "quitProtectionEnabled"},
};

/// Ids and waiting times are new in every run, so only what the operator reads in a row is kept.
QJsonArray reducedRows(const QVariant &rows, const QStringList &keys)
{
    QJsonArray reduced;
    for (const QVariant &row : rows.toList()) {
        const QVariantMap values = row.toMap();
        QJsonObject kept;
        for (const QString &key : keys) {
            const QVariant value = values.value(key);
            kept[key] = key == u"path" ? QDir::cleanPath(QDir::fromNativeSeparators(value.toString()))
                                       : QJsonValue::fromVariant(value);
        }
        reduced.append(kept);
    }
    return reduced;
}

/// Empty outside of an isolated run.
QString expectationsPath()
{
    const QString folder = isolatedDataRoot();
    return folder.isEmpty() ? folder : QDir(folder).filePath("workflow-expected.json");
}

} // namespace

QJsonObject persistedStateSnapshot(const QObject &operatorState, const QObject *window)
{
    const QStringList song{"singer", "title", "path"};
    QJsonObject snapshot{{"singers", reducedRows(operatorState.property("singerRows"), {"name", "state"})},
                         {"queue", reducedRows(operatorState.property("queueRows"), song)},
                         {"history", reducedRows(operatorState.property("historyRows"), song)},
                         {"themeEditorVisible", window && window->property("themeEditorVisible").toBool()},
                         {"windowVisibility", window ? window->property("visibility").toInt() : 0}};
    for (const auto &[key, property] : stateValues)
        snapshot[QLatin1StringView(key)] = QJsonValue::fromVariant(operatorState.property(property));
    return snapshot;
}

bool writeExpectedState(QJsonObject snapshot)
{
    snapshot[u"musicVolume"] = snapshot.value(u"masterVolumeAtStartup");
    const QString path = expectationsPath();
    return !path.isEmpty() && replaceWholeFile(path, QJsonDocument(snapshot).toJson());
}

QJsonObject readExpectedState()
{
    return QJsonDocument::fromJson(readWholeFile(expectationsPath(), largestExpectations).bytes).object();
}

} // namespace kest::qtquick
