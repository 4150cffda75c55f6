import QtQuick
import QtQuick.Layouts

/// A command of the library's tools, shown by sign, word or both as the operator chose.
OperatorButton {
    property int leastWidth: 72

    Layout.preferredWidth: Math.max(effectiveCommandLabelMode === "icon" ? 38 : leastWidth, implicitWidth)
    commandLabelMode: operatorState.library.commandLabelMode
}
