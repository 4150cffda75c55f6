#include "recovery/EventRecovery.h"

namespace kest::qtquick {

void EventRecovery::setAutomaticallyLoadLastSession(bool value)
{
    change(settings.automaticallyLoadLastSession, value, &OperatorSignals::changed);
}

void EventRecovery::setSaveSessionOnQuit(bool value)
{
    change(settings.saveSessionOnQuit, value, &OperatorSignals::changed);
}

void EventRecovery::saveEventRecovery() {}

void EventRecovery::restoreEventRecovery() {}

bool EventRecovery::importLegacySession(const QString &)
{
    return {};
}

void EventRecovery::discardEventRecovery() {}

void EventRecovery::refreshRecoveryArchives() {}

void EventRecovery::archiveCurrentSessionAndStartFresh() {}

void EventRecovery::restoreRecoveryArchive(int) {}

void EventRecovery::openRecoveryArchivesFolder() {}

void EventRecovery::startNewEvent() {}

void EventRecovery::autosaveSoon() {}

bool EventRecovery::ensureEventOwned()
{
    return true;
}

bool EventRecovery::requireEditableSession()
{
    return !m_features.shuttingDown && m_features.core != nullptr;
}

bool EventRecovery::flushRecoveryWriter(bool)
{
    return true;
}

} // namespace kest::qtquick
