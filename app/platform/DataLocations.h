#pragma once
#include <QString>

namespace kest::qtquick {

/// Where the program keeps its files. These functions only compute paths; they create nothing.

/// The isolated data folder of a test run (KEST_UI_SMOKE_DATA_ROOT), trimmed; empty in a normal run.
QString isolatedDataRoot();

/// The portable settings document; KEST_PORTABLE_SETTINGS_PATH moves it.
QString portableSettingsFilePath();

/// The profile security store: beside a moved portable settings document, else in the given folder or the
/// application's data folder.
QString profileSecurityStorePath(const QString &baseFolder);

/// The singers' logins of all profiles and venues.
QString remoteSingerStorePath();
QString songIndexDirectory();

/// Where tools on this computer read how to reach the running program.
QString runtimeControlFilePath();

/// The folder of the monthly statistics snapshots.
QString statisticsDirectory();

/// The folder of the singers' own equalizers.
QString equalizerDirectory();

/// The operator's own soundboard clips, and the saved sets of buttons.
QString soundboardClipFolder();
QString soundboardSetsPath();

/// Where takes go until the operator chooses a folder.
QString usualRecordingFolder();

/// The folder of logs and dumps; empty when there is no place for one.
QString logsDirectory();

} // namespace kest::qtquick
