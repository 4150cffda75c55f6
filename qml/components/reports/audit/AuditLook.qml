import QtQuick

/// The text sizes and colours that all parts of the Session History share.
QtObject {
    property int adminFontOffset: 0
    readonly property int adminFontStep: 2
    readonly property int adminMinimumFontOffset: -12
    readonly property int adminMaximumFontOffset: 12
    readonly property int adminTinyFontSize: 16 + adminFontOffset
    readonly property int adminSmallFontSize: 17 + adminFontOffset
    readonly property int adminBodyFontSize: 18 + adminFontOffset
    readonly property int adminControlFontSize: 18 + adminFontOffset
    readonly property int adminHeadingFontSize: 20 + adminFontOffset
    readonly property int adminHeaderFontSize: 21 + adminFontOffset

    readonly property int logColumnGap: 18
    readonly property int logTimeColumnWidth: widened(150)
    readonly property int logEventColumnWidth: widened(128)
    readonly property int logSingerColumnWidth: widened(170)
    readonly property int logRailWidth: 40

    /// The status role of each pattern, and how strong its fill is.
    readonly property var patternRoles: ({
        singers: ["sessionSingers", 0.16], songsPlayed: ["sessionSongsPlayed", 0.16], sessionStart: ["sessionStart", 0.16],
        sessionEnd: ["sessionEnd", 0.16], live: ["sessionLive", 0.16], search: ["sessionSearch", 0.16],
        added: ["auditAdded", 0.18], loaded: ["auditLoaded", 0.18], queued: ["auditQueued", 0.18],
        performed: ["auditRecorded", 0.18], recorded: ["auditRecorded", 0.18], failures: ["error", 0.16], failed: ["error", 0.18]
    })
    readonly property color searchAccent: sessionPattern("search").accent
    readonly property color searchFill: sessionPattern("search").fill
    readonly property color searchText: operatorState.surfaceTextColor(searchAccent)

    function adjustAdminFont(delta: int) {
        adminFontOffset = Math.max(adminMinimumFontOffset, Math.min(adminMaximumFontOffset, adminFontOffset + delta))
    }
    /// A column's width for the chosen text size. It grows more slowly than the text, to leave room for the last column.
    function widened(width: int): int {
        return width * (1 + Math.max(0, adminFontOffset) / 36)
    }
    /// The height of a row with two lines of text.
    function heightened(height: int): int {
        return height + 2.5 * Math.max(0, adminFontOffset)
    }

    function statusColor(role: string): color {
        const colors = operatorState.statusColors
        return colors[role] || colors.info || colors.skipped || operatorState.textPrimaryColor
    }
    function translucentColor(value: color, opacity: real): color {
        return Qt.rgba(value.r, value.g, value.b, opacity)
    }
    function sessionPattern(name: string): var {
        if (!patternRoles.hasOwnProperty(name))
            return { accent: statusColor("skipped"), fill: operatorState.surfaceColor }
        const accent = statusColor(patternRoles[name][0])
        return { accent: accent, fill: translucentColor(accent, patternRoles[name][1]) }
    }
}
