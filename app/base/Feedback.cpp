#include "base/Feedback.h"

namespace kest::qtquick {

void Feedback::publishStatus()
{
    if (m_publishedStatus == m_status)
        return;
    m_publishedStatus = m_status;
    Q_EMIT m_notify.statusChanged();
}

void Feedback::showToast(const QString &text)
{
    const QString trimmed = text.trimmed();
    if (trimmed.isEmpty())
        return;
    m_toastMessage = trimmed;
    ++m_toastSerial;
    Q_EMIT m_notify.toastChanged();
}

} // namespace kest::qtquick
