#pragma once
#include <QString>

namespace kest::qtquick {

class KestQtQuickApp;
class Workflow;

/// Makes the program play the named night as soon as its event loop runs. An unknown name ends in a failing report.
void startWorkflowSmoke(KestQtQuickApp &app, const QString &reportPath, const QString &scenario);

/// The media that every night finds in its data folder.
struct NightClips
{
    QString shortClip;
    QString longClip;
    QString malformed;
};

/// Each writes the steps of one night.
using Scenario = void (*)(Workflow &night, const NightClips &clips);

/// Never null: an unknown name has a night of its own, which fails.
Scenario scenarioNamed(const QString &name);

void mockShow(Workflow &night, const NightClips &clips);
void randomRotation(Workflow &night, const NightClips &clips);
void singerDeleteCurrent(Workflow &night, const NightClips &clips);
void singerQueue(Workflow &night, const NightClips &clips);
void queueSwitching(Workflow &night, const NightClips &clips);
void singerKeyboard(Workflow &night, const NightClips &clips);
void sessionConfirmation(Workflow &night, const NightClips &clips);
void playbackResponsiveness(Workflow &night, const NightClips &clips);
void searchPolish(Workflow &night, const NightClips &clips);
void karaokeProvider(Workflow &night, const NightClips &clips);
void queueDrag(Workflow &night, const NightClips &clips);
void singerDrag(Workflow &night, const NightClips &clips);
void soundboardEditor(Workflow &night, const NightClips &clips);
void materialContract(Workflow &night, const NightClips &clips);
void sessionRecovery(Workflow &night, const NightClips &clips);
void auditGcfExport(Workflow &night, const NightClips &clips);
void effectsTapAgainstMusic(Workflow &night, const NightClips &clips);
void musicEqualizerIsolation(Workflow &night, const NightClips &clips);
void adCards(Workflow &night, const NightClips &clips);
void surfacePolish(Workflow &night, const NightClips &clips);
void profileLoginHotkeys(Workflow &night, const NightClips &clips);
void tonightBarTargets(Workflow &night, const NightClips &clips);
void keyboardInputCapture(Workflow &night, const NightClips &clips);
void functionKeys(Workflow &night, const NightClips &clips);
void singerDoubleClick(Workflow &night, const NightClips &clips);
void dialogContract(Workflow &night, const NightClips &clips);
void restartSeed(Workflow &night, const NightClips &clips);
void crashSeed(Workflow &night, const NightClips &clips);
void eventVerify(Workflow &night, const NightClips &clips);
void startupWindowSeed(Workflow &night, const NightClips &clips);
void startupWindowVerify(Workflow &night, const NightClips &clips);
void updateCheckpoint(Workflow &night, const NightClips &clips);
void restartNameSeed(Workflow &night, const NightClips &clips);
void restartNameVerify(Workflow &night, const NightClips &clips);
void restartSettingsSeed(Workflow &night, const NightClips &clips);
void restartSettingsVerify(Workflow &night, const NightClips &clips);

} // namespace kest::qtquick
