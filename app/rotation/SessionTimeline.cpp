#include "rotation/SessionTimeline.h"

namespace kest::qtquick {

void SessionTimeline::undo() {}

void SessionTimeline::redo() {}

} // namespace kest::qtquick
