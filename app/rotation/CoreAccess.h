#pragma once
#include "kest_core.h"

#include <QString>

namespace kest::qtquick {

/// Small reads of the event that several features share. Ids are positive; a position is -1 when there is none.

inline QString coreText(const char *text)
{
    return QString::fromUtf8(text ? text : "");
}

int singerRotationIndex(kest_core *core, int singerId);
QString singerNameForId(kest_core *core, int singerId);
int queueIndexForEntryId(kest_core *core, int queueEntryId);
int firstQueueEntryIdForSinger(kest_core *core, int singerId);

} // namespace kest::qtquick
