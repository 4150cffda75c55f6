import QtQuick

/// Gives the keyboard back to the window that the operator was working in, after a question or the audience window took it.
QtObject {
    id: keyboard

    required property Window operatorWindow
    required property AudienceWindow audience
    required property bool asking ///< a question is open in the operator's window

    property var workedIn: operatorWindow
    readonly property var focused: operatorState.focusedWindow
    /// The desktop hands it the keyboard when it opens, and when a tool window closes. On the operator's own screen it
    /// keeps it, or it would be covered at once.
    readonly property bool strayed: audience.active && audience.screen.name !== operatorWindow.screen.name

    function giveBack() {
        const window = workedIn?.visible && !asking ? workedIn : operatorWindow
        window.raise()
        window.requestActivate()
    }

    onFocusedChanged: if (focused && focused !== audience && !asking) workedIn = focused
    onAskingChanged: if (!asking && workedIn !== operatorWindow) Qt.callLater(giveBack)
    onStrayedChanged: if (strayed && !audience.pointedAt) Qt.callLater(giveBack)
}
