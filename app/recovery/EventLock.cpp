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

/// One process at a time, or the slower one would remove the lock that the quicker one has just made. The guard has
/// the name of the one under which Qt removes a dead owner's lock.
bool removeIfNeverSigned(QLockFile &lock)
{
    if (!wasNeverSigned(lock))
        return false;
    QLockFile guard(lock.fileName() + QStringLiteral(".rmlock"));
    return guard.tryLock(0) && wasNeverSigned(lock) && lock.removeStaleLockFile();
}

} // namespace

EventLock::EventLock(const QString &recoveryFile) : m_file(recoveryFile + QStringLiteral(".lock"))
{
    if (!QFileInfo(recoveryFile).absoluteDir().mkpath(QStringLiteral("."))) {
        m_refusal = QStringLiteral("Could not create the event recovery folder");
        return;
    }
    m_file.setStaleLockTime(0);
    if (m_file.tryLock(0) || (removeIfNeverSigned(m_file) && m_file.tryLock(0)))
        return;
    m_refusal = m_file.error() == QLockFile::LockFailedError
                    ? QStringLiteral("Another Kest process owns this event; close it before editing or saving")
                    : QStringLiteral("Could not lock event recovery; the event is protected from writes");
}

} // namespace kest::qtquick
