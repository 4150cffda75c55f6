#pragma once
#include <QObject>

#include <functional>

namespace kest::qtquick {

/// Software updates, as the window sees them. Update checks are off.
class KestUpdateController : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PROPERTY(bool enabled READ enabled NOTIFY changed)
    Q_PROPERTY(QString channel READ channel NOTIFY changed)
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

    bool enabled() const { return false; }
    QString channel() const { return QStringLiteral("stable"); }
    QString status() const { return QStringLiteral("Update checks are off"); }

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
    RestartLifecycle m_lifecycle;
};

} // namespace kest::qtquick
