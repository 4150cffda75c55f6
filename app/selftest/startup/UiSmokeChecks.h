#pragma once
#include "operator/KestQtQuickOperatorState.h"
#include "selftest/SelfTestSupport.h"

#include <QDir>
#include <QJsonArray>

namespace kest::qtquick {

struct StartupOptions;

/// What one block of checks found. A block that did not run has passed.
struct Verdict
{
    bool passed = true;
    QString detail = {};
};

/// What the checks found before there was a window.
struct UiSmokeResults
{
    Verdict sessionReadiness, stateHistory, recovery, playbackRotation, filler, soundboard, singerRotationMode,
        equalizer, libraryExport, profile, hotkey, sessionArchive, adminAudit, remoteQueueLifecycle, settings, theme,
        contrast;
    QJsonArray contrastAudit;
};

/// Works the operator state through every feature, and leaves it with the demo event.
void runUiSmokeChecks(KestQtQuickOperatorState &show, const StartupOptions &options, UiSmokeResults &results);
/// Every theme in every mode; leaves the one that was asked for.
void runThemeSmoke(KestQtQuickOperatorState &show, const StartupOptions &options, UiSmokeResults &results);
void applyRequestedTheme(KestQtQuickOperatorState &show, const StartupOptions &options);

// The blocks, in their order. Files go into the folder of the report.
Verdict checkSessionReadiness(KestQtQuickOperatorState &show);
Verdict checkStateHistory(KestQtQuickOperatorState &show);
Verdict checkRecovery(KestQtQuickOperatorState &show);
Verdict checkPlaybackRotation(KestQtQuickOperatorState &show);
Verdict checkMusicDecks(KestQtQuickOperatorState &show);
Verdict checkSoundboard(KestQtQuickOperatorState &show);
Verdict checkInsertModes(KestQtQuickOperatorState &show);
Verdict checkEqualizer(KestQtQuickOperatorState &show);
Verdict checkLibraryExports(KestQtQuickOperatorState &show, const QDir &folder);
Verdict checkProfiles(KestQtQuickOperatorState &show, const QDir &folder);
Verdict checkHotkeys(KestQtQuickOperatorState &show);
Verdict checkSessionArchive(KestQtQuickOperatorState &show);
Verdict checkSessionHistory(KestQtQuickOperatorState &show);
/// Logs the first promise that the phones' service broke. Fails outside of an isolated run.
bool remoteQueueSmokeCheck(KestQtQuickOperatorState &show);

/// A field of a published row; empty when there is no such row.
inline QVariant rowField(const QVariantList &rows, qsizetype index, const char *key)
{
    return rows.value(index).toMap().value(QLatin1StringView(key));
}

} // namespace kest::qtquick
