pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../SettingsValues.js" as SettingsValues

SettingsRow {
    id: positionRow

    required property real xValue
    required property real yValue
    required property var commitPosition
    required property var resetPosition

    function normalizedNumber(text: string, fallback: real): int {
        return SettingsValues.typedPosition(text, fallback)
    }

    component Axis: SettingsText {
        secondary: true
        font.family: KestThemeLibrary.monospaceFont
    }
    component Coordinate: SettingsField {
        Layout.preferredWidth: Math.max(86, 3.2 * font.pixelSize + 16)
        horizontalAlignment: Text.AlignRight
        font.family: KestThemeLibrary.monospaceFont
        // 0 to 10000, or nothing: a field that its validator does not accept never finishes editing.
        validator: RegularExpressionValidator { regularExpression: /0*(\d{0,4}|10000)/ }
        onCommitted: positionRow.commitPosition(positionRow.normalizedNumber(xField.text, positionRow.xValue),
                                                positionRow.normalizedNumber(yField.text, positionRow.yValue))
    }

    wide: true
    stretches: true

    Axis { text: "X" }
    Coordinate { id: xField; storedText: Math.round(positionRow.xValue); Accessible.name: "X" }
    Axis { text: "Y" }
    Coordinate { id: yField; storedText: Math.round(positionRow.yValue); Accessible.name: "Y" }
    SettingsRemark {
        Layout.preferredWidth: 6 * font.pixelSize
        text: Math.round(positionRow.xValue) + ", " + Math.round(positionRow.yValue)
        font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.smallPixelSize }
        elide: Text.ElideRight
    }
    SettingsIconButton {
        commandText: "Reset position"
        commandIcon: "↺"
        onClicked: positionRow.resetPosition()
    }
}
