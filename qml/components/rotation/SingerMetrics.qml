import QtQuick

/// The measures of the singers' table, for its headings and its rows.
QtObject {
    id: metrics

    required property real availableWidth

    readonly property int timingFontSize: Math.max(12, operatorState.applicationFontSize - 2) - 1
    readonly property int headingFontSize: Math.max(11, timingFontSize - 3)
    readonly property real baseTimeColumnWidth: Math.ceil(Math.max(time.advanceWidth, heading.advanceWidth)) + 10
    readonly property real leastNameWidth: 6.5 * Math.max(15, operatorState.applicationFontSize) + singerChitAreaWidth
    /// A narrow panel gives up its last columns whole, so that no time is cut.
    readonly property int timeColumns: Math.max(1, Math.min(4, Math.floor((availableWidth - leastNameWidth) / baseTimeColumnWidth)))
    readonly property real timeColumnWidth: baseTimeColumnWidth
        + Math.max(0, Math.min(24, (availableWidth - 2 * leastNameWidth - timeColumns * baseTimeColumnWidth) / timeColumns))
    readonly property real nameColumnWidth: availableWidth - timeColumns * timeColumnWidth
    readonly property real singerChitWidth: 16
    readonly property real singerChitGap: 4
    readonly property real singerChitAreaWidth: 2 * singerChitWidth + singerChitGap
    readonly property int singerRowHeight: Math.max(36, operatorState.applicationFontSize + 18)

    readonly property TextMetrics time: TextMetrics {
        font { family: KestThemeLibrary.monospaceFont; pixelSize: metrics.timingFontSize }
        text: "00:00"
    }
    readonly property TextMetrics heading: TextMetrics {
        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: metrics.headingFontSize }
        text: "Entered"
    }
}
