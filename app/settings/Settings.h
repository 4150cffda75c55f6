#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Saves what the DJ chose, and reads it back at the start.
class Settings : public Feature
{
public:
    using Feature::Feature;

    /// Reads every stored setting into the features. Runs before they start.
    void load();
    /// Saves 350 ms after the last change.
    void saveSoon();
    void saveSettings();
    void flushControlSettings();
};

} // namespace kest::qtquick
