#include "selftest/playback/OperatorView.h"

#include "selftest/SyntheticInput.h"
#include "shell/KestQtQuickApp.h"

#include <QQuickImageProvider>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

/// Passes over whatever is hidden, so that it can be asked on every tick without holding up the lyrics.
QQuickItem *findShown(QQuickItem *item, const QString &name, double tallerThan)
{
    if (!item->isVisible())
        return nullptr;
    if (item->objectName() == name && item->width() > 0 && item->height() > tallerThan)
        return item;
    for (QQuickItem *child : item->childItems()) {
        if (QQuickItem *found = findShown(child, name, tallerThan))
            return found;
    }
    return nullptr;
}

} // namespace

QQuickWindow *OperatorView::window() const
{
    return qobject_cast<QQuickWindow *>(m_app.operatorWindow());
}

QQuickItem *OperatorView::shownItem(const QString &name, double tallerThan) const
{
    return window() && window()->isVisible() ? findShown(window()->contentItem(), name, tallerThan) : nullptr;
}

bool OperatorView::doubleClickNamedItem(const QString &name) const
{
    const QQuickItem *item = shownItem(name);
    if (!item)
        return false;
    const QPointF centre = item->mapToScene(item->boundingRect().center());
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseButtonPress,
                                    QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease})
        sendMouse(*window(), type, centre);
    return true;
}

QImage OperatorView::grabCdgFrame() const
{
    const QQmlEngine *engine = qmlEngine(m_app.operatorWindow());
    auto *provider = engine ? qobject_cast<QQuickImageProvider *>(engine->imageProvider(u"kest-cdg"_s)) : nullptr;
    QSize size;
    return provider ? provider->requestImage(u"live"_s, &size, {}) : QImage();
}

} // namespace kest::qtquick
