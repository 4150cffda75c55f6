import QtQuick
import QtQuick.Layouts

/// A button in the header of one of the operator's panels. A click leaves the keyboard where it was, or the next Space
/// would press the button again.
OperatorButton {
    property real baseWidth: 0 ///< before the operator's own scale; 0 for as wide as the label

    Layout.preferredWidth: baseWidth > 0 ? Math.round(baseWidth * operatorState.interfaceControlWidthScale) : implicitWidth
    Layout.preferredHeight: operatorState.interfaceControlHeight
    focusPolicy: Qt.TabFocus
    font.pixelSize: operatorState.interfacePanelControlFontSize - 1
}
