#include "selftest/Scenarios.h"

#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "rotation/SingerRotation.h"
#include "selftest/DemoEvent.h"
#include "selftest/Workflow.h"

#include <QDir>
#include <QFile>

#include <algorithm>

namespace kest::qtquick {

namespace {

/// How far the evening is when a night's own steps begin. Each stage includes the ones before it.
enum class Stage {
    Untouched,
    DemoEvent,    ///< Three singers and their songs.
    SingersAtEnd, ///< New singers go to the end of the rotation.
    FourthSinger, ///< The first step adds one.
};

/// What the operator has not answered yet.
enum class OpenQuestion { None, ProfileChoice, SessionConfirmation };

struct Entry
{
    QLatin1StringView name; ///< May begin or end with a star, which stands for anything.
    Stage stage;
    Scenario write;
    OpenQuestion open = OpenQuestion::None;

    bool matches(const QString &scenario) const
    {
        if (name.startsWith(u'*'))
            return scenario.endsWith(name.sliced(1));
        return name.endsWith(u'*') ? scenario.startsWith(name.chopped(1)) : scenario == name;
    }
};

/// Nothing ever shows this, so the run ends in a report that says what was wrong.
void unknownScenario(Workflow &night, const NightClips &)
{
    night.addStep("Recognize the requested workflow", {{"validScenario", true}});
}

/// The first that matches is played.
constexpr Entry catalogue[] = {
    {"ad-cards"_L1, Stage::Untouched, adCards},
    {"update-checkpoint"_L1, Stage::Untouched, updateCheckpoint},
    {"restart-name-seed"_L1, Stage::Untouched, restartNameSeed},
    {"restart-name-verify"_L1, Stage::Untouched, restartNameVerify},
    {"restart-settings-seed"_L1, Stage::Untouched, restartSettingsSeed},
    {"restart-settings-verify"_L1, Stage::Untouched, restartSettingsVerify},
    {"*-verify"_L1, Stage::Untouched, eventVerify},
    {"startup-window-seed-*"_L1, Stage::Untouched, startupWindowSeed},
    {"startup-window-verify-*"_L1, Stage::Untouched, startupWindowVerify},
    {"surface-polish"_L1, Stage::DemoEvent, surfacePolish},
    {"search-polish"_L1, Stage::DemoEvent, searchPolish},
    {"karaoke-provider"_L1, Stage::DemoEvent, karaokeProvider},
    {"session-confirmation"_L1, Stage::DemoEvent, sessionConfirmation, OpenQuestion::SessionConfirmation},
    {"effects-tap-bm"_L1, Stage::DemoEvent, effectsTapAgainstMusic},
    {"music-eq-isolation"_L1, Stage::DemoEvent, musicEqualizerIsolation},
    {"playback-responsiveness"_L1, Stage::DemoEvent, playbackResponsiveness},
    {"profile-login-hotkeys"_L1, Stage::DemoEvent, profileLoginHotkeys, OpenQuestion::ProfileChoice},
    {"keyboard-input-capture"_L1, Stage::DemoEvent, keyboardInputCapture},
    {"queue-drag"_L1, Stage::SingersAtEnd, queueDrag},
    {"tonight-bar-targets"_L1, Stage::SingersAtEnd, tonightBarTargets, OpenQuestion::SessionConfirmation},
    {"singer-double-click"_L1, Stage::SingersAtEnd, singerDoubleClick},
    {"audit-gcf-export"_L1, Stage::SingersAtEnd, auditGcfExport},
    {"function-keys"_L1, Stage::SingersAtEnd, functionKeys},
    {"singer-drag"_L1, Stage::DemoEvent, singerDrag},
    {"soundboard-editor"_L1, Stage::DemoEvent, soundboardEditor},
    {"material-contract"_L1, Stage::SingersAtEnd, materialContract},
    {"dialog-contract"_L1, Stage::SingersAtEnd, dialogContract},
    {"restart-seed"_L1, Stage::FourthSinger, restartSeed},
    {"crash-seed"_L1, Stage::FourthSinger, crashSeed},
    {"mock-show"_L1, Stage::FourthSinger, mockShow},
    {"random-rotation"_L1, Stage::FourthSinger, randomRotation},
    {"singer-delete-current"_L1, Stage::FourthSinger, singerDeleteCurrent},
    {"singer-queue"_L1, Stage::FourthSinger, singerQueue},
    {"queue-switching"_L1, Stage::FourthSinger, queueSwitching},
    {"session-recovery"_L1, Stage::FourthSinger, sessionRecovery},
    {"singer-keyboard"_L1, Stage::FourthSinger, singerKeyboard},
    {"*"_L1, Stage::FourthSinger, unknownScenario},
};

const Entry &entryFor(const QString &scenario)
{
    return *std::ranges::find_if(catalogue, [&](const Entry &entry) { return entry.matches(scenario); });
}

NightClips clipsIn(const QString &folder)
{
    const QDir data(folder);
    return {data.filePath("workflow-short.mp3"), data.filePath("workflow-long.mp3"),
            data.filePath("workflow-invalid.mp3")};
}

bool makeClips(const NightClips &clips)
{
    for (const QString &clip : {clips.shortClip, clips.longClip, clips.malformed})
        QFile::remove(clip);
    QFile malformed(clips.malformed);
    return QFile::copy(":/soundboard/bell.mp3", clips.shortClip) &&
           QFile::copy(":/soundboard/applause.mp3", clips.longClip) && malformed.open(QIODevice::WriteOnly) &&
           malformed.write("Deliberately malformed media") > 0;
}

void prepare(KestQtQuickOperatorState &show, const Entry &entry)
{
    prepareUiSmokeFixture(show);
    show.rotation->setAutoOpenSongPickerAfterSingerAdd(false);
    show.music->setFillerMode("off");
    if (entry.open != OpenQuestion::ProfileChoice)
        show.profiles->completeStartupProfileSelection();
    if (entry.open != OpenQuestion::SessionConfirmation)
        show.session->confirmSessionReady();
    if (entry.stage >= Stage::SingersAtEnd)
        show.rotation->setSingerRotationInsertMode("alwaysLast");
}

} // namespace

Scenario scenarioNamed(const QString &name)
{
    return entryFor(name).write;
}

void startWorkflowSmoke(KestQtQuickApp &app, const QString &reportPath, const QString &scenario)
{
    const QString folder = isolatedDataRoot();
    if (folder.isEmpty() || !QDir().mkpath(folder)) {
        exitWithFailureSoon();
        return;
    }
    const Entry &entry = entryFor(scenario);
    const NightClips clips = clipsIn(folder);
    if (entry.stage > Stage::Untouched) {
        if (!makeClips(clips)) {
            exitWithFailureSoon();
            return;
        }
        prepare(app.operatorState(), entry);
    }

    auto *night = new Workflow(app, reportPath, scenario); // goes with the operator state
    if (entry.stage == Stage::FourthSinger)
        night->addStep("Add a new singer", {{"singers", 4}, {"selected", 3}, {"selectedQueue", 0}},
                       [&show = app.operatorState()] { show.rotation->addSinger("Workflow Singer"); });
    entry.write(*night, clips);
    night->start();
}

} // namespace kest::qtquick
