pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The diagnostics table, a fact to a row.
ReportList {
    id: diagnosticsList

    required property bool active ///< Out of sight it does not follow the table.

    objectName: "diagnosticsList"
    spacing: 3
    cacheBuffer: Math.max(2 * height, 240)
    keyOf: row => row.name
    Accessible.name: "Diagnostics status"

    delegate: HoverRow {
        id: line

        required property int index
        required property string rowKey
        readonly property var row: diagnosticsList.rowOf(rowKey)

        width: ListView.view.width
        height: KestThemeLibrary.scaled(58)
        rowIndex: index
        selected: ListView.isCurrentItem
        current: selected
        Accessible.role: Accessible.ListItem
        Accessible.name: [row.name, row.value, row.detail].join(", ")

        RowLayout {
            anchors { fill: parent; margins: 9 }
            spacing: 12

            ThemeText {
                Layout.preferredWidth: KestThemeLibrary.scaled(116)
                text: line.row.section ?? ""
                color: operatorState.textSecondaryColor
                font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
                elide: Text.ElideRight
            }
            Column {
                Layout.preferredWidth: KestThemeLibrary.scaled(190)
                spacing: 1

                ThemeText {
                    width: parent.width
                    text: line.row.name ?? ""
                    color: operatorState.textPrimaryColor
                    font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                    elide: Text.ElideRight
                }
                ThemeText {
                    width: parent.width
                    text: line.row.value ?? ""
                    color: operatorState.themeTextColor(operatorState.accentColor)
                    font.pixelSize: KestThemeLibrary.scaled(12)
                    elide: Text.ElideMiddle
                }
            }
            ThemeText {
                Layout.fillWidth: true
                text: line.row.detail ?? ""
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
                elide: Text.ElideMiddle
            }
        }
    }

    Binding on rows {
        when: diagnosticsList.active
        value: operatorState.diagnosticsStatusRows
        restoreMode: Binding.RestoreNone
    }
}
