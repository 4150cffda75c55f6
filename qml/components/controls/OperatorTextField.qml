import QtQuick
import QtQuick.Controls.Basic

TextField {
    id: field

    property string helpText: ""
    readonly property color inputSurfaceColor: KestThemeLibrary.luna ? operatorState.raisedColor : operatorState.sunkenSurfaceColor
    readonly property color inputTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, inputSurfaceColor)
    readonly property color inputPlaceholderTextColor: operatorState.contrastColor(operatorState.textSecondaryColor, inputSurfaceColor)
    readonly property color inputSelectedTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, selectionColor)
    readonly property color inputBorderColor: operatorState.contrastColor(activeFocus ? operatorState.accentColor
                                                                                      : operatorState.borderColor, inputSurfaceColor, 3.05)

    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.labelPixelSize
    color: inputTextColor
    placeholderTextColor: inputPlaceholderTextColor
    selectionColor: operatorState.selectionColor
    selectedTextColor: inputSelectedTextColor
    leftPadding: 8
    rightPadding: 8

    opacity: enabled ? 1 : 0.62
    Accessible.name: helpText || placeholderText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered && helpText.length > 0

    background: Rectangle {
        implicitWidth: 120
        implicitHeight: 34
        radius: KestThemeLibrary.luna ? 2 : 5
        color: field.inputSurfaceColor
        border.width: field.activeFocus ? 2 : 1
        border.color: field.inputBorderColor
    }
}
