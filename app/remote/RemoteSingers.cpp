#include "remote/RemoteSingers.h"

namespace kest::qtquick {

void RemoteSingers::showRemoteSingerManagement() {}

void RemoteSingers::showRemoteSingerManagementForSinger(const QString &) {}

void RemoteSingers::clearRemoteSingerManagementFocus() {}

void RemoteSingers::hideRemoteSingerManagement() {}

void RemoteSingers::resetRemoteSingerCode(int, const QString &, const QString &) {}

void RemoteSingers::setRemoteSingerVenueRegular(int, bool) {}

void RemoteSingers::setRemoteSingerTags(int, const QString &) {}

void RemoteSingers::deleteRemoteSinger(int) {}

bool RemoteSingers::registerRotationSingersForRemote()
{
    return true;
}

void RemoteSingers::registerSinger(const QString &) {}

} // namespace kest::qtquick
