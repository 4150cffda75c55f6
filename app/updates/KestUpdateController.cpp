#include "updates/KestUpdateController.h"

#include "recovery/EventRecoveryDocument.h"
#include "shell/Version.h"
#include "updates/UpdateTransaction.h"

#include <QFileInfo>

#include <utility>

namespace kest::qtquick {

KestUpdateController::KestUpdateController()
    : m_settings(loadUpdateSettings(QSettings()))
    , m_dataRoot(QFileInfo(eventRecoveryPaths().recoveryFile).absolutePath())
{
    if (m_settings.enabled)
        m_status = QStringLiteral("Ready to check for updates");
    readLastUpdate();
}

void KestUpdateController::readLastUpdate()
{
    QString error;
    const QJsonObject record = readUpdateTransaction(m_dataRoot, &error);
    if (!error.isEmpty())
        m_status = error;
    if (!isHandoffPending(record))
        return;
    const QString target = record[u"targetVersion"].toString();
    m_handoffPending = target == appVersion();
    m_status = m_handoffPending ? QStringLiteral("Update to %1 awaits healthy startup confirmation").arg(target)
                                : QStringLiteral("The earlier update to %1 did not complete. Preserve the saved "
                                                 "session and repair the application before updating again.")
                                      .arg(target);
}

void KestUpdateController::confirmHealthyStartup()
{
    if (!std::exchange(m_handoffPending, false))
        return;
    QString error;
    m_status =
        confirmUpdateTransaction(m_dataRoot, appVersion(), &error)
            ? QStringLiteral("Updated Kest %1 started successfully; session recovery is available").arg(appVersion())
            : error;
    Q_EMIT changed();
}

void KestUpdateController::setEnabled(bool enabled)
{
    if (m_settings.enabled == enabled)
        return;
    m_settings.enabled = enabled;
    commit(enabled ? QStringLiteral("Ready to check for updates") : QStringLiteral("Update checks are off"));
}

void KestUpdateController::setChannel(const QString &channel)
{
    const QString known = normalizeUpdateChannel(channel.trimmed());
    if (m_settings.channel == known)
        return;
    m_settings.channel = known;
    commit(QStringLiteral("Ready to check the %1 channel").arg(known));
}

void KestUpdateController::commit(const QString &status)
{
    m_status = status;
    QSettings store;
    saveUpdateSettings(store, m_settings);
    Q_EMIT changed();
}

} // namespace kest::qtquick
