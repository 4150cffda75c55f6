#include "selftest/SyntheticInput.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointingDevice>
#include <QWindow>

namespace kest::qtquick {

void sendMouse(QWindow &window, QEvent::Type type, QPointF point, quint64 timestamp, Qt::MouseButton pressed)
{
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : pressed;
    const Qt::MouseButtons held = type == QEvent::MouseButtonRelease ? Qt::NoButton : pressed;
    QMouseEvent event(type, point, point, window.mapToGlobal(point.toPoint()), button, held, Qt::NoModifier,
                      QPointingDevice::primaryPointingDevice());
    event.setTimestamp(timestamp);
    QCoreApplication::sendEvent(&window, &event);
}

void clickAt(QWindow &window, QPointF point, Qt::MouseButton button)
{
    sendMouse(window, QEvent::MouseButtonPress, point, 0, button);
    sendMouse(window, QEvent::MouseButtonRelease, point, 0, button);
}

void pressKey(QWindow &window, int key, const QString &text, Qt::KeyboardModifiers modifiers)
{
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent event(type, key, modifiers, text);
        QCoreApplication::sendEvent(&window, &event);
    }
}

} // namespace kest::qtquick
