import QtQuick
import "SingerTimes.js" as SingerTimes

/// The measures of the singers' table, for its headings and its rows.
QtObject {
    id: metrics

    required property real availableWidth
    required property var singers
    property real loudness: 1 ///< Above 1 on a very large screen, where everything that the DJ looks at grows.

    /// The columns behind the name, as the headings and the rows show them.
    readonly property var timeColumns: [
        { title: "Length", text: (row, nextMinute) => row.songLength ?? "—" },
        { title: "Next", text: (row, nextMinute) => SingerTimes.minuteText(nextMinute) },
        { title: "Last", text: (row, nextMinute) => row.lastPerformance ?? "—" },
        { title: "Entered", text: (row, nextMinute) => row.enteredRotation ?? "—" }
    ]

    readonly property int nameFontSize: Math.round(loudness * (Math.max(13, operatorState.applicationFontSize) - 1))
    readonly property int timingFontSize: Math.round(loudness * (Math.max(12, operatorState.applicationFontSize - 2) - 1))
    readonly property int headingFontSize: Math.max(11, timingFontSize - 3)
    readonly property real leastNameScale: 0.8 ///< how much the longest names shrink before a time gives way
    readonly property real baseTimeColumnWidth: Math.ceil(Math.max(time.advanceWidth, length.advanceWidth, heading.advanceWidth)) + 14
    readonly property real widestName: singers.reduce((widest, row) => Math.max(widest, name.advanceWidth(row.name)), 0)
                                       * nameFontSize / name.font.pixelSize
    readonly property real leastNameWidth: singerChitAreaWidth + 8 // the longest names of all take no times away
                                         + Math.ceil(Math.max(6 * nameFontSize, leastNameScale * Math.min(14 * nameFontSize, widestName)))
    /// A narrow panel shows whole names and whole times. The times that find no room are reached by scrolling.
    readonly property int shownTimes: Math.max(availableWidth > 2 * baseTimeColumnWidth + 8 * nameFontSize ? 2 : 1,
                                               Math.min(timeColumns.length, Math.floor((availableWidth - leastNameWidth) / baseTimeColumnWidth)))
    readonly property real tableWidth: availableWidth + (timeColumns.length - shownTimes) * baseTimeColumnWidth
    readonly property real timeColumnWidth: baseTimeColumnWidth
        + Math.max(0, Math.min(24, (tableWidth - 2 * leastNameWidth - timeColumns.length * baseTimeColumnWidth) / timeColumns.length))
    readonly property real nameColumnWidth: tableWidth - timeColumns.length * timeColumnWidth
    readonly property real singerChitWidth: 10
    readonly property real singerChitGap: 4
    readonly property real singerChitAreaWidth: 2 * singerChitWidth + singerChitGap
    readonly property int singerRowHeight: Math.round(loudness * Math.max(36, operatorState.applicationFontSize + 18))

    readonly property FontMetrics name: FontMetrics {
        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: 100 }
    }
    readonly property TextMetrics time: TextMetrics {
        font { family: KestThemeLibrary.bodyFont; pixelSize: metrics.timingFontSize }
        text: "00:00"
    }
    readonly property TextMetrics length: TextMetrics {
        font: metrics.time.font
        text: "00:00"
    }
    readonly property TextMetrics heading: TextMetrics {
        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: metrics.headingFontSize }
        text: "Entered"
    }
}
