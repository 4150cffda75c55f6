#pragma once
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// What the settings decide about the first moments of a run.

/// The tool windows that can open by themselves, in the order in which they do.
QStringList startupWindowNames();
bool isKnownStartupWindow(const QString &name);
/// The known windows that the map names, each with yes or no.
QVariantMap normalizeStartupOpenWindows(const QVariantMap &windows);
bool isStartupOpenWindowEnabled(const QVariantMap &windows, const QString &name);

struct StartupMediaIndexPlan
{
    bool run = false;
    QString message; ///< Why not, when the DJ should know.
};
StartupMediaIndexPlan startupMediaIndexPlan(bool hasMediaFolder, bool restorePending, bool skipStartupMediaIndex,
                                            bool indexExists);

/// Whether a DJ must choose a profile before the run begins.
bool startupFlagsAllow(bool profileSecurityLocked, bool showProfileChooserAtStartup);
/// Whether that choice is still open once the setting has changed. Switching the chooser on never asks in a running
/// session; switching it off releases the choice, unless the profiles are locked.
bool profileChooserRequiredAtStartup(bool required, bool profileSecurityLocked, bool showProfileChooserAtStartup);

} // namespace kest::qtquick
