import QtQuick

/// How the state of a request reads, wherever requests are listed.
QtObject {
    required property string requestState

    readonly property string label: ({ queued: "Queued", denied: "Denied", failed: "Issue" })[requestState] ?? "Waiting"
    readonly property color fill: ({ queued: "#197a45", denied: "#8f2c35", failed: "#8f2c35" })[requestState] ?? "#8a6414"
    readonly property color textColor: KestThemeLibrary.themeTextColor(
                                           ({ queued: "#63d471", denied: "#ff8585", failed: "#ff8585" })[requestState] ?? "#d29922")
}
