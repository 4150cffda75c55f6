#include "updates/UpdateReadiness.h"

#include "base/Literals.h"
#include "music/MusicDecks.h"
#include "recording/Recordings.h"
#include "recovery/EventRecovery.h"
#include "rotation/DuplicateGuard.h"
#include "soundboard/Soundboard.h"

namespace kest::qtquick {

namespace {

bool isDeckStatusActive(const QString &status)
{
    return status != u"idle" && status != u"stopped";
}

bool anythingPlays(const Features &features)
{
    return !EventReader(features.core.get()).isStopped() || isDeckStatusActive(features.music->fillerDeckAStatus()) ||
           isDeckStatusActive(features.music->fillerDeckBStatus()) ||
           features.music->fillerAutomaticTransitionInProgress() ||
           !features.soundboardClips->activeSoundboardClip().isEmpty();
}

} // namespace

QString updateReadinessBlockReason(const Features &features)
{
    if (features.shuttingDown)
        return u"Kest is already closing"_s;
    if (!features.core || !features.recovery->ownsEvent())
        return u"The session writer is unavailable"_s;
    if (features.recovery->recoveryProtected())
        return u"Resolve the protected saved session before updating"_s;
    if (features.recovery->isPreparingRestore() || features.mediaWorkInFlight > 0 || features.duplicates->isAsking())
        return u"Wait for the session operation to finish before updating"_s;
    if (features.recordings->recordingArmed())
        return u"Stop recording before updating"_s;
    if (anythingPlays(features))
        return u"Stop karaoke, both Music decks, and Soundboard before updating"_s;
    return {};
}

} // namespace kest::qtquick
