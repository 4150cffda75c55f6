#include "selftest/ObservedState.h"

#include "base/Literals.h"
#include "shell/KestQtQuickApp.h"

#include <QGuiApplication>
#include <QJsonArray>
#include <QQuickItem>
#include <QQuickWindow>

#include <algorithm>
#include <cmath>
#include <optional>

namespace kest::qtquick {

namespace {

struct Source
{
    const char *key;
    const char *property;
};

constexpr Source listLengths[] = {
    {"singers", "singerRows"},      {"selectedQueue", "selectedSingerQueueRows"},
    {"totalQueue", "queueRows"},    {"searchResults", "searchResults"},
    {"libraryRows", "libraryRows"}, {"history", "historyRows"},
};

constexpr Source stateValues[] = {
    {"selected", "selectedSingerIndex"},
    {"durationSeconds", "rotationQueueDurationSeconds"},
    {"playback", "playbackStatus"},
    {"undo", "undoCount"},
    {"redo", "redoCount"},
    {"statusText", "status"},
    {"sessionDialogVisible", "sessionDialogVisible"},
    {"recoveryAvailable", "recoveryAvailable"},
    {"recoveryProtected", "recoveryProtected"},
    {"musicVolume", "musicVolume"},
    {"sessionCustomName", "sessionCustomName"},
    {"sessionDisplayName", "sessionDisplayName"},
    {"masterVolumeAtStartup", "masterVolumeAtStartup"},
    {"settingsVisible", "settingsDialogVisible"},
    {"equalizerVisible", "equalizerVisible"},
    {"remoteRequestsVisible", "remoteRequestsVisible"},
    {"remoteSingerManagementVisible", "remoteSingerManagementVisible"},
    {"profilesDialogVisible", "profilesDialogVisible"},
    {"remoteQueueVisible", "remoteQueueVisible"},
    {"auditAdminGateVisible", "auditAdminGateVisible"},
    {"auditAdminVisible", "auditAdminVisible"},
    {"settingsPaneIndex", "settingsPaneIndex"},
    {"audienceVisible", "audienceVisible"},
    {"audienceFullscreen", "audienceFullscreen"},
    {"mediaPreflightIssuesVisible", "mediaPreflightIssuesVisible"},
    {"fillerDialogVisible", "fillerDialogVisible"},
    {"sessionConfirmed", "sessionReadyConfirmed"},
    {"fillerDeckMode", "fillerDeckMode"},
    {"showFillerDeckEqualizer", "showFillerDeckEqualizer"},
    {"fillerDeckAEqualizerVisible", "fillerDeckAEqualizerVisible"},
    {"fillerDeckBEqualizerVisible", "fillerDeckBEqualizerVisible"},
    {"soundboardDialogVisible", "soundboardDialogVisible"},
    {"historyDialogVisible", "historyDialogVisible"},
    {"libraryDialogVisible", "libraryDialogVisible"},
    {"statisticsDialogVisible", "statisticsDialogVisible"},
    {"shortcutsDialogVisible", "shortcutsDialogVisible"},
    {"settingsDialogVisible", "settingsDialogVisible"},
    {"utilityPanelCollapsed", "utilityPanelCollapsed"},
    {"currentSinger", "currentSinger"},
};

constexpr Source windowValues[] = {
    {"profileLoginVisible", "profileLoginVisible"},
    {"helpDialogVisible", "helpDialogVisible"},
    {"themeEditorVisible", "themeEditorVisible"},
    {"themeEditorFullscreen", "themeEditorFullscreen"},
    {"sessionConfirmationDialogVisible", "sessionReadyConfirmationVisible"},
};

constexpr Source visibleItems[] = {
    {"singersHeader", "singersHeader"},
    {"entryHeader", "singerEntryHeader"},
    {"searchOverlay", "searchOverlay"},
};

struct ObjectValue
{
    const char *key;
    const char *objectName;
    const char *property;
    QJsonValue whenMissing;
};

const ObjectValue objectValues[] = {
    {"entryFocused", "singerNameEntry", "activeFocus", false},
    {"quitDialog", "quitConfirmation", "visible", false},
    {"venueSingerDrawerOpen", "venueSingerDrawer", "open", false},
    {"compactUtilitySelectedPanel", "compactUtility", "selectedPanel", ""},
    {"playerState", "karaokeMediaPlayer", "playbackState", -1},
    {"playerError", "karaokeMediaPlayer", "error", -1},
    {"positionMs", "karaokeMediaPlayer", "position", -1},
};

QJsonValue jsonValue(const QVariant &value)
{
    if (value.metaType().flags() & QMetaType::IsEnumeration)
        return value.toInt();
    return QJsonValue::fromVariant(value);
}

/// Where the selected singer is shown, and whether the songs beside them are theirs.
void observeSelection(QJsonObject &seen, const QObject &state)
{
    const int selected = state.property("selectedSingerIndex").toInt();
    const QVariantList singers = state.property("singerRows").toList();
    int id = -1, display = -1;
    for (int row = 0; row < singers.size() && display < 0; ++row) {
        const QVariantMap singer = singers[row].toMap();
        if (singer.value(u"coreIndex"_s, row).toInt() != selected)
            continue;
        id = singer.value(u"id"_s).toInt();
        display = row;
    }
    const QVariantList songs = state.property("selectedSingerQueueRows").toList();
    seen[u"selectedDisplay"] = display;
    seen[u"selectedSingerId"] = id;
    seen[u"queueOwnerMatches"] = std::ranges::all_of(
        songs, [id](const QVariant &song) { return song.toMap().value(u"singerId"_s).toInt() == id; });
}

void observeOtherWindows(QJsonObject &seen)
{
    std::optional<bool> chooser;
    bool preview = false, venues = false;
    for (const QWindow *window : QGuiApplication::topLevelWindows()) {
        const QString title = window->title();
        if (!chooser && window->objectName() == u"profileLoginPanel")
            chooser = window->isVisible();
        if (title == u"Kest Preview" || title == u"Kest Equalizer")
            preview = window->isVisible();
        if (title == u"Kest Venues")
            venues = window->isVisible();
    }
    seen[u"profileLoginWindowVisible"] = chooser.value_or(false);
    seen[u"previewEqualizerSeparateWindowVisible"] = preview;
    seen[u"venuesDialogVisible"] = venues;
}

void observePanels(QJsonObject &seen, WindowObjects &objects)
{
    const QQuickItem *drawer = objects.item(u"venueSingerDrawer"_s);
    const QQuickItem *workspace = objects.item(u"operatorWorkspace"_s);
    seen[u"venueSingerDrawerPushesWorkspace"] =
        drawer && workspace && (!drawer->property("open").toBool() || workspace->x() >= drawer->x() + drawer->width());

    const auto isInPreview = [&objects](const char *name) {
        const QQuickItem *tab = objects.item(QLatin1StringView(name));
        return tab && tab->isVisible() && tab->window() && tab->window()->title() == u"Kest Preview";
    };
    seen[u"previewPopoutTabsVisible"] = isInPreview("previewPopoutPreviewTab") && isInPreview("previewPopoutEqTab") &&
                                        isInPreview("previewPopoutRemoteTab");
}

QJsonArray hotbarLabels(const QObject &state)
{
    QJsonArray labels;
    for (const QVariant &row : state.property("functionKeyHotbarRows").toList())
        labels.append(row.toMap().value(u"label"_s).toString());
    return labels;
}

bool includesAll(const QJsonArray &captured, const QJsonArray &wanted)
{
    return std::ranges::all_of(wanted, [&captured](const QJsonValue &sequence) { return captured.contains(sequence); });
}

} // namespace

QJsonObject observeProgram(const KestQtQuickApp &app, QObject &operatorState, WindowObjects &objects)
{
    QJsonObject seen;
    for (const Source &list : listLengths)
        seen[QLatin1StringView(list.key)] = operatorState.property(list.property).toList().size();
    for (const Source &value : stateValues)
        seen[QLatin1StringView(value.key)] = jsonValue(operatorState.property(value.property));
    observeSelection(seen, operatorState);
    seen[u"currentLoaded"] = !operatorState.property("currentPath").toString().isEmpty();
    seen[u"recoveryFromBackup"] = operatorState.property("recoveryStatus").toString().contains(u"from backup");
    seen[u"customProfileSelected"] = operatorState.property("selectedDJProfileId").toString() != u"default";
    seen[u"hotbarLabels"] = hotbarLabels(operatorState);
    const QObject *pipeline = operatorState.property("mainAudioPipeline").value<QObject *>();
    seen[u"outputProduced"] = pipeline && pipeline->property("renderedFrames").toULongLong() != 0;

    const QObject *window = app.operatorWindow();
    for (const Source &value : windowValues)
        seen[QLatin1StringView(value.key)] = window && window->property(value.property).toBool();
    for (const Source &item : visibleItems)
        seen[QLatin1StringView(item.key)] = objects.isVisible(QLatin1StringView(item.property));
    for (const ObjectValue &value : objectValues) {
        const QObject *object = objects.find(QLatin1StringView(value.objectName));
        seen[QLatin1StringView(value.key)] = object ? jsonValue(object->property(value.property)) : value.whenMissing;
    }
    observePanels(seen, objects);
    observeOtherWindows(seen);
    return seen;
}

bool matchesExpected(const QJsonObject &observed, const QJsonObject &expected)
{
    const auto matches = [&](const QString &key, const QJsonValue &wanted) {
        const auto isNear = [&](double tolerance) {
            return std::abs(observed[key].toDouble() - wanted.toDouble()) <= tolerance;
        };
        const auto reaches = [&](QStringView count) { return observed[count].toInt() >= wanted.toInt(); };
        if (key == u"positionMs")
            return isNear(250);
        if (key == u"durationSeconds")
            return isNear(0.05 + 1e-9);
        if (key == u"minSearchResults")
            return reaches(u"searchResults");
        if (key == u"minLibraryRows")
            return reaches(u"libraryRows");
        if (key == u"minCapturedKeys")
            return reaches(u"capturedKeyCount");
        if (key == u"capturedSequencesInclude")
            return includesAll(observed[u"capturedKeySequences"].toArray(), wanted.toArray());
        return observed.contains(key) && observed[key] == wanted;
    };
    for (auto it = expected.begin(); it != expected.end(); ++it) {
        if (!matches(it.key(), it.value()))
            return false;
    }
    return true;
}

} // namespace kest::qtquick
