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

void ShellLayout::setCollapsed(bool &setting, bool value)
{
    if (setting == value)
        return;
    setting = value;
    persistShellLayout();
    Q_EMIT m_notify.shellLayoutChanged();
}

void ShellLayout::setKaraokePanelCollapsed(bool value)
{
    setCollapsed(settings.karaokePanelCollapsed, value);
}

void ShellLayout::setFillerPanelCollapsed(bool value)
{
    setCollapsed(settings.fillerPanelCollapsed, value);
}

void ShellLayout::setUtilityPanelCollapsed(bool value)
{
    setCollapsed(settings.utilityPanelCollapsed, value);
}

void ShellLayout::persistShellLayout()
{
    saveNow();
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
