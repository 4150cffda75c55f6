import QtQuick

/// The search for songs, from the first key.
Item {
    id: overlay

    signal dismissed()

    function openWithQuery(text) {
        visible = true
    }

    objectName: "searchOverlay"
    visible: false
}
