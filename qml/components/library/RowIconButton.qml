import QtQuick

/// The small button at the end of a row. There is no room for a word, so it always shows its sign.
OperatorButton {
    implicitWidth: 34
    implicitHeight: 30
    borderless: true
    commandLabelMode: "icon"
    allowTextElide: false
}
