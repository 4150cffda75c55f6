#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

/// The rows whose values in the native store are of another type than they should be. When there are any, a copy of the
/// store's file is kept and those values are taken out, so that they count as missing: read as they are, a garbled
/// switch would be on or off by chance, and a garbled number 0.
std::vector<const SettingRow *> takeOutMistypedValues(QSettings &store, const SettingsTable &rows);

/// The portable document as it may be applied. When a member that the rows know has another type than they would
/// write, a copy of the file is kept, and the present setting stands in its place.
QJsonObject withoutMistypedMembers(const QJsonObject &document, const QString &path, const SettingsTable &rows);

} // namespace kest::qtquick
