pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The songs that a search found.
ListView {
    id: list

    required property var results ///< one text a song
    required property var selected ///< row -> true
    // The number of results is the model, so that a key press changes texts, not items.
    readonly property ListModel rows: ListModel {}

    signal chosen(row: int, extend: bool)
    signal queueRequested()

    function matchRows() {
        if (rows.count > results.length)
            rows.remove(results.length, rows.count - results.length)
        const more = []
        for (let row = rows.count; row < results.length; ++row)
            more.push({ row: row })
        rows.append(more)
    }

    objectName: "searchList"
    activeFocusOnTab: true
    onResultsChanged: matchRows()
    clip: true
    cacheBuffer: Math.max(2 * height, 240)
    boundsBehavior: Flickable.StopAtBounds
    highlightMoveDuration: 0
    currentIndex: -1
    model: rows
    ScrollBar.vertical: ScrollBar {}
    Keys.onPressed: event => AccessibleListKeys.handleNavigation(list, event, {
        select: row => list.chosen(row, false),
        extend: row => list.chosen(row, true)
    })

    delegate: HoverRow {
        id: searchResultDelegate

        required property int index

        width: ListView.view.width
        height: KestThemeLibrary.scaled(38)
        radius: 5
        rowIndex: index
        selected: list.selected[index] === true
        current: index === list.currentIndex
        showBorder: selected // the mouse often rests on some other row
        transparentOddRows: true
        evenColor: operatorState.raisedColor

        ThemeText {
            anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
            text: list.results[searchResultDelegate.index] ?? ""
            font.pixelSize: KestThemeLibrary.scaled(13)
            color: operatorState.textPrimaryColor
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        MouseArea {
            anchors.fill: parent
            onClicked: list.chosen(searchResultDelegate.index, false)
            onDoubleClicked: list.queueRequested()
        }
    }
}
