// The order of the checks, and those that need no file of their own.
#include "selftest/startup/UiSmokeChecks.h"

#include "hotkeys/Hotkeys.h"
#include "library/LibraryPages.h"
#include "reports/LibraryExports.h"
#include "selftest/DemoEvent.h"
#include "shell/CommandLine.h"
#include "sound/Equalizer.h"

namespace kest::qtquick {

void runUiSmokeChecks(KestQtQuickOperatorState &show, const StartupOptions &options, UiSmokeResults &results)
{
    const QDir folder = QFileInfo(options.uiReport).absoluteDir();
    results.sessionReadiness = checkSessionReadiness(show);
    results.stateHistory = checkStateHistory(show);
    results.recovery = checkRecovery(show);
    results.playbackRotation = checkPlaybackRotation(show);
    results.filler = checkMusicDecks(show);
    results.soundboard = checkSoundboard(show);
    results.singerRotationMode = checkInsertModes(show);
    results.equalizer = checkEqualizer(show);
    results.libraryExport = checkLibraryExports(show, folder);
    results.profile = checkProfiles(show, folder);
    results.hotkey = checkHotkeys(show);
    results.sessionArchive = checkSessionArchive(show);
    results.adminAudit = checkSessionHistory(show);
    results.remoteQueueLifecycle = {remoteQueueSmokeCheck(show)};
    prepareUiSmokeFixture(show);
}

Verdict checkEqualizer(KestQtQuickOperatorState &show)
{
    Equalizer &equalizer = *show.equalizer;
    const auto firstBandIs = [&](double gain) {
        const QVariantList gains = equalizer.equalizerGains();
        return !gains.isEmpty() && std::abs(gains.first().toDouble() - gain) < 0.01;
    };
    equalizer.setEqualizerBandGain(0, 4);
    const bool set = firstBandIs(4);
    equalizer.setEqualizerAppliesToFiller(true);
    const bool isolated = !equalizer.equalizerAppliesToFiller() && !equalizer.fillerEqualizerRouteEnabled();
    equalizer.resetEqualizer();
    return {set && isolated && firstBandIs(0)};
}

Verdict checkLibraryExports(KestQtQuickOperatorState &show, const QDir &folder)
{
    const QStringList files{folder.filePath("library-smoke.txt"), folder.filePath("library-smoke.csv"),
                            folder.filePath("library-smoke.pdf")};
    std::ranges::for_each(files, clearOutput);
    show.libraryPages->searchLibraryPage({}, true);
    show.libraryExports->exportLibraryText(files[0]);
    show.libraryExports->exportLibraryCsv(files[1]);
    show.libraryExports->exportLibraryPdf(files[2], true, false);
    const bool idle = waitForOperatorIdle(show);
    const auto written = [](const QString &path) { return QFileInfo(path).isFile() && QFileInfo(path).size() > 0; };
    return {idle && show.libraryPages->libraryTotal() > 2 && show.libraryPages->libraryRows().size() > 2 &&
            std::ranges::all_of(files, written)};
}

Verdict checkHotkeys(KestQtQuickOperatorState &show)
{
    Hotkeys &keys = *show.hotkeys;
    const QString music = "showFillerDialog";
    keys.resetHotkeySequence(music);
    keys.setHotkeySequence(music, "Ctrl+Alt+9");
    const bool custom = keys.hotkeySequence(music) == "Ctrl+Alt+9";
    keys.resetHotkeySequence(music);
    const bool resetDefault =
        keys.hotkeySequence(music) == "Shift+F7" && keys.hotkeySequence("openSearch") != "Shift+F7";
    return {custom && resetDefault && keys.shortcutSequences("Ctrl+Up", false) == QStringList{"Ctrl+Up"} &&
            keys.shortcutSequences("Alt+Up", true).isEmpty() && keys.shortcutSequences(QString(), false).isEmpty()};
}

} // namespace kest::qtquick
