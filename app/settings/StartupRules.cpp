#include "settings/StartupRules.h"

#include "base/Literals.h"

namespace kest::qtquick {

QStringList startupWindowNames()
{
    static const QStringList names{u"library"_s,  u"music"_s,       u"soundboard"_s,   u"equalizer"_s,
                                   u"profiles"_s, u"remoteQueue"_s, u"manageSingers"_s};
    return names;
}

bool isKnownStartupWindow(const QString &name)
{
    return startupWindowNames().contains(name);
}

QVariantMap normalizeStartupOpenWindows(const QVariantMap &windows)
{
    QVariantMap known;
    for (auto window = windows.cbegin(); window != windows.cend(); ++window) {
        if (isKnownStartupWindow(window.key()))
            known.insert(window.key(), window->toBool());
    }
    return known;
}

bool isStartupOpenWindowEnabled(const QVariantMap &windows, const QString &name)
{
    return isKnownStartupWindow(name) && windows.value(name).toBool();
}

StartupMediaIndexPlan startupMediaIndexPlan(bool hasMediaFolder, bool restorePending, bool skipStartupMediaIndex,
                                            bool indexExists)
{
    if (!hasMediaFolder || restorePending)
        return {};
    if (skipStartupMediaIndex && !indexExists)
        return {false, u"Startup media indexing skipped"_s};
    return {true, {}};
}

bool startupFlagsAllow(bool profileSecurityLocked, bool showProfileChooserAtStartup)
{
    return profileSecurityLocked || showProfileChooserAtStartup;
}

bool profileChooserRequiredAtStartup(bool required, bool profileSecurityLocked, bool showProfileChooserAtStartup)
{
    return required && (showProfileChooserAtStartup || profileSecurityLocked);
}

} // namespace kest::qtquick
