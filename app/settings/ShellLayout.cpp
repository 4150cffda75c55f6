#include "settings/ShellLayout.h"

namespace kest::qtquick {

void ShellLayout::setMainSingerColumnFraction(double value)
{
    change(settings.mainSingerColumnFraction, value, &OperatorSignals::shellLayoutChanged);
}

void ShellLayout::setMainQueueColumnFraction(double value)
{
    change(settings.mainQueueColumnFraction, value, &OperatorSignals::shellLayoutChanged);
}

void ShellLayout::setKaraokePanelCollapsed(bool value)
{
    change(settings.karaokePanelCollapsed, value, &OperatorSignals::shellLayoutChanged);
}

void ShellLayout::setFillerPanelCollapsed(bool value)
{
    change(settings.fillerPanelCollapsed, value, &OperatorSignals::shellLayoutChanged);
}

void ShellLayout::setUtilityPanelCollapsed(bool value)
{
    change(settings.utilityPanelCollapsed, value, &OperatorSignals::shellLayoutChanged);
}

void ShellLayout::persistShellLayout() {}

void ShellLayout::resetShellLayout() {}

} // namespace kest::qtquick
