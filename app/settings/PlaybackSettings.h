#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// How songs play, how the DJ works with the rotation, the output device and the equalizers.
SettingsTable playbackSettings(Features &features);

/// Takes over the numbers of a stored list of band gains; bands without one keep theirs.
void overlayEqualizerGains(const QJsonObject &section, const QString &key, QVariantList &gains);

} // namespace kest::qtquick
