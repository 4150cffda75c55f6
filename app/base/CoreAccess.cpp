#include "base/CoreAccess.h"

#include "base/Literals.h"

namespace kest::qtquick {

int singerRotationIndex(kest_core *core, int singerId)
{
    const int count = singerId > 0 ? kest_core_singer_count(core) : 0;
    for (int index = 0; index < count; ++index) {
        if (kest_core_singer_id(core, index) == singerId)
            return index;
    }
    return -1;
}

QString singerNameForId(kest_core *core, int singerId)
{
    const int index = singerRotationIndex(core, singerId);
    return index < 0 ? u"the selected singer"_s : coreText(kest_core_singer_name(core, index));
}

int queueIndexForEntryId(kest_core *core, int queueEntryId)
{
    const int count = queueEntryId > 0 ? kest_core_queue_count(core) : 0;
    for (int index = 0; index < count; ++index) {
        if (kest_core_queue_id(core, index) == queueEntryId)
            return index;
    }
    return -1;
}

int firstQueueEntryIdForSinger(kest_core *core, int singerId)
{
    const int count = singerId > 0 ? kest_core_queue_count(core) : 0;
    for (int index = 0; index < count; ++index) {
        if (kest_core_queue_singer_id(core, index) == singerId)
            return kest_core_queue_id(core, index);
    }
    return 0;
}

} // namespace kest::qtquick
