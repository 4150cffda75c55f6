#include "hotkeys/ActionKeys.h"

namespace kest::qtquick {

QStringList ActionKeys::functionKeyCalibrationChoices()
{
    return {};
}

void ActionKeys::assignActionKeyAlias(const QString &, bool) {}

void ActionKeys::dismissActionKeyCalibration() {}

void ActionKeys::startActionKeyLearning() {}

void ActionKeys::cancelActionKeyLearning() {}

void ActionKeys::clearActionKeyAliases() {}

} // namespace kest::qtquick
