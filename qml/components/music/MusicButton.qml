import QtQuick

/// A button of the Music controls. Like those of a panel's header, it leaves the keyboard where it was.
PanelHeaderButton {
    baseWidth: 42
    font.pixelSize: operatorState.interfacePanelControlFontSize
    commandLabelMode: "icon"
}
