import QtQuick

/// Shows what is stored, also after a click that was refused.
OperatorCheckBox {
    required property bool stored

    signal committed(bool checked)

    checked: stored
    padding: 3
    font.pixelSize: KestThemeLibrary.labelPixelSize
    onToggled: {
        committed(checked)
        checked = Qt.binding(() => stored)
    }
}
