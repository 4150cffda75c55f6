#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The DJs' profiles and venues, and which of them is in use.
SettingsTable profileSettings(Features &features);

/// Opens the profiles' passwords once their list is read. Profiles whose passwords are lost stay shut until the store
/// knows them again.
void openProfileSecurity(Features &features, QSettings &store);
/// Writes the passwords. Hashes of earlier versions leave the list only once they are safe there.
bool saveProfileSecurity(Features &features);

} // namespace kest::qtquick
