#include "updates/KestUpdateController.h"

#include "base/Literals.h"
#include "base/Version.h"
#include "recovery/EventRecoveryDocument.h"
#include "updates/UpdateTransaction.h"

#include <QFileInfo>

#include <utility>

namespace kest::qtquick {

KestUpdateController::KestUpdateController()
    : m_settings(loadUpdateSettings(QSettings()))
    , m_dataRoot(QFileInfo(eventRecoveryPaths().recoveryFile).absolutePath())
{
    if (m_settings.enabled)
        m_status = u"Ready to check for updates"_s;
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
    m_status = m_handoffPending ? u"Update to %1 awaits healthy startup confirmation"_s.arg(target)
                                : u"The earlier update to %1 did not complete. Preserve the saved "
                                  "session and repair the application before updating again."_s.arg(target);
}

void KestUpdateController::confirmHealthyStartup()
{
    if (!std::exchange(m_handoffPending, false))
        return;
    QString error;
    m_status = confirmUpdateTransaction(m_dataRoot, appVersion(), &error)
                   ? u"Updated Kest %1 started successfully; session recovery is available"_s.arg(appVersion())
                   : error;
    Q_EMIT changed();
}

void KestUpdateController::setEnabled(bool enabled)
{
    if (m_settings.enabled == enabled)
        return;
    m_settings.enabled = enabled;
    commit(enabled ? u"Ready to check for updates"_s : u"Update checks are off"_s);
}

void KestUpdateController::setChannel(const QString &channel)
{
    const QString known = normalizeUpdateChannel(channel.trimmed());
    if (m_settings.channel == known)
        return;
    m_settings.channel = known;
    commit(u"Ready to check the %1 channel"_s.arg(known));
}

void KestUpdateController::commit(const QString &status)
{
    m_status = status;
    QSettings store;
    saveUpdateSettings(store, m_settings);
    Q_EMIT changed();
}

} // namespace kest::qtquick
