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
        id: box

        Layout.preferredWidth: Math.max(110, 76 + 0.66 * font.pixelSize * String(to).length)
        from: numberRow.minimumValue
        to: numberRow.maximumValue
        value: numberRow.currentValue
        editable: true
        locale: Qt.locale("C") // A port is 8765, not 8,765.
        font.pixelSize: KestThemeLibrary.labelPixelSize
        // Half a number is no wish for the smallest one.
        valueFromText: text => /^\d+$/.test(text) && Number(text) >= box.from && Number(text) <= box.to ? Number(text) : box.value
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
