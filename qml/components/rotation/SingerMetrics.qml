import QtQuick
import "../theme/KestFormatters.js" as KestFormatters
import "SingerTimes.js" as SingerTimes

/// The measures of the singers' table, for its headings and its rows.
QtObject {
    id: metrics

    required property real availableWidth

    /// The columns behind the name, as the headings and the rows show them.
    readonly property var timeColumns: [
        { title: "Length", text: (row, nextMinute) => SingerTimes.lengthText(row.songLength) },
        { title: "Next", text: (row, nextMinute) => SingerTimes.minuteText(nextMinute) },
        { title: "Last", text: (row, nextMinute) => SingerTimes.clockText(row.lastPerformance) },
        { title: "Entered", text: (row, nextMinute) => SingerTimes.clockText(row.enteredRotation) }
    ]

    readonly property int timingFontSize: Math.max(12, operatorState.applicationFontSize - 2) - 1
    readonly property int headingFontSize: Math.max(11, timingFontSize - 3)
    readonly property real baseTimeColumnWidth: Math.ceil(Math.max(time.advanceWidth, length.advanceWidth, heading.advanceWidth)) + 14
    readonly property real leastNameWidth: 8 * Math.max(15, operatorState.applicationFontSize) + singerChitAreaWidth
    /// What a narrow panel cannot show is reached by scrolling.
    readonly property real tableWidth: Math.max(availableWidth, leastNameWidth + timeColumns.length * baseTimeColumnWidth)
    readonly property real timeColumnWidth: baseTimeColumnWidth
        + Math.max(0, Math.min(24, (tableWidth - 2 * leastNameWidth - timeColumns.length * baseTimeColumnWidth) / timeColumns.length))
    readonly property real nameColumnWidth: tableWidth - timeColumns.length * timeColumnWidth
    readonly property real singerChitWidth: 10
    readonly property real singerChitGap: 4
    readonly property real singerChitAreaWidth: 2 * singerChitWidth + singerChitGap
    readonly property int singerRowHeight: Math.max(36, operatorState.applicationFontSize + 18)

    readonly property TextMetrics time: TextMetrics {
        font { family: KestThemeLibrary.bodyFont; pixelSize: metrics.timingFontSize }
        text: KestFormatters.clockTime(new Date(2000, 0, 1, 22, 0))
    }
    readonly property TextMetrics length: TextMetrics {
        font: metrics.time.font
        text: "00′00″"
    }
    readonly property TextMetrics heading: TextMetrics {
        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: metrics.headingFontSize }
        text: "Entered"
    }
}
