import QtQuick

/// A text field that grows with its text.
OperatorTextField {
    required property AuditLook look

    implicitHeight: Math.max(42, font.pixelSize * 1.2 + 14)
    font.pixelSize: look.adminControlFontSize
    activeFocusOnTab: true
    selectByMouse: true
}
