#pragma once
#include "base/Feature.h"
#include "remote/RemoteReply.h"

#include <QHash>

namespace kest::qtquick {

struct RemoteOperationRequest
{
    QString operation;
    QJsonObject parameters;

    /// Every parameter travels as text; the fallback stands in for one that is absent.
    QString remoteParameterText(const QString &key, const QString &fallback = {}) const;
    /// The fallback also stands in for what is no whole number.
    int integer(const QString &key, int fallback) const;
};
RemoteOperationRequest parseRemoteOperationRequest(const QJsonObject &body);

/// What a tool that holds the token may ask of the service: operations, which are answered at once, and jobs.
class RemoteOperations : public Feature
{
public:
    using Feature::Feature;

    /// The program answers the names of Music, the media folder and the windows, and the core all others.
    JsonReply remoteOperationRouteResponse(const QJsonObject &body);

    // Jobs (RemoteJobs.cpp)
    JsonReply remoteJobsRouteResponse(const QJsonObject &body);
    JsonReply remoteJobStatusRouteResponse(const QString &jobId, bool isDelete);
    /// Whether songs of a folder are about to join or replace the library, and their ids may change at any moment.
    bool readsFolder() const { return m_foldersRead > 0; }
    /// The jobs over the library whose records are kept.
    int appOwnedJobCount() const { return int(m_appOwnedJobs.size()); }

private:
    static constexpr int parameterKeyMaximumLength = 128;
    static constexpr int parameterValueMaximumLength = 32768;

    struct Stage
    {
        int singerId;
        int songId;
        PlaybackStatus status;
    };

    std::optional<JsonReply> runMusicOperation(const RemoteOperationRequest &request);
    std::optional<JsonReply> runWindowOperation(const RemoteOperationRequest &request);
    JsonReply runMediaFolderOperation(const RemoteOperationRequest &request);
    JsonReply runCoreOperation(const RemoteOperationRequest &request);
    /// Any thread may call it.
    static JsonReply runOnCore(kest_core *core, const RemoteOperationRequest &request);
    std::optional<JsonReply> leaveSong(const RemoteOperationRequest &request);
    Stage stage() const;
    void followStage(const Stage &before);
    /// False when the library refused; the status line says why.
    bool scanMediaFolder(const QString &folder);
    QString status() const;

    JsonReply submitRemoteCoreJob(const RemoteOperationRequest &request);
    JsonReply remoteCoreJobStatus(const QString &jobId, bool isDelete);
    JsonReply startFolderJob(const RemoteOperationRequest &request);
    void finishFolderJob(const QString &id, const SharedCore &core, const JsonReply &reply);
    QString addAppOwnedJob(const QString &operation, const QString &message);
    JsonReply createAppOwnedJob(const RemoteOperationRequest &request);
    JsonReply startAppOwnedJob(const QString &operation, const QString &folder);
    bool pruneAppOwnedJobs();
    JsonReply appOwnedJobStatus(const QString &jobId, bool isDelete);

    struct AppOwnedJob
    {
        QJsonObject record;
        bool running = true;
    };
    QHash<QString, AppOwnedJob> m_appOwnedJobs;
    int m_foldersRead = 0;
    quint64 m_nextAppOwnedJobId = quint64(1) << 62; ///< The core's queue counts from 1, so the two never meet.
};

} // namespace kest::qtquick
