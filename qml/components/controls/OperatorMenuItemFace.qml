import QtQuick
import QtQuick.Controls.Basic

Rectangle {
    required property MenuItem item

    radius: 4
    color: item.highlighted ? operatorState.accentColor : "transparent"
    border.width: item.highlighted ? 1 : 0
    border.color: operatorState.surfaceTextColor(operatorState.accentColor)
}
