import QtQuick
import QtQuick.Layouts

/// A bare icon in the venue singer drawer.
OperatorButton {
    Layout.preferredWidth: 34
    Layout.preferredHeight: 30
    commandLabelMode: "icon"
    borderless: true
}
