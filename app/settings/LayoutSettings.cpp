#include "settings/LayoutSettings.h"

#include "appearance/Appearance.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "diagnostics/Diagnostics.h"
#include "hotkeys/Hotkeys.h"
#include "library/FilenameCache.h"
#include "library/MediaIndexing.h"
#include "recovery/EventRecovery.h"
#include "reports/SessionHistory.h"
#include "reports/Statistics.h"
#include "settings/ShellLayout.h"

#include "kest_core.h"

#include <QRegularExpression>

#include <cmath>

namespace kest::qtquick {

namespace {

const Rule<double> columnFraction = within(0.05, 0.8);

bool near(double a, double b)
{
    return std::abs(a - b) < 0.0001;
}

/// The layout that earlier versions started with becomes today's.
SettingRow queueColumn(ShellLayout::Settings &layout)
{
    SettingRow row = setting(layout.mainQueueColumnFraction, "layout/mainQueueColumnFraction", "", columnFraction);
    row.load = [&layout, load = row.load](const QSettings &store) {
        load(store);
        if (near(layout.mainSingerColumnFraction, 0.30) && near(layout.mainQueueColumnFraction, 0.25)) {
            layout.mainSingerColumnFraction = 0.36;
            layout.mainQueueColumnFraction = 0.22;
        }
    };
    return row;
}

/// Whenever the choice comes in, the hotbar shows or hides accordingly.
SettingRow hotbarAtStartup(Hotkeys::Settings &hotkeys)
{
    const QString key = u"application/functionKeyHotbarVisibleAtStartup"_s;
    return setting(hotkeys.functionKeyHotbarVisibleAtStartup, key, key,
                   [&hotkeys](bool visible) { return hotkeys.functionKeyHotbarVisible = visible; });
}

QString passwordHash(const QString &text)
{
    static const QRegularExpression sha256(u"^[0-9a-f]{64}\\z"_s);
    const QString hash = text.toLower();
    return sha256.match(hash).hasMatch() ? hash : QString();
}

/// What is no hash takes the password away, which must not go unnoticed.
SettingRow ownerPassword(QString &member)
{
    SettingRow row = setting(member, "admin/passwordHash", "", passwordHash);
    row.fits = [](const QVariant &found) { return passwordHash(found.toString()).size() == found.toString().size(); };
    return row;
}

} // namespace

SettingsTable layoutSettings(Features &features)
{
    auto &layout = features.shellLayout->settings;
    auto &index = features.mediaIndex->settings;
    auto &diagnostics = features.diagnostics->settings;
    auto &recovery = features.recovery->settings;
    auto &statistics = features.statistics->settings;
    const Rule<int> wordLimit =
        within(kest_core_min_common_cache_word_limit(), kest_core_max_common_cache_word_limit());
    // clang-format off
    return {
        setting(layout.mainSingerColumnFraction, "layout/mainSingerColumnFraction", "", columnFraction),
        queueColumn(layout),
        setting(layout.karaokePanelCollapsed, "layout/karaokePanelCollapsed", ""),
        setting(layout.fillerPanelCollapsed, "layout/fillerPanelCollapsed", ""),
        setting(layout.utilityPanelCollapsed, "layout/utilityPanelCollapsed", ""),
        setting(index.fullMediaRefreshAtStartup, "library/fullRefreshAtStartup", "media/fullRefreshAtStartup").toleratedInProfiles("fullMediaRefreshAtStartup"),
        setting(index.skipStartupMediaIndex, "library/skipStartupIndex", "media/skipStartupMediaIndex").toleratedInProfiles("skipStartupMediaIndex"),
        setting(diagnostics.diagnosticsEnabled, "diagnostics/enabled", "application/diagnosticsEnabled").inProfiles("diagnosticsEnabled"),
        setting(diagnostics.diagnosticCrashDumpsEnabled, "diagnostics/crashDumpsEnabled", "diagnostics/crashDumpsEnabled").inProfiles("diagnosticCrashDumpsEnabled"),
        setting(diagnostics.diagnosticCapabilitiesAtStartup, "diagnostics/capabilitiesAtStartup", "diagnostics/capabilitiesAtStartup").inProfiles("diagnosticCapabilitiesAtStartup"),
        setting(diagnostics.debuggingMode, "diagnostics/debuggingMode", "diagnostics/debuggingMode").inProfiles("debuggingMode"),
        ownerPassword(features.sessionHistory->settings.adminPasswordHash),
        setting(features.filenameCache->settings.commonSearchCacheWordLimit, "library/commonSearchCacheWordLimit", "search/commonFilenameWords", wordLimit).inProfiles("commonSearchCacheWordLimit").checked(check::wholeNumber(20)),
        setting(features.appearance->settings.showAreaLabels, "application/showAreaLabels", "application/showAreaLabels").inProfiles("showAreaLabels"),
        hotbarAtStartup(features.hotkeys->settings).inProfiles("functionKeyHotbarVisibleAtStartup"),
        setting(recovery.automaticallyLoadLastSession, "recovery/automaticallyLoadLastSession", ""),
        setting(recovery.saveSessionOnQuit, "recovery/saveSessionOnQuit", ""),
        setting(statistics.statisticsPersistenceEnabled, "statistics/persistenceEnabled", "statistics/persistenceEnabled").inProfiles("statisticsPersistenceEnabled"),
        setting(statistics.statisticsSaveSingers, "statistics/saveSingers", "statistics/saveSingers").inProfiles("statisticsSaveSingers"),
        setting(statistics.statisticsSaveSongs, "statistics/saveSongs", "statistics/saveSongs").inProfiles("statisticsSaveSongs"),
        setting(statistics.statisticsSaveArtists, "statistics/saveArtists", "statistics/saveArtists").inProfiles("statisticsSaveArtists"),
        setting(statistics.statisticsSnapshotLimit, "statistics/snapshotLimit", "statistics/snapshotLimit", kest_settings_clamp_statistics_snapshot_limit).inProfiles("statisticsSnapshotLimit").checked(check::wholeNumber(19)),
    };
    // clang-format on
}

} // namespace kest::qtquick
