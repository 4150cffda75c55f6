import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

Control {
    id: navButton

    required property int tabIndex
    required property string title
    required property string tags
    property int matchCount: 0
    property bool checked: false
    property bool highlighted: false

    signal clicked()

    function choose() {
        forceActiveFocus(Qt.TabFocusReason)
        clicked()
    }

    implicitHeight: 38
    leftPadding: 12
    rightPadding: 8
    focusPolicy: Qt.StrongFocus

    Accessible.role: Accessible.Button
    Accessible.name: "Show " + title + " settings"
    Accessible.description: tags
    Accessible.onPressAction: clicked()
    ToolTip.delay: 700
    ToolTip.text: tags
    ToolTip.visible: clickArea.containsMouse && !checked // or it would cover the pane that was just asked for
    Keys.onSpacePressed: clicked()
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    contentItem: RowLayout {
        SettingsText {
            Layout.fillWidth: true
            text: navButton.title
            secondary: !navButton.checked && !navButton.highlighted
            font.bold: navButton.checked
            elide: Text.ElideRight
        }
        Rectangle {
            implicitWidth: Math.max(24, count.implicitWidth + 12)
            implicitHeight: 22
            radius: 11
            visible: navButton.matchCount > 0
            color: operatorState.chromeTrimColor

            ThemeText {
                id: count

                anchors.centerIn: parent
                text: navButton.matchCount
                color: operatorState.contrastColor(operatorState.canvasColor, operatorState.chromeTrimColor)
                font { bold: true; pixelSize: KestThemeLibrary.captionPixelSize }
            }
        }
    }
    background: Rectangle {
        radius: 6
        color: navButton.checked ? operatorState.selectionColor
             : navButton.highlighted ? Qt.tint(operatorState.surfaceColor, Qt.alpha(operatorState.chromeTrimColor, 0.28)) : "transparent"
        border.width: navButton.visualFocus ? 2 : navButton.highlighted && !navButton.checked ? 1 : 0
        border.color: navButton.visualFocus ? KestThemeLibrary.focusColor : operatorState.chromeTrimColor

        Rectangle {
            anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
            width: 3
            visible: navButton.checked
            color: operatorState.chromeTrimColor
        }
    }

    MouseArea {
        id: clickArea

        anchors.fill: parent
        hoverEnabled: true
        onClicked: {
            navButton.forceActiveFocus(Qt.MouseFocusReason)
            navButton.clicked()
        }
    }
}
