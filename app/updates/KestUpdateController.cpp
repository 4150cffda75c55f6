#include "updates/KestUpdateController.h"

#include "base/Version.h"
#include "platform/DamagedFiles.h"
#include "platform/LocalPaths.h"
#include "platform/SettingsLock.h"
#include "recovery/EventRecoveryDocument.h"
#include "updates/TestUpdate.h"
#include "updates/UpdateDownloadFile.h"
#include "updates/UpdateEnvironment.h"
#include "updates/UpdateTransaction.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QVersionNumber>
#include <QtConcurrentRun>

#include <utility>

namespace kest::qtquick {

namespace {

constexpr int httpUnauthorized = 401;
constexpr int httpNotFound = 404;
constexpr QLatin1StringView archivePackageType("sparkle-archive");

QString restingStatus(bool enabled)
{
    return enabled ? u"Ready to check for updates"_s : u"Update checks are off"_s;
}

QJsonObject trustedKeys(const QString &trustFile)
{
    QFile file(trustFile);
    return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll())[u"keys"].toObject() : QJsonObject();
}

bool isDiskImage(const QString &path)
{
    return QFileInfo(path).suffix().compare(u"dmg", Qt::CaseInsensitive) == 0;
}

bool isArchiveSignature(const QString &text)
{
    const QByteArray bytes = QByteArray::fromBase64(text.toLatin1());
    return bytes.size() == 64 && QLatin1StringView(bytes.toBase64()) == text;
}

} // namespace

KestUpdateController::KestUpdateController(const QString &trustFile)
    : m_trustFile(trustFile)
    , m_dataRoot(QFileInfo(eventRecoveryPaths().recoveryFile).absolutePath())
    , m_settings(isManualUpdateTest() ? KestUpdateSettings{false, u"private"_s} : loadUpdateSettings(QSettings()))
    , m_status(restingStatus(m_settings.enabled))
{
    connect(&m_keepJob, &QFutureWatcherBase::finished, this, &KestUpdateController::adoptDownload);
    readLastUpdate();
}

KestUpdateController::~KestUpdateController()
{
    m_keepJob.waitForFinished();
}

void KestUpdateController::tell(const QString &status)
{
    m_status = status;
    Q_EMIT changed();
}

// --- The update before this start ------------------------------------------------------------------------------------

void KestUpdateController::readLastUpdate()
{
    const QJsonObject record = readUpdateTransaction(m_dataRoot, &m_transactionError);
    if (!m_transactionError.isEmpty())
        noteDamagedFile(updateTransactionFilePath(m_dataRoot));
    if (isHandoffPending(record)) {
        const QString target = record[u"targetVersion"].toString();
        m_handoffPending = target == appVersion();
        if (m_handoffPending)
            m_status = u"Update to %1 awaits healthy startup confirmation"_s.arg(target);
        else
            m_transactionError = u"The earlier update to %1 did not complete. Preserve the saved session and repair "
                                 "the application before updating again."_s.arg(target);
    }
    if (!m_transactionError.isEmpty())
        m_status = m_transactionError;
}

void KestUpdateController::confirmHealthyStartup()
{
    if (!std::exchange(m_handoffPending, false))
        return;
    const bool confirmed = confirmUpdateTransaction(m_dataRoot, appVersion(), &m_transactionError);
    tell(confirmed ? u"Updated Kest %1 started successfully; session recovery is available"_s.arg(appVersion())
                   : m_transactionError);
}

// --- What the operator chooses ---------------------------------------------------------------------------------------

void KestUpdateController::setEnabled(bool enabled)
{
    if (std::exchange(m_settings.enabled, enabled) != enabled)
        saveAndTell(restingStatus(enabled));
}

void KestUpdateController::setChannel(const QString &channel)
{
    const QString known = normalizeUpdateChannel(channel.trimmed());
    if (std::exchange(m_settings.channel, known) == known)
        return;
    m_transfer.reset();
    if (!m_keeping)
        m_download.reset();
    forgetOffer();
    saveAndTell(u"Ready to check the %1 channel"_s.arg(known));
}

