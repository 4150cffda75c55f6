#include "platform/SettingsLock.h"

#include "base/Literals.h"

#include <QFileInfo>
#include <QLockFile>

namespace kest::qtquick {

bool freeSettingsLock(const QString &settingsFile)
{
    const QString path = settingsFile + u".lock"_s;
    const auto stands = [&path] {
        const QFileInfo file(path);
        return file.exists() || file.isSymLink();
    };
    if (!stands())
        return true;
    QLockFile lock(path);
    lock.setStaleLockTime(2s); // a save takes milliseconds
    if (lock.tryLock(3s))
        lock.unlock();
    return !stands();
}

} // namespace kest::qtquick
