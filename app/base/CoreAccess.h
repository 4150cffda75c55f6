#pragma once
#include "base/EventReader.h"

#include <QString>

namespace kest::qtquick {

/// Small reads of the event that several features share. Ids are positive; a position is -1 when there is none.

int singerRotationIndex(kest_core *core, int singerId);
QString singerNameForId(kest_core *core, int singerId);
int queueIndexForEntryId(kest_core *core, int queueEntryId);
int firstQueueEntryIdForSinger(kest_core *core, int singerId);

} // namespace kest::qtquick
