#pragma once
#include <QString>

namespace kest::qtquick {

class KestQtQuickApp;
struct StartupOptions;

struct ShownSurface
{
    QString title;
    bool opened = true;
};
/// Opens the window, drawer or menu that the command line names.
ShownSurface showStartupSurface(KestQtQuickApp &app, const StartupOptions &options);

} // namespace kest::qtquick
