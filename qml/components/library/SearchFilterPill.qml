import QtQuick
import QtQuick.Controls.Basic

/// A filter of the song search; each click takes the next of its choices.
Button {
    id: pill

    required property int leastWidth
    property string label: ""
    property string helpText: "Change search filter: " + label

    signal rotated()

    text: label
    focusPolicy: Qt.TabFocus // the words are typed on
    implicitWidth: Math.max(leastWidth, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: KestThemeLibrary.scaled(30)
    leftPadding: 13
    rightPadding: 13
    font { family: KestThemeLibrary.bodyFont; pixelSize: KestThemeLibrary.scaled(12) }
    Accessible.name: helpText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered
    onClicked: rotated()

    contentItem: ThemeText {
        text: pill.text
        font: pill.font
        color: operatorState.surfaceTextColor(pill.down ? operatorState.selectionColor : operatorState.raisedColor)
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
    background: Rectangle {
        radius: height / 2
        color: pill.down ? operatorState.selectionColor
             : pill.hovered ? Qt.lighter(operatorState.raisedColor, 1.08) : operatorState.raisedColor
        border.width: pill.activeFocus ? 2 : 1
        border.color: pill.activeFocus || pill.hovered ? operatorState.accentColor : operatorState.borderColor
    }
}
