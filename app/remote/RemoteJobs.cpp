// Work that outlasts a request: the core's queue runs the performance probe, the library its rebuilds.
#include "base/Clock.h"
#include "base/SingerNames.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "platform/LocalPaths.h"
#include "remote/RemoteOperations.h"

#include <QFileInfo>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

constexpr qsizetype mostAppOwnedJobs = 64;
const QString replaceLibrary = u"replace_library_from_folder"_s;

enum CoreJobState { Queued, Running, Succeeded };

JsonReply acceptedJob(const QString &id)
{
    return {202, {{u"status"_s, u"accepted"_s}, {u"jobId"_s, id}, {u"statusUrl"_s, u"/api/jobs/%1"_s.arg(id)}}};
}

JsonReply forgetReply(bool forgotten)
{
    return forgotten ? commandOkJson(u"Operation job forgotten"_s)
                     : JsonReply{409, remoteBusyJson(u"Operation job is still running"_s)};
}

JsonReply loadedCoreJob(kest_operation_job_queue *queue)
{
    const int state = kest_operation_job_status_state(queue);
    QJsonObject job{{u"jobId"_s, QString::number(kest_operation_job_status_id(queue))},
                    {u"operation"_s, coreText(kest_operation_job_status_operation(queue))}};
    if (state == Queued || state == Running) {
        job[u"status"] = state == Queued ? u"queued"_s : u"running"_s;
        return {202, job};
    }
    const int code = kest_operation_job_status_code(queue);
    job[u"status"] = state == Succeeded ? u"succeeded"_s : u"failed"_s;
    job[u"resultStatus"] = coreText(kest_operation_job_status_state_name(queue));
    job[u"statusCode"] = code;
    job[u"message"] = coreText(kest_operation_job_status_message(queue));
    if (const auto result = QJsonDocument::fromJson(kest_operation_job_status_json(queue)); result.isObject())
        job[u"result"] = result.object();
    return {std::max(code, 200), job};
}

} // namespace

JsonReply RemoteOperations::remoteJobsRouteResponse(const QJsonObject &body)
{
    const RemoteOperationRequest request = parseRemoteOperationRequest(body);
    if (request.operation.isEmpty())
        return commandErrorJson(u"Missing operation"_s, 400);
    if (request.operation == u"performance_probe")
        return submitRemoteCoreJob(request);
    if (request.operation == u"media_rebuild_library" || request.operation == replaceLibrary)
        return createAppOwnedJob(request);
    return {409, remoteBusyJson(u"This operation is not available as a remote job yet"_s)};
}

JsonReply RemoteOperations::remoteJobStatusRouteResponse(const QString &jobId, bool isDelete)
{
    return m_appOwnedJobs.contains(jobId) ? appOwnedJobStatus(jobId, isDelete) : remoteCoreJobStatus(jobId, isDelete);
}

// --- The core's ------------------------------------------------------------------------------------------------------

JsonReply RemoteOperations::submitRemoteCoreJob(const RemoteOperationRequest &request)
{
    kest_operation_job_queue *queue = m_features.operationJobQueue.get();
    if (!queue)
        return commandErrorJson(u"Operation job queue is unavailable"_s, 503);
    kest_operation_job_parameters_clear(queue);
    for (const QString &key : request.parameters.keys()) {
        const QString value = sanitizeRemoteText(request.remoteParameterText(key), parameterValueMaximumLength);
        kest_operation_job_parameter_set(queue, key.left(parameterKeyMaximumLength).toUtf8(), value.toUtf8());
    }
    const quint64 id = kest_operation_job_submit(queue, request.operation.toUtf8());
    if (id == 0)
        return {503, remoteBusyJson(coreText(kest_operation_job_queue_last_error(queue)))};
    return acceptedJob(QString::number(id));
}

