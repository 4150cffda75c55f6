#include "selftest/Scenarios.h"

#include "music/MusicDecks.h"
#include "operator/SessionIdentity.h"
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
    DemoEvent,    ///< Three singers and their songs, the session not confirmed.
    Confirmed,    ///< Singers can be added.
    SingersAtEnd, ///< New singers go to the end of the rotation.
    FourthSinger, ///< The first step adds one.
};

struct Entry
{
    const char *name;
    Stage stage;
    Scenario write;
};

constexpr Entry catalogue[] = {
    {"ad-cards", Stage::Untouched, adCards},
    {"restart-name-seed", Stage::Untouched, restartNameSeed},
    {"restart-name-verify", Stage::Untouched, restartNameVerify},
    {"session-confirmation", Stage::DemoEvent, sessionConfirmation},
    {"playback-responsiveness", Stage::Confirmed, playbackResponsiveness},
    {"effects-tap-bm", Stage::Confirmed, effectsTapAgainstMusic},
    {"music-eq-isolation", Stage::Confirmed, musicEqualizerIsolation},
    {"search-polish", Stage::Confirmed, searchPolish},
    {"karaoke-provider", Stage::Confirmed, karaokeProvider},
    {"singer-drag", Stage::Confirmed, singerDrag},
    {"soundboard-editor", Stage::Confirmed, soundboardEditor},
    {"queue-drag", Stage::SingersAtEnd, queueDrag},
    {"material-contract", Stage::SingersAtEnd, materialContract},
    {"audit-gcf-export", Stage::SingersAtEnd, auditGcfExport},
    {"session-recovery", Stage::FourthSinger, sessionRecovery},
    {"mock-show", Stage::FourthSinger, mockShow},
    {"random-rotation", Stage::FourthSinger, randomRotation},
    {"singer-delete-current", Stage::FourthSinger, singerDeleteCurrent},
    {"singer-queue", Stage::FourthSinger, singerQueue},
    {"queue-switching", Stage::FourthSinger, queueSwitching},
    {"singer-keyboard", Stage::FourthSinger, singerKeyboard},
};

/// Nothing ever shows this, so the run ends in a report that says what was wrong.
void unknownScenario(Workflow &night, const NightClips &)
{
    night.addStep("Recognize the requested workflow", {{"validScenario", true}});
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

void prepare(KestQtQuickOperatorState &show, Stage stage)
{
    prepareUiSmokeFixture(show);
    show.rotation->setAutoOpenSongPickerAfterSingerAdd(false);
    show.music->setFillerMode("off");
    show.profiles->completeStartupProfileSelection();
    if (stage >= Stage::Confirmed)
        show.session->confirmSessionReady();
    if (stage >= Stage::SingersAtEnd)
        show.rotation->setSingerRotationInsertMode("alwaysLast");
}

} // namespace

void startWorkflowSmoke(KestQtQuickApp &app, const QString &reportPath, const QString &scenario)
{
    const QString folder = isolatedDataRoot();
    if (folder.isEmpty() || !QDir().mkpath(folder)) {
        exitWithFailureSoon();
        return;
    }
    const auto known = std::ranges::find_if(catalogue, [&](const Entry &entry) { return scenario == entry.name; });
    const Entry entry = known != std::end(catalogue) ? *known : Entry{"", Stage::FourthSinger, unknownScenario};
    const NightClips clips = clipsIn(folder);
    if (entry.stage > Stage::Untouched) {
        if (!makeClips(clips)) {
            exitWithFailureSoon();
            return;
        }
        prepare(app.operatorState(), entry.stage);
    }

    auto *night = new Workflow(app, reportPath, scenario); // goes with the operator state
    if (entry.stage == Stage::FourthSinger)
        night->addStep("Add a new singer", {{"singers", 4}, {"selected", 3}, {"selectedQueue", 0}},
                       [&show = app.operatorState()] { show.rotation->addSinger("Workflow Singer"); });
    entry.write(*night, clips);
    night->start();
}

} // namespace kest::qtquick
