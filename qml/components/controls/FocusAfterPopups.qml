import QtQuick
import QtQuick.Controls.Basic

/// Puts the focus back where it was when a menu or a question closes. Qt does that only in an ApplicationWindow; in any
/// other, Tab would begin again at the top.
QtObject {
    id: keeper

    required property Window window
    property Item before: null
    property bool hadRing: false
    property bool inPopup: false

    function liesInPopup(item: Item): bool {
        return item !== null && (item === window.contentItem.Overlay.overlay || liesInPopup(item.parent))
    }
    function restore() {
        if (window.activeFocusItem === window.contentItem && before?.visible && before.enabled)
            before.forceActiveFocus(hadRing ? Qt.TabFocusReason : Qt.PopupFocusReason)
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
            hadRing = (item as Control)?.visualFocus ?? false
        }
    }

    readonly property Connections windowConnections: Connections {
        target: keeper.window
        function onActiveFocusItemChanged() { keeper.follow() }
    }
}
