#pragma once
#include "settings/UpdateSettings.h"

#include <QObject>

#include <functional>

namespace kest::qtquick {

/// Software updates, as the window sees them.
class KestUpdateController : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PROPERTY(bool enabled READ enabled WRITE setEnabled NOTIFY changed)
    Q_PROPERTY(QString channel READ channel WRITE setChannel NOTIFY changed)
    Q_PROPERTY(QString status READ status NOTIFY changed)
    Q_PROPERTY(bool updateAvailable READ updateAvailable NOTIFY changed)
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

    KestUpdateController();

    bool enabled() const { return m_settings.enabled; }
    void setEnabled(bool enabled);
    QString channel() const { return m_settings.channel; }
    void setChannel(const QString &channel);
    QString status() const { return m_status; }

    bool updateAvailable() const { return false; }

    void setRestartLifecycle(RestartLifecycle lifecycle) { m_lifecycle = std::move(lifecycle); }

public Q_SLOTS:
    void openReview() { Q_EMIT reviewRequested(); }
    void checkForUpdates() {}
    void cancelInstallation() {}
    void confirmHealthyStartup() {}

Q_SIGNALS:
    void changed();
    void reviewRequested();

private:
    void commit(const QString &status);

    KestUpdateSettings m_settings;
    QString m_status = QStringLiteral("Update checks are off");
    RestartLifecycle m_lifecycle;
};

} // namespace kest::qtquick
