#include "remote/RemoteService.h"

namespace kest::qtquick {

void RemoteService::start()
{
    if (settings.remoteQueueEnabled)
        startRemoteQueue();
}

void RemoteService::setRemoteQueueEnabled(bool value)
{
    change(settings.remoteQueueEnabled, value, &OperatorSignals::changed);
}

void RemoteService::setRemoteQueuePort(int value)
{
    change(settings.remoteQueuePort, value, &OperatorSignals::changed);
}

void RemoteService::showRemoteRequests() {}

void RemoteService::showRemoteQueue()
{
    m_remoteQueueVisible = true;
    tell(u"Remote Queue visible"_s);
}

void RemoteService::hideRemoteQueue() {}

void RemoteService::startRemoteQueue() {}

void RemoteService::stopRemoteQueue() {}

void RemoteService::clearRemoteQueueRequests() {}

void RemoteService::removeRemoteQueueRequest(int) {}

void RemoteService::acceptRemoteQueueRequest(int) {}

void RemoteService::denyRemoteQueueRequest(int) {}

void RemoteService::retryRemoteQueueRequest(int) {}

void RemoteService::rebuildRequestRows() {}

} // namespace kest::qtquick
