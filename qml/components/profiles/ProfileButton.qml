import QtQuick
import QtQuick.Layouts

/// Grows beyond its usual width when a large font needs that.
OperatorButton {
    property int usualWidth: 104

    width: Math.max(usualWidth, implicitWidth)
    Layout.preferredWidth: Math.max(usualWidth, implicitWidth)
    outlined: true
}
