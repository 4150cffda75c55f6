pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// How fast the storage is, and how long each kind of work has taken. What once cost more than a frame stands out.
ColumnLayout {
    id: page

    required property bool active ///< Out of sight it does not follow the table.
    readonly property real frameMilliseconds: 16.7
    readonly property int countWidth: KestThemeLibrary.scaled(54)
    readonly property int timeWidth: KestThemeLibrary.scaled(66)
    readonly property int detailWidth: KestThemeLibrary.scaled(180)

    component TimingHeader: ThemeText {
        color: operatorState.textSecondaryColor
        font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
        elide: Text.ElideRight
    }
    component TimingCell: ThemeText {
        color: operatorState.textPrimaryColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(11) }
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideMiddle
    }
    component TimeHeader: TimingHeader {
        Layout.preferredWidth: page.timeWidth
        horizontalAlignment: Text.AlignRight
    }
    component TimeCell: TimingCell {
        required property real milliseconds

        Layout.preferredWidth: page.timeWidth
        text: milliseconds.toFixed(1) + " ms"
        horizontalAlignment: Text.AlignRight
    }

    spacing: 10

    PerformanceProbeCard { Layout.fillWidth: true }
    RowLayout {
        spacing: 8

        ThemeText {
            Layout.fillWidth: true
            text: timingsList.count + " timing points"
            color: operatorState.textSecondaryColor
        }
        OperatorButton {
            objectName: "resetTimingsButton"
            Layout.preferredWidth: Math.max(108, implicitWidth)
            Layout.preferredHeight: Math.max(30, implicitContentHeight)
            text: "Reset Timings"
            onClicked: operatorState.resetTimingMetrics()
        }
        OperatorButton {
            Layout.preferredWidth: Math.max(110, implicitWidth)
            Layout.preferredHeight: Math.max(30, implicitContentHeight)
            text: "Rebuild Cache"
            enabled: !operatorState.library.indexing
            onClicked: operatorState.rebuildCommonSearchCache()
        }
    }
    Rectangle {
        Layout.fillWidth: true
        implicitHeight: KestThemeLibrary.scaled(30)
        color: operatorState.raisedColor

        RowLayout {
            anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
            spacing: 8

            TimingHeader { text: "Name"; Layout.fillWidth: true }
            TimeHeader { text: "Count"; Layout.preferredWidth: page.countWidth }
            TimeHeader { text: "Avg" }
            TimeHeader { text: "Max" }
            TimeHeader { text: "Last" }
            TimingHeader { text: "Detail"; Layout.preferredWidth: page.detailWidth }
        }
    }
    ReportList {
        id: timingsList

        objectName: "timingsList"
        Layout.fillWidth: true
        Layout.fillHeight: true
        spacing: 2
        cacheBuffer: Math.max(2 * height, 240)
        keyOf: row => row.name
        Accessible.name: "Timings"

        delegate: HoverRow {
            id: line

            required property int index
            required property string rowKey
            readonly property var row: timingsList.rowOf(rowKey)

            width: ListView.view.width
            height: KestThemeLibrary.scaled(34)
            rowIndex: index
            selected: ListView.isCurrentItem
            current: selected
            alert: row.maximum > page.frameMilliseconds
            Accessible.role: Accessible.ListItem
            Accessible.name: rowKey

            RowLayout {
                anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
                spacing: 8

                TimingCell { text: line.rowKey; Layout.fillWidth: true }
                TimingCell {
                    Layout.preferredWidth: page.countWidth
                    text: line.row.count ?? ""
                    horizontalAlignment: Text.AlignRight
                }
                TimeCell { milliseconds: line.row.average ?? 0 }
                TimeCell { milliseconds: line.row.maximum ?? 0 }
                TimeCell { milliseconds: line.row.last ?? 0 }
                TimingCell { text: line.row.detail ?? ""; Layout.preferredWidth: page.detailWidth }
            }
        }

        Binding on rows {
            when: page.active
            value: operatorState.timingRows
            restoreMode: Binding.RestoreNone
        }
    }
}
