import QtQuick
import QtQuick.Controls.Basic

TextArea {
    id: field

    property string helpText: ""
    readonly property color inputSurfaceColor: operatorState.sunkenSurfaceColor
    readonly property color inputTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, inputSurfaceColor)
    readonly property color inputPlaceholderTextColor: operatorState.contrastColor(operatorState.textSecondaryColor, inputSurfaceColor)
    readonly property color inputSelectedTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, selectionColor)
    readonly property color inputBorderColor: operatorState.contrastColor(activeFocus ? operatorState.accentColor
                                                                                      : operatorState.borderColor, inputSurfaceColor, 3.05)

    textFormat: TextEdit.PlainText
    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.basePixelSize
    color: inputTextColor
    placeholderTextColor: inputPlaceholderTextColor
    selectionColor: operatorState.selectionColor
    selectedTextColor: inputSelectedTextColor

    opacity: enabled ? 1 : 0.62
    Accessible.name: helpText || placeholderText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered && helpText.length > 0

    // Or the keyboard would never get past it.
    Keys.onTabPressed: nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)

    background: Rectangle {
        radius: 5
        color: field.inputSurfaceColor
        border.width: field.activeFocus ? 2 : 1
        border.color: field.inputBorderColor
    }
}
