#pragma once
#include "base/Literals.h"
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

    /// This is the first start of the build that an update installed, and nobody has said yet that it works.
    bool awaitsHealthyStartup() const { return m_handoffPending; }
    void confirmHealthyStartup();

public Q_SLOTS:
    void openReview() { Q_EMIT reviewRequested(); }
    void checkForUpdates() {}
    void cancelInstallation() {}

Q_SIGNALS:
    void changed();
    void reviewRequested();

private:
    void readLastUpdate();
    void commit(const QString &status);

    KestUpdateSettings m_settings;
    QString m_status = u"Update checks are off"_s;
    RestartLifecycle m_lifecycle;
    const QString m_dataRoot;
    bool m_handoffPending = false;
};

} // namespace kest::qtquick
