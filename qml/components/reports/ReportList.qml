import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// A list that keeps its delegates and its place when `rows` is replaced. A delegate gets `rowKey` and asks `rowOf`.
ListView {
    id: list

    property var rows: []
    property var keyOf: (row, at) => String(at)

    signal rowsShown()
    signal navigated(int row) ///< by a key

    /// A delegate on its way out has no row any more.
    function rowOf(key: string): var {
        return keyed.byKey[key] ?? ({})
    }
    function indexOfKey(key: string): int {
        return keyed.indexOf(key)
    }

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: true
    keyNavigationEnabled: false
    highlightFollowsCurrentItem: false
    currentIndex: -1
    model: keyed.model
    ScrollBar.vertical: ScrollBar {}
    Accessible.role: Accessible.List

    onRowsChanged: {
        const atTop = atYBeginning
        if (keyed.show(rows) && atTop)
            positionViewAtBeginning()
        rowsShown()
    }
    Keys.onPressed: event => AccessibleListKeys.handleNavigation(list, event, { select: list.navigated })

    KeyedRows {
        id: keyed

        keyOf: list.keyOf
    }
}
