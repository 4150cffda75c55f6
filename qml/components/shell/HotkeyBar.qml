pragma ComponentBehavior: Bound
import QtQuick

/// The function keys and what they do, as buttons.
Row {
    id: bar

    required property var actions

    spacing: 4

    Repeater {
        model: operatorState.functionKeyHotbarRows

        OperatorButton {
            required property var modelData

            objectName: "hotbarAction_" + (modelData.id ?? "")
            width: (bar.width - 11 * bar.spacing) / 12
            height: bar.height
            text: modelData.label ?? ""
            enabled: bar.actions.available(modelData.id)
            font.pixelSize: Math.max(12, operatorState.applicationFontSize - 6)
            onClicked: bar.actions.run(modelData.id)
        }
    }
}
