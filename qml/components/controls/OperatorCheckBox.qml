import QtQuick
import QtQuick.Controls.Basic

CheckBox {
    id: control

    property color foregroundColor: operatorState.textPrimaryColor
    property string helpText: ""

    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.basePixelSize
    spacing: 8

    Accessible.name: helpText || text
    ToolTip.delay: 700
    ToolTip.text: helpText || text
    ToolTip.visible: hovered && ToolTip.text.length > 0

    indicator: OperatorSurface {
        implicitWidth: 20
        implicitHeight: 20
        x: control.leftPadding
        y: (control.height - height) / 2
        tone: control.checked ? "selection" : "sunken"
        selected: control.checked
        active: control.hovered
        pressed: control.down
        focusRing: control.activeFocus
        cornerRadius: 4
        drawTrim: control.checked || control.activeFocus || control.hovered

        ThemeText {
            anchors.centerIn: parent
            text: control.checkState === Qt.PartiallyChecked ? "−" : "✓"
            visible: control.checkState !== Qt.Unchecked
            font.pixelSize: KestThemeLibrary.scaled(16)
            color: operatorState.surfaceTextColor(control.checked ? operatorState.selectionColor : operatorState.sunkenSurfaceColor)
        }
    }
    contentItem: ThemeText {
        leftPadding: control.indicator.width + control.spacing
        text: control.text
        font: control.font
        color: control.foregroundColor
        opacity: control.enabled ? 1 : 0.62
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
}
