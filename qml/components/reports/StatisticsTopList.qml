pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Ten names and how often each was sung.
ColumnLayout {
    id: ranking

    required property string title
    property alias rows: topList.rows

    Layout.preferredWidth: 1 // equal shares, whatever the titles
    spacing: 5

    ReportLabel { text: ranking.title; font { pixelSize: KestThemeLibrary.scaled(14); bold: true } }
    Rectangle {
        Layout.fillWidth: true
        Layout.fillHeight: true
        color: operatorState.raisedColor

        ReportList {
            id: topList

            anchors { fill: parent; margins: 7 }
            spacing: 2
            Accessible.name: ranking.title

            delegate: RowLayout {
                id: line

                required property string rowKey
                readonly property var row: topList.rowOf(rowKey)

                width: topList.width - 10
                height: KestThemeLibrary.scaled(27)

                ReportLabel { Layout.fillWidth: true; text: line.row.name ?? ""; font.pixelSize: KestThemeLibrary.scaled(12) }
                ReportLabel {
                    Layout.preferredWidth: Math.max(34, implicitWidth)
                    text: line.row.count ?? ""
                    font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
                    horizontalAlignment: Text.AlignRight
                }
            }
        }
    }
}
