#include "library/FilenameCache.h"

namespace kest::qtquick {

void FilenameCache::setCommonSearchCacheWordLimit(int value)
{
    change(settings.commonSearchCacheWordLimit, value, &OperatorSignals::changed);
}

void FilenameCache::rebuildCommonSearchCache() {}

} // namespace kest::qtquick
