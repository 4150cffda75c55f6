import QtQuick
import QtQuick.Layouts

SettingsRow {
    id: numberRow

    required property int currentValue
    required property int minimumValue
    required property int maximumValue
    required property var commitValue
    property string unit: ""

    OperatorSpinBox {
        Layout.preferredWidth: Math.max(110, 76 + 0.66 * font.pixelSize * String(to).length)
        from: numberRow.minimumValue
        to: numberRow.maximumValue
        value: numberRow.currentValue
        editable: true
        font.pixelSize: KestThemeLibrary.labelPixelSize
        Accessible.name: numberRow.label
        onValueModified: {
            numberRow.commitValue(value)
            value = Qt.binding(() => numberRow.currentValue)
        }
    }
    SettingsText {
        visible: text !== ""
        text: numberRow.unit
        secondary: true
    }
}
