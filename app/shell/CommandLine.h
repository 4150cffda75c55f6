#pragma once
#include "base/Literals.h"

#include <QMap>
#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// What the command line chose. Unknown arguments are ignored, numbers are kept within their bounds.
struct StartupOptions
{
    QString themeMode;
    QString themePreset;
    QString windowMode;
    QString commandLabelMode = u"text"_s;
    QString surface = u"main"_s;
    bool showThemeEditor = false;

    // Reports of the built-in self-tests; a path that is set selects the test.
    QString workflowReport;
    QString workflowScenario;
    QString mediaReport;
    QString mediaCdgFile;
    QString uiReport;
    QString audienceReport;
    QString updateCanaryReport;
    int uiReportDelay = 1200;
    QString settingsSet;
    QString settingsExpect;
    QString settingsSearch;
    QString settingsSearchPane;
    QString settingsSearchAnchor;
    QString recordingFile;
    int recordingSeconds = 10;
    bool resumeExistingMedia = false;
    QMap<QByteArray, QString> mediaVariables; ///< Environment of the playback self-test.

    bool traceToOutput = false;
    bool traceOnlyToOutput = false;
};

/// Answers `--help` and `--version`. False when neither was asked for. Called before any Qt object exists.
bool answerInTerminal(int argc, const char *const *argv);

/// Reads the options; --remote-loopback and --remote-lan act on the environment in their order.
StartupOptions readStartupOptions(const QStringList &arguments);

/// The report of the self-test that was asked for; empty in an ordinary start, and when a recording is all.
QString selfTestOutput(const StartupOptions &options);

/// Moves settings and data of a self-test run into a folder beside its report. Does nothing without a report.
void isolateSelfTest(const StartupOptions &options);

/// Moves settings and data of a manual update test into the given folder; false when the folder cannot serve.
bool prepareManualUpdateTest(const QString &folder);

} // namespace kest::qtquick
