#pragma once
#include "base/Literals.h"
#include "settings/UpdateSettings.h"
#include "updates/UpdateManifest.h"
#include "updates/UpdateTransfer.h"

#include <QFutureWatcher>
#include <QNetworkAccessManager>
#include <QObject>

#include <functional>
#include <memory>

namespace kest::qtquick {

class UpdateDownloadFile;

/// Software updates, as the window sees them: asks the channel's feed, believes only what the publisher has signed, and
/// leaves a proved download for the operator. It installs no program. Every step ends in `status` and one `changed`,
/// whose handlers may begin the next step at once.
class KestUpdateController : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PROPERTY(bool manualUpdateTest READ manualUpdateTest CONSTANT)
    Q_PROPERTY(bool installing READ installing NOTIFY changed)
    Q_PROPERTY(bool installReady READ installReady NOTIFY changed)
    Q_PROPERTY(QString installationBlockReason READ installationBlockReason NOTIFY changed)
    Q_PROPERTY(bool enabled READ enabled WRITE setEnabled NOTIFY changed)
    Q_PROPERTY(QString channel READ channel WRITE setChannel NOTIFY changed)
    Q_PROPERTY(bool accessConfigured READ accessConfigured NOTIFY changed)
    Q_PROPERTY(bool busy READ busy NOTIFY changed)
    Q_PROPERTY(QString status READ status NOTIFY changed)
    Q_PROPERTY(QString availableVersion READ availableVersion NOTIFY changed)
    Q_PROPERTY(bool updateAvailable READ updateAvailable NOTIFY changed)
    Q_PROPERTY(double downloadProgress READ downloadProgress NOTIFY changed)
    Q_PROPERTY(QString downloadedPath READ downloadedPath NOTIFY changed)
    // clang-format on

public:
    /// What the restart into an update asks of the program.
    struct RestartLifecycle
    {
        std::function<bool(QString &location, QString &error)> snapshotData;
        std::function<void()> prepareRestart;
        std::function<void()> quit;
        std::function<QString()> readiness; ///< Empty when an update may be installed now.
    };

    /// The file names the publisher's keys; the program has it built in.
    explicit KestUpdateController(const QString &trustFile = u":/kest/cmake/kest-update-trust.json"_s);
    ~KestUpdateController() override;

    /// Whether the program checks by itself at its start.
    bool enabled() const { return m_settings.enabled; }
    void setEnabled(bool enabled);
    QString channel() const { return m_settings.channel; }
    /// Drops the request in flight and all that the other channel offered.
    void setChannel(const QString &channel);
    bool accessConfigured() const { return !privateAccessToken().isEmpty(); }
    bool manualUpdateTest() const;

    QString status() const { return m_status; }
    bool busy() const { return m_transfer || m_keeping; }
    QString availableVersion() const { return m_offer.version; }
    bool updateAvailable() const;
    double downloadProgress() const { return m_downloadProgress; }
    QString downloadedPath() const { return m_downloadedPath; }

    bool installing() const { return false; }
    bool installReady() const;
    /// Never empty, since no build has an installer.
    QString installationBlockReason() const;
    void setRestartLifecycle(RestartLifecycle lifecycle) { m_lifecycle = std::move(lifecycle); }

    /// This is the first start of the build that an update installed, and nobody has said yet that it works.
    bool awaitsHealthyStartup() const { return m_handoffPending; }
    void confirmHealthyStartup();

    Q_INVOKABLE void approveInstallAndRestart(const QString &version);
    Q_INVOKABLE void cancelInstallation() { Q_EMIT changed(); }
    /// Held in memory only.
    Q_INVOKABLE void setSessionAccessToken(const QString &token);
    Q_INVOKABLE void clearSessionAccessToken() { setSessionAccessToken({}); }
    Q_INVOKABLE void openReview() { Q_EMIT reviewRequested(); }
    Q_INVOKABLE void checkForUpdates();
    Q_INVOKABLE void downloadUpdate();

Q_SIGNALS:
    void changed();
    void reviewRequested();

private:
    void tell(const QString &status);
    void saveAndTell(const QString &status);
    void readLastUpdate();
    bool isPrivate() const { return m_settings.channel == u"private"; }
    QString privateAccessToken() const;
    bool offerStands() const;
    void forgetOffer();

    void fetch(const QUrl &url, UpdateTransfer::Receiver receiver);
    void reportReplyFailure(const UpdateTransfer::Outcome &outcome, const QString &request);
    void handleManifestReply(const UpdateTransfer::Outcome &outcome, const QByteArray &body, const UpdateQuery &query);
    void finishUpdateDownload(const UpdateTransfer::Outcome &outcome);
    void adoptDownload();
    QString handleTestPackage();

    const QString m_trustFile;
    const QString m_dataRoot;
    KestUpdateSettings m_settings;
    QString m_sessionAccessToken;
    QString m_status;
    RestartLifecycle m_lifecycle;
    bool m_handoffPending = false;
    QString m_transactionError;

    UpdateOffer m_offer; ///< Without a version while there is none.
    double m_downloadProgress = 0;
    QString m_downloadedPath;

    QNetworkAccessManager m_network;
    std::unique_ptr<UpdateDownloadFile> m_download;
    std::unique_ptr<UpdateTransfer> m_transfer;
    bool m_keeping = false; ///< The download has arrived, and belongs to the job below until that has answered.
    QFutureWatcher<QString> m_keepJob;
};

} // namespace kest::qtquick
