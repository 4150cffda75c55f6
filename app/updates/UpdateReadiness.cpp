#include "updates/UpdateReadiness.h"

#include "music/MusicDecks.h"
#include "playback/Transport.h"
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
    const QString karaoke = features.transport->playbackStatus();
    return karaoke == u"playing" || karaoke == u"paused" || isDeckStatusActive(features.music->fillerDeckAStatus()) ||
           isDeckStatusActive(features.music->fillerDeckBStatus()) ||
           features.music->fillerAutomaticTransitionInProgress() ||
           !features.soundboardClips->activeSoundboardClip().isEmpty();
}

} // namespace

QString updateReadinessBlockReason(const Features &features)
{
    if (features.shuttingDown)
        return QStringLiteral("Kest is already closing");
    if (!features.core || !features.recovery->ownsEvent())
        return QStringLiteral("The session writer is unavailable");
    if (features.recovery->recoveryProtected())
        return QStringLiteral("Resolve the protected saved session before updating");
    if (features.recovery->isPreparingRestore() || features.mediaWorkInFlight > 0 || features.duplicates->isAsking())
        return QStringLiteral("Wait for the session operation to finish before updating");
    if (features.recordings->recordingArmed())
        return QStringLiteral("Stop recording before updating");
    if (anythingPlays(features))
        return QStringLiteral("Stop karaoke, both Music decks, and Soundboard before updating");
    return {};
}

} // namespace kest::qtquick
