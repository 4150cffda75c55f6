#include "settings/ShellLayout.h"

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

void ShellLayout::setFraction(double &setting, double value)
{
    const double fraction = std::clamp(std::isfinite(value) ? value : setting, 0.05, 0.8);
    if (std::abs(fraction - setting) < 0.0001)
        return;
    setting = fraction;
    Q_EMIT m_notify.shellLayoutChanged();
}

void ShellLayout::setMainSingerColumnFraction(double value)
{
    setFraction(settings.mainSingerColumnFraction, value);
}

void ShellLayout::setMainQueueColumnFraction(double value)
{
    setFraction(settings.mainQueueColumnFraction, value);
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

void ShellLayout::persistShellLayout()
{
    saveSoon();
}

void ShellLayout::resetShellLayout()
{
    settings = {};
    persistShellLayout();
    say(u"Reset app layout"_s);
    Q_EMIT m_notify.shellLayoutChanged();
    Q_EMIT m_notify.changed();
}

} // namespace kest::qtquick
