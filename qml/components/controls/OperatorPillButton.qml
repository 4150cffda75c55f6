import QtQuick
import QtQuick.Controls.Basic

/// A pill in a row of choices. A click toggles `checked` by itself: an owner that binds it has to bind it again in
/// `onClicked`. Holding the chosen pill can show a preview.
Button {
    id: pill

    property bool holdPreviewEnabled: false
    property string helpText: ""

    signal holdStarted()
    signal holdEnded()

    checkable: true
    implicitHeight: 30
    leftPadding: 12
    rightPadding: 12
    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.smallPixelSize

    Accessible.name: (helpText || text) + (checked ? ", selected" : "")
    ToolTip.delay: 700
    ToolTip.text: helpText || text
    ToolTip.visible: hovered && ToolTip.text.length > 0

    onPressedChanged: {
        if (pressed && checked && holdPreviewEnabled) {
            holdTimer.restart()
        } else {
            holdTimer.stop()
            holdEnded()
        }
    }

    Timer {
        id: holdTimer

        interval: 420
        onTriggered: pill.holdStarted()
    }

    contentItem: ThemeText {
        text: pill.text
        font: pill.font
        color: operatorState.surfaceTextColor(pill.checked ? operatorState.selectionColor : operatorState.raisedColor)
        opacity: pill.enabled ? 1 : 0.62
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
    background: OperatorSurface {
        tone: pill.checked ? "selection" : "raised"
        selected: pill.checked
        active: pill.hovered
        pressed: pill.down
        focusRing: pill.activeFocus
        bottomIndicator: pill.checked
        cornerRadius: pill.height / 2
    }
}
