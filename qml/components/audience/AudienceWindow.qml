import QtQuick

/// What the room sees on the second screen.
Window {
    property var playbackPlayer: null

    title: "Kest Audience"
    visible: operatorState.audienceVisible
    color: operatorState.audienceBackgroundColor || "black"
    onClosing: operatorState.hideAudience()
}
