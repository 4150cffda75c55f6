import QtQuick
import QtQuick.Controls.Basic

/// Scrolls up and down only, and shows its bar as long as there is more to see.
ScrollView {
    id: view

    /// Scrolls no further than it must. A click needs no help, and must not have its target pulled away.
    function reveal(item: Item) {
        if (!item || item.focusReason === Qt.MouseFocusReason)
            return
        const flickable = contentItem as Flickable
        const top = item.mapToItem(flickable.contentItem, 0, 0).y
        const wanted = Math.min(top - 8, Math.max(flickable.contentY, top + item.height + 8 - flickable.height))
        flickable.contentY = Math.max(0, Math.min(wanted, contentHeight - flickable.height))
    }

    clip: true
    contentWidth: availableWidth
    palette.mid: operatorState.textSecondaryColor
    ScrollBar.horizontal.policy: ScrollBar.AlwaysOff
    ScrollBar.vertical.policy: contentHeight > availableHeight ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff
    Component.onCompleted: (contentItem as Flickable).boundsBehavior = Flickable.StopAtBounds
}
