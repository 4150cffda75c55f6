// A night from the earlier desktop shell takes the place of the running one.
#include "platform/LocalPaths.h"
#include "recovery/EventRecovery.h"
#include "recovery/LegacySession.h"
#include "rotation/SessionTimeline.h"

namespace kest::qtquick {

bool EventRecovery::importLegacySession(const QString &path)
{
    if (!m_features.timeline->ensureEventEditable())
        return false;
    const LegacySession legacy = readLegacySession(localPathFromUrlText(path));
    if (!legacy.error.isEmpty()) {
        tell(legacy.error);
        return false;
    }
    if (QString archive; !archiveCurrentSession(archive)) {
        tell(u"Could not preserve the current session; import cancelled"_s);
        return false;
    }
    const auto imported = [this] {
        saveEventRecovery();
        refreshRecoveryArchives();
        if (flushRecoveryWriter(true)) // else the writer has said why
            tell(u"Imported legacy native session; previous session archived"_s);
    };
    // Tonight's files were never touched, so tonight goes on being saved.
    const auto failed = [this, wasProtected = m_recoveryProtected](const QString &why) {
        m_recoveryProtected = wasProtected;
        refreshRecoveryArchives();
        Q_EMIT m_notify.recoveryStateChanged();
        tell(why);
    };
    return restoreEventRecoveryDocument({.document = legacy.document, .onFinished = imported, .onFailed = failed});
}

} // namespace kest::qtquick
