import QtQuick
import QtQuick.Controls.Basic

Menu {
    id: root

    property int contextFontSize: Math.round(operatorState.applicationFontSize * 1.2)
    property int contextHorizontalPadding: 18
    property int contextVerticalPadding: 9

    background: Rectangle {
        color: operatorState.raisedColor
        border.color: operatorState.borderColor
        radius: 6
    }
    delegate: MenuItem {
        id: menuItem

        readonly property color highlightTextColor: operatorState.surfaceTextColor(operatorState.accentColor)

        implicitWidth: Math.max(190, implicitContentWidth + leftPadding + rightPadding)
        implicitHeight: Math.max(38, implicitContentHeight + topPadding + bottomPadding)
        leftPadding: root.contextHorizontalPadding
        rightPadding: root.contextHorizontalPadding
        topPadding: root.contextVerticalPadding
        bottomPadding: root.contextVerticalPadding

        contentItem: ThemeText {
            text: menuItem.text
            color: !menuItem.enabled ? operatorState.textSecondaryColor
                 : menuItem.highlighted ? menuItem.highlightTextColor : operatorState.textPrimaryColor
            opacity: menuItem.enabled ? 1 : 0.48
            font.pixelSize: root.contextFontSize
            font.bold: menuItem.highlighted
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        background: Rectangle {
            color: menuItem.highlighted ? operatorState.accentColor : "transparent"
            border.width: menuItem.highlighted ? 1 : 0
            border.color: menuItem.highlighted ? menuItem.highlightTextColor : "transparent"
            radius: 4
        }
    }
}