JsonReply RemoteOperations::remoteCoreJobStatus(const QString &jobId, bool isDelete)
{
    bool isNumber = false;
    const quint64 id = jobId.toULongLong(&isNumber);
    if (!isNumber)
        return commandErrorJson(u"Invalid job id"_s, 400);
    kest_operation_job_queue *queue = m_features.operationJobQueue.get();
    if (!kest_operation_job_status_load(queue, id))
        return {404, {{u"status"_s, u"missing"_s}, {u"message"_s, u"Operation job not found"_s}}};
    return isDelete ? forgetReply(kest_operation_job_forget(queue, id)) : loadedCoreJob(queue);
}

// --- The program's own -----------------------------------------------------------------------------------------------

JsonReply RemoteOperations::createAppOwnedJob(const RemoteOperationRequest &request)
{
    if (m_features.mediaIndex->mediaIndexing())
        return {409, remoteBusyJson(u"A media library refresh is already in progress"_s)};
    if (event().isPlaying() || event().queueCount() > 0 || event().loaded()) {
        return {409, remoteBusyJson(
                         u"Stop playback and clear the active event before rebuilding the media library remotely"_s)};
    }
    if (!pruneAppOwnedJobs())
        return {503, remoteBusyJson(u"Too many app-owned operation jobs are retained"_s)};
    const bool replaces = request.operation == replaceLibrary;
    const QString folder =
        replaces ? request.parameters[u"path"].toString().trimmed() : m_features.mediaFolders->mediaFolder();
    if (replaces && !isLocalAbsolutePath(folder))
        return commandErrorJson(u"Media folder must be an absolute path"_s, 400);
    if (!QFileInfo(folder).isDir())
        return commandErrorJson(u"Media folder does not exist"_s, 404);
    const JsonReply reply = startAppOwnedJob(request.operation, folder);
    refreshDiagnostics();
    Q_EMIT m_notify.diagnosticsChanged();
    return reply;
}

JsonReply RemoteOperations::startAppOwnedJob(const QString &operation, const QString &folder)
{
    const bool replaces = operation == replaceLibrary;
    if (!(replaces ? scanMediaFolder(folder) : m_features.mediaIndex->reindexMediaFolderRoots(folder, true)))
        return commandErrorJson(status(), 422);
    const QString id = QString::number(m_nextAppOwnedJobId++);
    m_appOwnedJobs[id].record = {
        {u"id"_s, id},
        {u"jobId"_s, id},
        {u"operation"_s, operation},
        {u"state"_s, u"running"_s},
        {u"status"_s, u"running"_s},
        {u"statusCode"_s, 202},
        {u"message"_s, replaces ? u"Media folder replacement queued"_s : u"Media library rebuild queued"_s},
        {u"submittedAt"_s, utcStamp()}};
    m_features.mediaIndex->whenRebuilt([this, id](const QJsonObject &result) {
        AppOwnedJob &job = m_appOwnedJobs[id];
        job.running = false;
        for (const QString &key : result.keys())
            job.record[key] = result[key];
    });
    return acceptedJob(id);
}

/// Makes room for one more at the cost of finished ones. False when all are running.
bool RemoteOperations::pruneAppOwnedJobs()
{
    for (auto job = m_appOwnedJobs.begin(); job != m_appOwnedJobs.end() && m_appOwnedJobs.size() >= mostAppOwnedJobs;)
        job = job->running ? std::next(job) : m_appOwnedJobs.erase(job);
    return m_appOwnedJobs.size() < mostAppOwnedJobs;
}

JsonReply RemoteOperations::appOwnedJobStatus(const QString &jobId, bool isDelete)
{
    auto [record, running] = m_appOwnedJobs.value(jobId);
    if (isDelete)
        return forgetReply(!running && m_appOwnedJobs.remove(jobId));
    if (running) {
        record[u"progressProcessed"] = double(m_features.mediaIndex->mediaIndexProgressProcessed());
        record[u"progressTotal"] = double(m_features.mediaIndex->mediaIndexProgressTotal());
    }
    return {record.value(u"statusCode").toInt(200), record};
}

} // namespace kest::qtquick
