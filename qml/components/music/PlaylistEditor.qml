pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The whole playlist, to select in, reorder and load on one deck.
Item {
    id: editor

    required property MusicDeck deck
    required property TrackSelection selection

    signal tracksRequested()

    function openMenu(index: int, path: string) {
        selection.selectOnly(index)
        trackMenu.path = path
        trackMenu.popup()
    }
    function moveTrack(index: int, direction: int) {
        operatorState.moveFillerTrack(index, direction)
        selection.selectOnly(index + direction)
    }
    function removeTrack(index: int) {
        operatorState.removeFillerTracks([index])
        selection.clearTrackSelection()
    }

    Layout.fillWidth: true
    Layout.fillHeight: true
    clip: true

    TrackList {
        id: fullFillerList

        objectName: editor.deck.deckA ? "polishPlaylistA" : "polishPlaylistB"
        anchors { fill: parent; margins: 10 }
        model: operatorState.fillerTrackModel
        currentIndex: -1
        activeFocusOnTab: true
        keyNavigationEnabled: false
        Accessible.role: Accessible.List
        Accessible.name: editor.deck.deckName + " playlist"

        Keys.onPressed: event => AccessibleListKeys.handleNavigation(fullFillerList, event, {
            select: index => editor.selection.selectOnly(index),
            extend: index => editor.selection.selectTrackRow(index, Qt.ShiftModifier)
        })

        delegate: TrackRow {
            id: row

            compact: false
            selected: editor.selection.trackRowSelected(index)
            onClicked: (button, modifiers) => {
                fullFillerList.forceActiveFocus()
                if (button === Qt.RightButton)
                    editor.openMenu(index, path)
                else
                    editor.selection.selectTrackRow(index, modifiers)
            }
            onLoadRequested: operatorState.loadFillerTrackToDeck(index, editor.deck.deckA)
            onCarried: active => fullFillerList.carry(active ? mouseArea : null, trackTitle)
            onDropped: movedPath => editor.selection.selectOnly(operatorState.fillerTrackRow(movedPath))

            OperatorButton {
                objectName: "fillerTrackContextMenu"
                Layout.preferredWidth: 30
                Layout.preferredHeight: 28
                commandText: "Track actions"
                commandIcon: "⋮"
                commandLabelMode: "icon"
                helpText: "Song actions"
                onClicked: editor.openMenu(row.index, row.path)
            }
        }
    }
    Connections {
        target: editor.selection
        function onSelectedTrackRowsChanged() { fullFillerList.currentIndex = editor.selection.currentRow }
    }
    ColumnLayout {
        y: Math.max(0, (Math.min(200, editor.height) - height) / 2)
        width: editor.width
        visible: fullFillerList.count === 0
        spacing: 8

        component Hint: ThemeText {
            Layout.fillWidth: true
            color: operatorState.textSecondaryColor
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
        }

        Hint { text: "No tracks in this playlist"; font.pixelSize: KestThemeLibrary.scaled(14) }
        Hint { text: "Drop audio files here or add tracks"; font.pixelSize: KestThemeLibrary.scaled(12) }
        OperatorButton {
            Layout.alignment: Qt.AlignHCenter
            Layout.preferredWidth: Math.max(140, implicitWidth)
            commandText: "Add Tracks"
            commandIcon: "+"
            onClicked: editor.tracksRequested()
        }
    }
    OperatorContextMenu {
        id: trackMenu

        property string path: "" ///< Rows may move while the menu is open.
        property int shownRow: -1

        function row(): int { return operatorState.fillerTrackRow(path) }

        objectName: "fillerTrackMenu"
        onAboutToShow: shownRow = row()

        MenuItem {
            text: "Load to " + editor.deck.deckName
            onTriggered: operatorState.loadFillerTrackToDeck(trackMenu.row(), editor.deck.deckA)
        }
        MenuItem { text: "Move Up"; enabled: trackMenu.shownRow > 0; onTriggered: editor.moveTrack(trackMenu.row(), -1) }
        MenuItem {
            text: "Move Down"
            enabled: trackMenu.shownRow < fullFillerList.count - 1
            onTriggered: editor.moveTrack(trackMenu.row(), 1)
        }
        MenuSeparator {}
        MenuItem { text: "Remove"; onTriggered: editor.removeTrack(trackMenu.row()) }
        MenuItem { text: "Select All"; onTriggered: editor.selection.selectAllTracks() }
    }
}
