#include "updates/KestUpdateController.h"

namespace kest::qtquick {

KestUpdateController::KestUpdateController() : m_settings(loadUpdateSettings(QSettings()))
{
    if (m_settings.enabled)
        m_status = QStringLiteral("Ready to check for updates");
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
