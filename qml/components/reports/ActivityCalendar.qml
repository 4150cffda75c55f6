pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The last year as a square a day, a column a week; the brighter, the more was sung.
Rectangle {
    id: panel

    property var calendar: ({})

    readonly property var days: Array.from(calendar.days ?? [])
    readonly property int weeks: Math.max(1, calendar.weeks || 53)
    readonly property int gap: 2
    readonly property int cellSize: Math.max(5, Math.min(10, (calendarGrid.width - gap * (weeks - 1)) / weeks))
    readonly property var levelColors: ["#345f54", "#2f8f73", "#29b991", "#9be7d8"]
    readonly property color idleColor: operatorState.surfaceColor
    readonly property color cellBorder: operatorState.borderColor

    implicitHeight: Math.max(116, column.implicitHeight + 20)
    radius: 6
    color: operatorState.raisedColor

    ColumnLayout {
        id: column

        anchors { fill: parent; margins: 10 }
        spacing: 7

        RowLayout {
            spacing: 8

            ReportLabel { text: "Performance Calendar"; font { pixelSize: KestThemeLibrary.scaled(14); bold: true } }
            ReportLabel {
                Layout.fillWidth: true
                text: (panel.calendar.total ?? 0) + " performances in the last year"
                quiet: true
                font.pixelSize: KestThemeLibrary.scaled(12)
                horizontalAlignment: Text.AlignRight
            }
        }
        Item {
            id: calendarGrid

            Layout.fillWidth: true
            implicitHeight: 7 * 10 + 6 * panel.gap

            // The cells stay while a changed history is being counted and there are no days.
            Repeater {
                model: 7 * panel.weeks

                Rectangle {
                    required property int index
                    readonly property var day: panel.days[index]

                    x: Math.floor(index / 7) * (panel.cellSize + panel.gap)
                    y: index % 7 * (panel.cellSize + panel.gap)
                    width: panel.cellSize
                    height: panel.cellSize
                    radius: 2
                    color: day?.level > 0 ? panel.levelColors[Math.min(4, day.level) - 1] : panel.idleColor
                    border.color: panel.cellBorder
                    opacity: day?.inRange === false ? 0.28 : 1
                    ToolTip.text: hover.hovered ? day?.title ?? "" : ""
                    ToolTip.visible: ToolTip.text !== ""

                    HoverHandler { id: hover }
                }
            }
        }
    }
}
