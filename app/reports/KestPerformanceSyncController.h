#pragma once
#include <QJsonObject>
#include <QObject>
#include <QTimer>

#include <chrono>
#include <functional>

class QNetworkAccessManager;
class QNetworkReply;

namespace kest::qtquick {

/// From the environment, or from the file that it names. Empty without one that can stand in a header.
QString performanceSyncToken();
std::chrono::milliseconds performanceSyncIntervalMs();

/// Posts the night's figures at an interval (docs/formats/performance-sync.md). Without a token it makes no connection.
/// The operator is never told of a failure; the next tick tries again. GUI thread only.
class KestPerformanceSyncController : public QObject
{
public:
    using PayloadProvider = std::function<QJsonObject()>;

    /// An upload that takes longer than `patience` is given up, so that the next one can begin.
    explicit KestPerformanceSyncController(QObject *parent = nullptr,
                                           std::chrono::milliseconds patience = std::chrono::seconds(60));
    ~KestPerformanceSyncController() override;

    void start(PayloadProvider provider);
    /// Also aborts an upload.
    void stop();
    /// One attempt; nothing while another is under way.
    void syncNow();

    /// The outcome of the last step. It never holds the token.
    QString status() const { return m_status; }

private:
    void post(const QUrl &endpoint, const QString &token, const QByteArray &body);
    void handleSyncReply();
    void abortReply();

    QNetworkAccessManager *m_network = nullptr; ///< Made for the first upload.
    QNetworkReply *m_reply = nullptr;
    QTimer m_syncTimer;
    QTimer m_firstSync;
    QTimer m_patience;
    PayloadProvider m_provider;
    QString m_status;
};

} // namespace kest::qtquick
