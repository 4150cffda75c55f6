import QtQuick
import QtQuick.Layouts

/// A number of the theme. It shows what the operator state kept, not what was asked for.
EditorRow {
    id: row

    required property real value
    property real from: 0
    property real to: 1
    property real stepSize: 0.01

    signal moved(real wanted)

    OperatorSlider {
        id: slider

        property bool stepWaits: false

        function commit() {
            stepWaits = false
            if (value !== row.value)
                row.moved(value)
            if (!pressed)
                value = Qt.binding(() => row.value)
        }

        objectName: "themeSlider_" + row.label
        Layout.fillWidth: true
        Layout.preferredHeight: 38
        from: row.from
        to: row.to
        stepSize: row.stepSize
        value: row.value
        Accessible.name: row.label
        // A step paints the whole window anew; of those that arrive meanwhile only the last one counts.
        onMoved: {
            value = value
            stepWaits = true
            Qt.callLater(commit)
        }
        onPressedChanged: if (!pressed && !stepWaits) commit() // a held key lets go after each of its steps
    }
    ThemeText {
        Layout.preferredWidth: Math.max(46, 2.8 * font.pixelSize)
        text: row.to <= 1 ? Math.round(100 * row.value) + "%" : row.value.toFixed(row.stepSize < 1 ? 1 : 0)
        color: operatorState.surfaceTextColor(operatorState.surfaceColor)
        font.pixelSize: KestThemeLibrary.labelPixelSize
        horizontalAlignment: Text.AlignRight
    }
}
