#include "shell/KestQtQuickLayoutModel.h"

#include <QScreen>
#include <QWindow>

namespace kest::qtquick {

void KestQtQuickLayoutModel::fitDialogToScreen(QObject *dialog) const
{
    auto *window = qobject_cast<QWindow *>(dialog);
    if (!window || !window->screen())
        return;
    constexpr int margin = 20;
    const QRect area = window->screen()->availableGeometry().adjusted(margin, margin, -margin, -margin);
    const QMargins frame = window->frameMargins();
    const QSize client = area.size() - QSize(frame.left() + frame.right(), frame.top() + frame.bottom());
    window->setMinimumSize(window->minimumSize().boundedTo(client));
    window->resize(client);
    window->setFramePosition(area.topLeft());
}

} // namespace kest::qtquick
