import QtQuick
import QtQuick.Templates as T

/// Puts the focus back where it was when a menu or a question closes. In a plain Window, Qt does not find its way back
/// into a focus scope or a Loader, and Tab would begin again at the top.
QtObject {
    id: keeper

    required property Window window
    property Item before: null
    property int reason: Qt.OtherFocusReason ///< decides whether a control shows its ring
    property bool inPopup: false

    function liesInPopup(item: Item): bool {
        return item !== null && (item === window.contentItem.T.Overlay.overlay || liesInPopup(item.parent))
    }
    function restore() {
        if (window.activeFocusItem === window.contentItem && before?.visible && before.enabled)
            before.forceActiveFocus(reason)
    }
    function follow() {
        const item = window.activeFocusItem
        if (item === null)
            return
        if (item === window.contentItem) {
            if (inPopup)
                Qt.callLater(restore)
            inPopup = false
            return
        }
        inPopup = liesInPopup(item)
        if (!inPopup) {
            before = item
            reason = (item as T.Control)?.focusReason ?? Qt.OtherFocusReason
        }
    }

    readonly property Connections windowConnections: Connections {
        target: keeper.window
        function onActiveFocusItemChanged() { keeper.follow() }
    }
}
