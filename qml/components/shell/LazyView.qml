import QtQuick

/// The place of a tool window or a panel in the operator's window. Its document is loaded when it is first wanted and
/// kept from then on.
Loader {
    id: view

    property bool wanted: false       ///< It is to be on screen.
    property bool eager: false        ///< Made with the operator's window, for what must answer at once.
    property var show: () => wanted = true
    property var hide: () => wanted = false
    property bool loadedOnce: false
    property bool pendingFocus: false ///< It was asked to the front before it existed.

    readonly property bool open: wanted
    readonly property bool focused: item !== null && operatorState.focusedWindow === item // `active` also holds while its owner is

    function bringToFront() {
        pendingFocus = item === null
        if (pendingFocus || !wanted)
            return
        item.raise()
        item.requestActivate()
    }

    asynchronous: !eager
    active: eager || wanted || loadedOnce

    onWantedChanged: {
        if (wanted)
            loadedOnce = true
        else
            pendingFocus = false
    }
    onLoaded: {
        if (pendingFocus)
            bringToFront()
    }
    Component.onCompleted: loadedOnce = wanted
}
