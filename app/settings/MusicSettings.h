#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The background music: playlists, decks, volumes and fades.
SettingsTable musicSettings(Features &features);

} // namespace kest::qtquick
