import QtQuick
import QtQuick.Layouts

/// One line of the theme editor: a label, and beside it whatever is put in. In a narrow drawer the label stands above.
GridLayout {
    id: row

    required property string label
    default property alias controls: controlRow.data

    readonly property real labelWidth: Math.max(112, 8.2 * KestThemeLibrary.labelPixelSize)

    Layout.fillWidth: true
    Layout.preferredWidth: 0 // the drawer's width holds
    columns: parent.width >= labelWidth + 190 ? 2 : 1
    columnSpacing: 8
    rowSpacing: 0

    ThemeText {
        Layout.preferredWidth: row.labelWidth
        Layout.fillWidth: row.columns === 1
        text: row.label
        color: operatorState.surfaceTextColor(operatorState.surfaceColor)
        font.pixelSize: KestThemeLibrary.labelPixelSize
        elide: Text.ElideRight
    }
    RowLayout {
        id: controlRow

        spacing: 8
    }
}
