pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The stored snapshots, newest first.
Rectangle {
    property alias rows: snapshotList.rows

    implicitHeight: KestThemeLibrary.scaled(126)
    color: operatorState.raisedColor

    component Figure: ReportLabel {
        quiet: true
        font.pixelSize: KestThemeLibrary.scaled(12)
    }

    ReportList {
        id: snapshotList

        objectName: "statisticsSnapshotList"
        anchors { fill: parent; margins: 6 }
        spacing: 2
        Accessible.name: "Snapshots"

        delegate: RowLayout {
            id: line

            required property string rowKey
            readonly property var row: snapshotList.rowOf(rowKey)

            width: snapshotList.width
            height: KestThemeLibrary.scaled(26)

            Figure { Layout.fillWidth: true; text: line.row.created ?? ""; quiet: false }
            Figure { Layout.preferredWidth: KestThemeLibrary.scaled(86); text: line.row.plays + " plays" }
            Figure { Layout.preferredWidth: KestThemeLibrary.scaled(92); text: line.row.singers + " singers" }
            Figure { Layout.preferredWidth: KestThemeLibrary.scaled(82); text: line.row.songs + " songs" }
            Figure { Layout.preferredWidth: KestThemeLibrary.scaled(82); text: line.row.artists + " artists" }
        }
    }
}
