pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The buttons in the soundboard's window, with their keys and menus.
SoundboardClipView {
    id: grid

    required property SoundboardEditor editor
    readonly property int selectedClip: editor.selectedClip

    objectName: "soundboardClipGrid"
    activeFocusOnTab: true
    keyNavigationEnabled: false
    delegate: SoundboardEditTile {
        width: grid.cellWidth - layout.grid
        height: layout.soundboardTileMinHeight
        name: grid.names[index] ?? ""
        editor: grid.editor
        current: grid.currentIndex === index
        onMenuRequested: clipMenu.popup()
        onFocusRequested: {
            if (grid.currentItem)
                grid.currentItem.forceActiveFocus()
            else
                grid.forceActiveFocus()
        }
    }

    onSelectedClipChanged: currentIndex = selectedClip
    Keys.onPressed: event => {
        if (editor.inlineEditIndex >= 0)
            return
        if (event.key !== Qt.Key_Return && event.key !== Qt.Key_Enter) {
            AccessibleListKeys.handleNavigation(grid, event, { select: index => grid.editor.select(index) })
            return
        }
        event.accepted = true
        if (currentIndex >= 0)
            editor.activate(currentIndex)
    }

    MouseArea {
        parent: grid
        anchors.fill: parent
        z: -1
        acceptedButtons: Qt.RightButton
        onClicked: backgroundMenu.popup()
    }
    ThemeText {
        parent: grid
        anchors.centerIn: parent
        visible: grid.count === 0
        text: "Add an MP3 to start this set."
        color: operatorState.textSecondaryColor
    }
    OperatorContextMenu {
        id: clipMenu

        objectName: "soundboardClipMenu"

        MenuItem { text: "Play / Stop"; onTriggered: operatorState.playSoundboardClip(grid.selectedClip) }
        MenuItem { text: "Edit name"; onTriggered: Qt.callLater(grid.editor.buttonNameFocusRequested) }
        MenuItem { text: "Replace MP3…"; onTriggered: grid.editor.fileRequested(grid.selectedClip) }
        MenuSeparator {}
        MenuItem { text: "Move left"; enabled: grid.selectedClip > 0; onTriggered: grid.editor.moveSelected(-1) }
        MenuItem { text: "Move right"; enabled: grid.selectedClip < grid.count - 1; onTriggered: grid.editor.moveSelected(1) }
        MenuItem { text: "Delete button"; onTriggered: grid.editor.deleteSelected() }
        MenuSeparator {}
        MenuItem { text: "Add button…"; onTriggered: grid.editor.fileRequested(-1) }
    }
    OperatorContextMenu {
        id: backgroundMenu

        objectName: "soundboardBackgroundMenu"

        MenuItem { text: "Add button…"; onTriggered: grid.editor.fileRequested(-1) }
        MenuItem { text: "Browse sounds"; onTriggered: operatorState.browseSoundboardCatalog() }
        MenuItem { text: "Open sound folder"; onTriggered: operatorState.openSoundboardFolder() }
    }
}