void KestUpdateController::saveAndTell(const QString &status)
{
    QSettings store;
    const bool canSave = freeSettingsLock(store.fileName());
    if (canSave)
        saveUpdateSettings(store, m_settings);
    tell(canSave ? status : u"The choice could not be saved"_s);
}

void KestUpdateController::setSessionAccessToken(const QString &token)
{
    m_sessionAccessToken = token.trimmed();
    tell(m_sessionAccessToken.isEmpty() ? u"Private access token cleared"_s
                                        : u"Private access token loaded for this session"_s);
}

QString KestUpdateController::privateAccessToken() const
{
    return m_sessionAccessToken.isEmpty() ? configuredAccessToken() : m_sessionAccessToken;
}

bool KestUpdateController::manualUpdateTest() const
{
    return isManualUpdateTest();
}

// --- Asking the feed -------------------------------------------------------------------------------------------------

void KestUpdateController::fetch(const QUrl &url, UpdateTransfer::Receiver receiver)
{
    QNetworkRequest request(url);
    request.setTransferTimeout(30s);
    request.setHeader(QNetworkRequest::UserAgentHeader, u"Kest/%1"_s.arg(appVersion()));
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::SameOriginRedirectPolicy);
    if (const QString token = isPrivate() ? privateAccessToken() : QString(); !token.isEmpty())
        request.setRawHeader("Authorization", "Bearer " + token.toUtf8());
    m_transfer = std::make_unique<UpdateTransfer>(m_network.get(request), std::move(receiver));
}

void KestUpdateController::reportReplyFailure(const UpdateTransfer::Outcome &outcome, const QString &request)
{
    tell(u"%1 failed: %2"_s.arg(request, outcome.httpStatus == httpUnauthorized ? u"private access was denied"_s
                                                                                : outcome.error));
}

void KestUpdateController::checkForUpdates()
{
    if (busy())
        return;
    if (isPrivate() && !accessConfigured())
        return tell(u"Private channel access token required"_s);
    const UpdateQuery query{channel(), updateManifestUrl(channel()), appVersion(), platformKey()};
    if (!isPlainHttpsUrl(query.feed))
        return tell(u"Update feed must use HTTPS without embedded credentials"_s);
    forgetOffer();
    const auto body = std::make_shared<QByteArray>();
    fetch(query.feed,
          {.limit = maximumManifestBytes,
           .take =
               [body](const QByteArray &piece, QString &) {
                   body->append(piece);
                   return true;
               },
           .finished = [this, body, query](const auto &outcome) { handleManifestReply(outcome, *body, query); }});
    tell(u"Checking the %1 channel"_s.arg(channel()));
}

void KestUpdateController::handleManifestReply(const UpdateTransfer::Outcome &outcome, const QByteArray &body,
                                               const UpdateQuery &query)
{
    m_transfer.reset();
    if (updateManifestUrl(channel()) != query.feed)
        return tell(u"Update channel changed; check again"_s);
    if (outcome.httpStatus == httpNotFound)
        return tell(u"The %1 update feed is not available yet. Try again later."_s.arg(query.channel));
    if (!outcome.error.isEmpty())
        return reportReplyFailure(outcome, u"Update check"_s);
    QString refusal;
    const std::optional<UpdateOffer> offer = readUpdateManifest(body, trustedKeys(m_trustFile), query, &refusal);
    if (!offer)
        return tell(refusal);
    m_offer = *offer;
    tell(updateAvailable() ? u"Kest %1 is available"_s.arg(m_offer.version) : u"Kest is up to date"_s);
}

bool KestUpdateController::updateAvailable() const
{
    return QVersionNumber::fromString(m_offer.version) > QVersionNumber::fromString(appVersion());
}

bool KestUpdateController::offerStands() const
{
    return updateAvailable() && m_offer.expiresAt > QDateTime::currentDateTimeUtc();
}

