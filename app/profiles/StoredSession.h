#pragma once
#include "kest_core.h"

#include <QJsonObject>

namespace kest::qtquick {

/// Puts a venue's saved session in the place of the core's event. An entry that cannot be used is left out and harms no
/// other. Every singer gets a new id; the answer is that of the stored singer with the given one, or 0.
int restoreStoredSession(kest_core *core, const QJsonObject &session, int selectedSingerId);

} // namespace kest::qtquick
