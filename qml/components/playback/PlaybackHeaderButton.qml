import QtQuick
import QtQuick.Layouts

/// A button of the playback panel's header and of its window, sized by the operator's own control size.
OperatorButton {
    property int baseWidth: 34
    readonly property int fullWidth: Math.round(baseWidth * operatorState.interfaceControlWidthScale)

    // Large controls in a narrow column share what room there is.
    Layout.fillWidth: true
    Layout.minimumWidth: 24
    Layout.preferredWidth: fullWidth
    Layout.maximumWidth: fullWidth
    Layout.preferredHeight: operatorState.interfaceControlHeight
    font.pixelSize: operatorState.interfacePanelControlFontSize
}