void KestUpdateController::forgetOffer()
{
    m_offer = {};
    m_downloadedPath.clear();
    m_downloadProgress = 0;
}

// --- Downloading -----------------------------------------------------------------------------------------------------

void KestUpdateController::downloadUpdate()
{
    if (busy() || !offerStands())
        return;
    const QDir folder(updateDownloadFolder(m_offer.packageType));
    if (!folder.mkpath(u"."_s))
        return tell(u"Could not create the update download folder"_s);
    auto file = std::make_unique<UpdateDownloadFile>(
        folder.path() + u'/' + (m_offer.fileName.isEmpty() ? u"kest-update.bin"_s : m_offer.fileName));
    if (!file->open())
        return tell(u"Could not open the update download"_s);
    m_download = std::move(file);
    fetch(m_offer.url,
          {.limit = m_offer.sizeBytes,
           .take = [this](const QByteArray &piece, QString &error) { return m_download->append(piece, error); },
           .progressed =
               [this](double fraction) {
                   m_downloadProgress = fraction;
                   Q_EMIT changed();
               },
           .finished = [this](const auto &outcome) { finishUpdateDownload(outcome); }});
    m_downloadProgress = 0;
    tell(u"Downloading Kest %1"_s.arg(m_offer.version));
}

void KestUpdateController::finishUpdateDownload(const UpdateTransfer::Outcome &outcome)
{
    m_transfer.reset();
    if (!outcome.error.isEmpty()) {
        m_download.reset();
        m_downloadProgress = 0;
        return reportReplyFailure(outcome, u"Update download"_s);
    }
    m_keeping = true;
    m_keepJob.setFuture(
        QtConcurrent::run(&UpdateDownloadFile::keepIfItIs, m_download.get(), m_offer.sizeBytes, m_offer.sha256));
}

void KestUpdateController::adoptDownload()
{
    m_keeping = false;
    const QString path = std::exchange(m_download, nullptr)->path();
    if (!updateAvailable()) // The channel was switched meanwhile, and the status says so.
        return tell(m_status);
    const QString refusal = m_keepJob.result();
    m_downloadProgress = refusal.isEmpty() ? 1 : 0;
    if (!refusal.isEmpty())
        return tell(refusal);
    m_downloadedPath = path;
    tell(m_offer.packageType == testPackageType ? handleTestPackage()
                                                : u"Verified update downloaded. Installation is not automatic yet."_s);
}

/// Answers what became of it.
QString KestUpdateController::handleTestPackage()
{
    if (isManualUpdateTest())
        return u"Mock update ready. Installation and restart are disabled."_s;
    QString installed, error;
    if (!installTestUpdate(m_downloadedPath, updateTestRoot(), m_offer.version, m_offer.sha256, &installed, &error))
        return u"Verified test update was not installed: %1"_s.arg(error);
    m_downloadedPath = installed;
    return u"Update system test passed. Numeric canary installed."_s;
}

// --- Installing ------------------------------------------------------------------------------------------------------

bool KestUpdateController::installReady() const
{
    return !busy() && offerStands() && m_offer.packageType == archivePackageType && isDiskImage(m_downloadedPath) &&
           isArchiveSignature(m_offer.archiveSignature);
}

QString KestUpdateController::installationBlockReason() const
{
    if (isManualUpdateTest())
        return u"This mock update is for readiness review only. Installation and restart are disabled."_s;
    if (!m_transactionError.isEmpty())
        return m_transactionError;
    if (m_handoffPending)
        return u"Wait for healthy startup confirmation before updating again"_s;
    if (!m_downloadedPath.isEmpty() && m_offer.packageType == archivePackageType && !isDiskImage(m_downloadedPath))
        return u"Native installation requires a signed DMG release; this downloaded archive cannot be installed in-app"_s;
    return u"Native installation is not available in this build"_s;
}

void KestUpdateController::approveInstallAndRestart(const QString &)
{
    tell(installationBlockReason());
}

} // namespace kest::qtquick
