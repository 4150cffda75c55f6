#pragma once
#include "selftest/WindowPictures.h"

class QQuickItem;
class QQuickWindow;

namespace kest::qtquick {

class KestQtQuickApp;

/// The operator's window as somebody in front of it sees and touches it, while sound and lyrics run on.
class OperatorView
{
public:
    explicit OperatorView(const KestQtQuickApp &app) : m_app(app) {}

    /// Null while none is loaded.
    QQuickWindow *window() const;
    /// The first of that name that is on screen and taller than that; several layouts hold items of one name.
    QQuickItem *shownItem(const QString &name, double tallerThan = 0) const;
    /// False when no such item is on screen.
    bool doubleClickNamedItem(const QString &name) const;
    /// The lyrics as the windows get them; null while there are none.
    QImage grabCdgFrame() const;

    /// A picture of the window, null without one.
    QImage takePicture(const QString &path) { return m_pictures.take(window(), path); }
    void waitForPictures() { m_pictures.waitUntilSaved(); }

private:
    const KestQtQuickApp &m_app;
    WindowPictures m_pictures;
};

} // namespace kest::qtquick
