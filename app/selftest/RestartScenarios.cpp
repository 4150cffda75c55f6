// What must survive the end of the program. One run leaves it, the next one, in the same folder, looks for it.
#include "base/Literals.h"
#include "operator/OperatorWindows.h"
#include "operator/SessionIdentity.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QQuickWindow>

namespace kest::qtquick {

namespace {

const QString showName = u"Friday at the Legion"_s;

/// Leaves as an operator does, which saves the event.
void quitNormally(Workflow &night)
{
    night.addStep("Normal quit requests confirmation", {{"quitDialog", true}},
                  [&night] { QMetaObject::invokeMethod(night.window(), "requestQuit"); });
    night.onFinished = [&night] { night.invokeQuitConfirmation("accept"); };
}

} // namespace

void restartNameSeed(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    show.profiles->completeStartupProfileSelection();
    show.recovery->setAutomaticallyLoadLastSession(true);
    show.recovery->setSaveSessionOnQuit(true);
    show.windows->setQuitProtectionEnabled(true);
    night.addStep("Persist a custom show name", {{"sessionCustomName", showName}},
                  [&show] { show.session->renameSession(showName); });
    quitNormally(night);
}

void restartNameVerify(Workflow &night, const NightClips &)
{
    night.addStep("Fresh process restores the custom show name",
                  {{"sessionCustomName", showName}, {"sessionDisplayName", showName}, {"recoveryProtected", false}});
    night.addStep("Finish profile selection without changing the show name", {{"sessionCustomName", showName}},
                  [&night] { night.operatorState.profiles->completeStartupProfileSelection(); });
    quitNormally(night);
}

} // namespace kest::qtquick
