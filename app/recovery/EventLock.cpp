#include "recovery/EventLock.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>

namespace kest::qtquick {

namespace {

/// The power failed between making the file and naming its owner in it, so no owner can be found dead. A process that
/// is doing just that at this moment is given time.
bool wasNeverSigned(const QLockFile &lock)
{
    const QFileInfo file(lock.fileName());
    return file.isFile() && file.size() == 0 && qAbs(file.lastModified().secsTo(QDateTime::currentDateTime())) >= 2;
}

} // namespace

EventLock::EventLock(const QString &recoveryFile) : m_file(recoveryFile + QStringLiteral(".lock"))
{
    if (!QFileInfo(recoveryFile).absoluteDir().mkpath(QStringLiteral("."))) {
        m_refusal = QStringLiteral("Could not create the event recovery folder");
        return;
    }
    m_file.setStaleLockTime(0);
    if (m_file.tryLock(0) || (wasNeverSigned(m_file) && m_file.removeStaleLockFile() && m_file.tryLock(0)))
        return;
    m_refusal = m_file.error() == QLockFile::LockFailedError
                    ? QStringLiteral("Another Kest process owns this event; close it before editing or saving")
                    : QStringLiteral("Could not lock event recovery; the event is protected from writes");
}

} // namespace kest::qtquick
