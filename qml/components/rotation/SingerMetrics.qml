import QtQuick
import "SingerTimes.js" as SingerTimes

/// The measures of the singers' table, for its headings and its rows.
QtObject {
    id: metrics

    required property real availableWidth

    /// The columns behind the name, as the headings and the rows show them.
    readonly property var timeColumns: [
        { title: "Length", text: (row, nextMinute) => row.songLength ?? "—" },
        { title: "Next", text: (row, nextMinute) => SingerTimes.minuteText(nextMinute) },
        { title: "Last", text: (row, nextMinute) => row.lastPerformance ?? "—" },
        { title: "Entered", text: (row, nextMinute) => row.enteredRotation ?? "—" }
    ]

    readonly property int timingFontSize: Math.max(12, operatorState.applicationFontSize - 2) - 1
    readonly property real baseTimeColumnWidth: Math.ceil(time.advanceWidth) + 8
    readonly property real leastTableWidth: KestThemeLibrary.scaled(174) + 4 * baseTimeColumnWidth ///< A narrower panel scrolls sideways.
    readonly property real leastWidthToNext: leastTableWidth - 2 * (baseTimeColumnWidth + Math.min(18, 0.025 * leastTableWidth))
    readonly property real tableWidth: Math.max(leastTableWidth, availableWidth)
    readonly property real timeColumnWidth: baseTimeColumnWidth + Math.min(18, 0.025 * tableWidth)
    readonly property real nameColumnWidth: tableWidth - 4 * timeColumnWidth
    readonly property real singerChitWidth: 16
    readonly property real singerChitGap: 4
    readonly property real singerChitAreaWidth: 2 * singerChitWidth + singerChitGap
    readonly property int singerRowHeight: Math.max(42, operatorState.applicationFontSize + 20)

    readonly property TextMetrics time: TextMetrics {
        font { family: KestThemeLibrary.monospaceFont; pixelSize: metrics.timingFontSize }
        text: "00:00:00"
    }
}
