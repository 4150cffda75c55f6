import QtQuick
import QtQuick.Layouts

/// A titled group of the theme editor's rows.
ColumnLayout {
    id: section

    required property string title

    Layout.fillWidth: true
    Layout.preferredWidth: 0 // the drawer's width holds
    Layout.margins: 12
    Layout.bottomMargin: 0
    spacing: 8

    ThemeText {
        Layout.fillWidth: true
        text: section.title
        color: operatorState.surfaceTextColor(operatorState.surfaceColor)
        font { pixelSize: KestThemeLibrary.smallPixelSize; bold: true; capitalization: Font.AllUppercase }
        elide: Text.ElideRight
    }
}
