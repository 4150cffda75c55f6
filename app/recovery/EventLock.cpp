#include "recovery/EventLock.h"

#include <QDir>
#include <QFileInfo>

namespace kest::qtquick {

EventLock::EventLock(const QString &recoveryFile) : m_file(recoveryFile + QStringLiteral(".lock"))
{
    if (!QFileInfo(recoveryFile).absoluteDir().mkpath(QStringLiteral("."))) {
        m_refusal = QStringLiteral("Could not create the event recovery folder");
        return;
    }
    m_file.setStaleLockTime(0);
    if (m_file.tryLock(0))
        return;
    m_refusal = m_file.error() == QLockFile::LockFailedError
                    ? QStringLiteral("Another Kest process owns this event; close it before editing or saving")
                    : QStringLiteral("Could not lock event recovery; the event is protected from writes");
}

} // namespace kest::qtquick
