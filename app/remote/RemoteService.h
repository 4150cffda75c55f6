#pragma once
#include "base/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The service for the singers' phones and their requests.
class RemoteService : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    bool remoteQueueVisible() const { return m_remoteQueueVisible; }
    bool remoteQueueEnabled() const { return settings.remoteQueueEnabled; }
    void setRemoteQueueEnabled(bool value);
    int remoteQueuePort() const { return settings.remoteQueuePort; }
    void setRemoteQueuePort(int value);
    QString remoteQueueStatus() const { return m_remoteQueueStatus; }
    QStringList remoteQueueRequests() const { return m_remoteQueueRequests; }
    QVariantList remoteQueueRequestRows() const { return m_remoteQueueRequestRows; }

    void showRemoteRequests();
    void showRemoteQueue();
    void hideRemoteQueue();
    void startRemoteQueue();
    void stopRemoteQueue();
    void clearRemoteQueueRequests();
    void removeRemoteQueueRequest(int index);
    void acceptRemoteQueueRequest(int index);
    void denyRemoteQueueRequest(int index);
    void retryRemoteQueueRequest(int index);

    void rebuildRequestRows();
    /// For self-tests, which show a request that nobody sent.
    void setRequestRows(const QVariantList &rows) { m_remoteQueueRequestRows = rows; }

    /// What stays between nights.
    struct Settings
    {
        bool remoteQueueEnabled = false;
        int remoteQueuePort = 8090;
    } settings;

private:
    bool m_remoteQueueVisible = false;
    QString m_remoteQueueStatus = u"Remote queue server stopped"_s;
    QStringList m_remoteQueueRequests;
    QVariantList m_remoteQueueRequestRows;
};

} // namespace kest::qtquick
