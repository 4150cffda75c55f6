#include "reports/KestPerformanceSyncController.h"

#include "base/Literals.h"
#include "base/OneLine.h"
#include "base/Version.h"
#include "platform/SafeFiles.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumTokenFileBytes = 64 << 10;
constexpr qsizetype maximumBodyBytes = 256 << 10;
const QString noToken = u"Performance sync token is not configured"_s;

QUrl syncEndpoint()
{
    const QString given = qEnvironmentVariable("KEST_PERFORMANCE_SYNC_URL").trimmed();
    return QUrl(given.isEmpty() ? u"https://sync.tallowsound.example/api/performance/snapshots"_s : given);
}

} // namespace

QString performanceSyncToken()
{
    QString token = qEnvironmentVariable("KEST_PERFORMANCE_SYNC_TOKEN").trimmed();
    const QString file = qEnvironmentVariable("KEST_PERFORMANCE_SYNC_TOKEN_FILE").trimmed();
    if (token.isEmpty() && !file.isEmpty()) // secrets are often mounted as links
        token = QString::fromUtf8(readWholeFile(QFileInfo(file).canonicalFilePath(), maximumTokenFileBytes).bytes)
                    .trimmed();
    return token == oneLine(token) ? token : QString();
}

std::chrono::milliseconds performanceSyncIntervalMs()
{
    const std::chrono::milliseconds given(qEnvironmentVariable("KEST_PERFORMANCE_SYNC_INTERVAL_MS").toInt());
    return given > 0ms ? std::max<std::chrono::milliseconds>(given, 1min) : 15min;
}

KestPerformanceSyncController::KestPerformanceSyncController(QObject *parent, std::chrono::milliseconds patience)
    : QObject(parent)
    , m_status(u"Performance sync is off"_s)
{
    m_firstSync.setSingleShot(true);
    m_patience.setSingleShot(true);
    m_patience.setInterval(patience);
    connect(&m_syncTimer, &QTimer::timeout, this, &KestPerformanceSyncController::syncNow);
    connect(&m_firstSync, &QTimer::timeout, this, &KestPerformanceSyncController::syncNow);
    connect(&m_patience, &QTimer::timeout, this, &KestPerformanceSyncController::abortReply);
}

KestPerformanceSyncController::~KestPerformanceSyncController()
{
    stop();
}

void KestPerformanceSyncController::start(PayloadProvider provider)
{
    m_provider = std::move(provider);
    if (performanceSyncToken().isEmpty()) {
        m_status = noToken;
        return;
    }
    m_syncTimer.start(performanceSyncIntervalMs());
    m_firstSync.start(30s);
    m_status = u"Performance sync is scheduled every 15 minutes"_s;
}

void KestPerformanceSyncController::stop()
{
    m_syncTimer.stop();
    m_firstSync.stop();
    abortReply();
}

void KestPerformanceSyncController::syncNow()
{
    if (m_reply || !m_provider)
        return;
    const QString token = performanceSyncToken();
    const QUrl endpoint = syncEndpoint();
    if (token.isEmpty()) {
        m_status = noToken;
        return;
    }
    if (!endpoint.isValid() || endpoint.scheme() != u"https") {
        m_status = u"Performance sync endpoint must be HTTPS"_s;
        return;
    }
    const QJsonObject payload = m_provider();
    const QByteArray body = QJsonDocument(payload).toJson(QJsonDocument::Compact);
    if (payload[u"historyCount"].toInt() <= 0)
        m_status = u"Performance sync skipped: no history yet"_s;
    else if (body.size() > maximumBodyBytes)
        m_status = u"Performance sync skipped: payload is too large"_s;
    else
        post(endpoint, token, body);
}

void KestPerformanceSyncController::post(const QUrl &endpoint, const QString &token, const QByteArray &body)
{
    QNetworkRequest request(endpoint);
    request.setHeader(QNetworkRequest::ContentTypeHeader, u"application/json"_s);
    request.setHeader(QNetworkRequest::UserAgentHeader, u"Kest/%1"_s.arg(appVersion()));
    request.setRawHeader("Authorization", "Bearer " + token.toUtf8());
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::SameOriginRedirectPolicy);
    if (!m_network)
        m_network = new QNetworkAccessManager(this);
    m_reply = m_network->post(request, body);
    m_status = u"Syncing performance data"_s;
    m_patience.start();
    // Only the status code counts; an endless answer must not fill the memory.
    connect(m_reply, &QIODevice::readyRead, m_reply, [reply = m_reply] { reply->skip(reply->bytesAvailable()); });
    connect(m_reply, &QNetworkReply::finished, this, &KestPerformanceSyncController::handleSyncReply);
}

void KestPerformanceSyncController::handleSyncReply()
{
    QNetworkReply *reply = std::exchange(m_reply, nullptr);
    if (!reply)
        return;
    m_patience.stop();
    const int code = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (reply->error() == QNetworkReply::NoError && code >= 200 && code <= 299)
        m_status = u"Performance data synced"_s;
    else if (code < 1 || reply->error() == QNetworkReply::OperationCanceledError)
        m_status = u"Performance sync failed: %1"_s.arg(reply->errorString());
    else
        m_status = u"Performance sync failed with HTTP %1"_s.arg(code);
    reply->deleteLater();
}

/// The reply finishes within the call.
void KestPerformanceSyncController::abortReply()
{
    if (m_reply)
        m_reply->abort();
}

} // namespace kest::qtquick
