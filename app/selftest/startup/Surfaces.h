#pragma once
#include <QString>

#include <span>

namespace kest::qtquick {

class KestQtQuickApp;
struct StartupOptions;

/// A window, drawer or menu that the command line can open by name.
struct Surface
{
    enum class Owner { State, Window };
    const char *name;
    const char *title; ///< Of its own window; empty when it lies in the operator's.
    const char *show;  ///< An operation of the operator state; without one, `flag` is set.
    const char *flag;  ///< The property that says it is open.
    Owner owner = Owner::State;
    const char *settingsTab = nullptr;
};
std::span<const Surface> surfaces();

struct ShownSurface
{
    QString title;
    bool opened = true;
};
ShownSurface showStartupSurface(KestQtQuickApp &app, const StartupOptions &options);

} // namespace kest::qtquick
