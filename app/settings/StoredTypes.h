#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

/// The rows whose values in the native store are of another type than they should be. When there are any, a copy of the
/// store's file is kept and those values are taken out, so that they count as missing: read as they are, a garbled
/// switch would be on or off by chance, and a garbled number 0.
std::vector<const SettingRow *> takeOutMistypedValues(QSettings &store, const SettingsTable &rows);

/// Whether the members of the portable document that the rows know have the types that the rows would write.
bool hasTypesOfRows(const QJsonObject &document, const SettingsTable &rows);

} // namespace kest::qtquick
