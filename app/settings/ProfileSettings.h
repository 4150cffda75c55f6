#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The DJs' profiles and venues, and which of them is in use.
SettingsTable profileSettings(Features &features);

/// Opens the profiles' passwords once their list is read. A store that stays shut empties the list, because nobody
/// could tell whose profile needs which password; the stored list then waits under another name for the store's return.
void openProfileSecurity(Features &features, QSettings &store);
/// Writes the passwords. Hashes of earlier versions leave the list only once they are safe there.
bool saveProfileSecurity(Features &features);

} // namespace kest::qtquick
