#include "recovery/EventLock.h"

#include "base/Literals.h"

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
    QLockFile guard(lock.fileName() + u".rmlock"_s);
    return guard.tryLock(0) && wasNeverSigned(lock) && lock.removeStaleLockFile();
}

} // namespace

EventLock::EventLock(const QString &recoveryFile) : m_file(recoveryFile + u".lock"_s)
{
    if (!QFileInfo(recoveryFile).absoluteDir().mkpath(u"."_s)) {
        m_refusal = u"Could not create the event recovery folder"_s;
        return;
    }
    m_file.setStaleLockTime(0);
    if (m_file.tryLock(0) || (removeIfNeverSigned(m_file) && m_file.tryLock(0)))
        return;
    m_refusal = m_file.error() == QLockFile::LockFailedError
                    ? u"Another Kest process owns this event; close it before editing or saving"_s
                    : u"Could not lock event recovery; the event is protected from writes"_s;
}

} // namespace kest::qtquick
