#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// Widths and folds of the panels.
class ShellLayout : public Feature
{
public:
    using Feature::Feature;

    double mainSingerColumnFraction() const { return settings.mainSingerColumnFraction; }
    /// A splitter that is dragged sets a fraction many times; persistShellLayout saves it when it is released.
    void setMainSingerColumnFraction(double value);
    double mainQueueColumnFraction() const { return settings.mainQueueColumnFraction; }
    void setMainQueueColumnFraction(double value);
    bool karaokePanelCollapsed() const { return settings.karaokePanelCollapsed; }
    void setKaraokePanelCollapsed(bool value);
    bool fillerPanelCollapsed() const { return settings.fillerPanelCollapsed; }
    void setFillerPanelCollapsed(bool value);
    bool utilityPanelCollapsed() const { return settings.utilityPanelCollapsed; }
    void setUtilityPanelCollapsed(bool value);

    void persistShellLayout();
    void resetShellLayout();

    /// What stays between nights.
    struct Settings
    {
        double mainSingerColumnFraction = 0.36;
        double mainQueueColumnFraction = 0.22;
        bool karaokePanelCollapsed = false;
        bool fillerPanelCollapsed = false;
        bool utilityPanelCollapsed = false;
    } settings;

private:
    void setFraction(double &setting, double value);
};

} // namespace kest::qtquick
