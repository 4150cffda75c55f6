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

/// What a tool that holds the token may ask of the service: operations, which are answered in the same reply, and jobs.
class RemoteOperations : public Feature
{
public:
    using Feature::Feature;

    using Answer = std::function<void(const JsonReply &)>;
    /// The program answers the names of Music, the media folder and the windows, and the core all others. Reading a
    /// folder and measuring a drive take long: where `later` is given, it gets their answer, and the one here has no
    /// status.
    JsonReply remoteOperationRouteResponse(const QJsonObject &body, const Answer &later = {});

    // Jobs (RemoteJobs.cpp)
    JsonReply remoteJobsRouteResponse(const QJsonObject &body);
    JsonReply remoteJobStatusRouteResponse(const QString &jobId, bool isDelete);
    /// The library rebuilds whose records are kept.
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
    JsonReply runCoreOperation(const RemoteOperationRequest &request, const Answer &later);
    void followCore(const RemoteOperationRequest &request, const Stage &before);
    /// Any thread may call it.
    static JsonReply runOnCore(kest_core *core, const RemoteOperationRequest &request);
    std::optional<JsonReply> leaveSong(const RemoteOperationRequest &request);
    void endLastSong();
    Stage stage() const;
    void followStage(const Stage &before);
    /// False when the library refused; the status line says why.
    bool scanMediaFolder(const QString &folder);
    QString status() const;

    JsonReply submitRemoteCoreJob(const RemoteOperationRequest &request);
    JsonReply remoteCoreJobStatus(const QString &jobId, bool isDelete);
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
    quint64 m_nextAppOwnedJobId = quint64(1) << 62; ///< The core's queue counts from 1, so the two never meet.
};

} // namespace kest::qtquick
