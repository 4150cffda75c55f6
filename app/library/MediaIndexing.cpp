#include "library/MediaIndexing.h"

namespace kest::qtquick {

void MediaIndexing::setFullMediaRefreshAtStartup(bool value)
{
    change(settings.fullMediaRefreshAtStartup, value, &OperatorSignals::changed);
}

void MediaIndexing::setSkipStartupMediaIndex(bool value)
{
    change(settings.skipStartupMediaIndex, value, &OperatorSignals::changed);
}

void MediaIndexing::rebuildMediaIndex(const QString &, bool) {}

void MediaIndexing::readSongCount() {}

} // namespace kest::qtquick
