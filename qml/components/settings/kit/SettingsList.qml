import QtQuick
import QtQuick.Controls.Basic
import "../../controls/AccessibleListKeys.js" as AccessibleListKeys

/// A list inside a pane. Its model is the number of its rows, so that they stay while their contents change.
ListView {
    id: list

    readonly property real rowWidth: width - (contentHeight > height ? 14 : 0)

    signal rowActivated(int row) ///< by Space or Return

    width: parent.width
    clip: true
    spacing: 6
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: true
    keyNavigationEnabled: false
    highlightFollowsCurrentItem: false
    currentIndex: -1
    ScrollBar.vertical: ScrollBar { policy: list.contentHeight > list.height ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }
    Accessible.role: Accessible.List

    onActiveFocusChanged: if (activeFocus && currentIndex < 0 && count > 0) currentIndex = 0
    Keys.onPressed: event => {
        if (AccessibleListKeys.handleNavigation(list, event) || currentIndex < 0)
            return
        event.accepted = [Qt.Key_Space, Qt.Key_Return, Qt.Key_Enter].includes(event.key)
        if (event.accepted)
            rowActivated(currentIndex)
    }
}
