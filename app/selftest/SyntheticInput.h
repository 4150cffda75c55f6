#pragma once
#include <QEvent>
#include <QPointF>
#include <QString>

class QWindow;

namespace kest::qtquick {

/// Mouse and keyboard as the desktop would deliver them, handled before these functions return. Points are in the
/// window's own coordinates.

void sendMouse(QWindow &window, QEvent::Type type, QPointF point, quint64 timestamp = 0,
               Qt::MouseButton pressed = Qt::LeftButton);
void clickAt(QWindow &window, QPointF point, Qt::MouseButton button = Qt::LeftButton);
void pressKey(QWindow &window, int key, const QString &text, Qt::KeyboardModifiers modifiers);

} // namespace kest::qtquick
