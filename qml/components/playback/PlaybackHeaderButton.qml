import QtQuick
import QtQuick.Layouts

/// A button of the playback panel's header and of its window, sized by the operator's own control size.
PanelHeaderButton {
    readonly property int fullWidth: Math.round(baseWidth * operatorState.interfaceControlWidthScale)

    baseWidth: 34
    // Large controls in a narrow column share what room there is, and their words shrink a little before they are cut.
    fitText: true
    Layout.fillWidth: true
    Layout.minimumWidth: Math.min(fullWidth, Math.max(24, Math.ceil(0.8 * implicitContentWidth) + leftPadding + rightPadding))
    Layout.maximumWidth: fullWidth
    font.pixelSize: operatorState.interfacePanelControlFontSize
}
