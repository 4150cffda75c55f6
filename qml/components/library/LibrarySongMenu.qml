pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts

/// What can be done with one song of the library. It lies over the whole window, and a press beside it closes it.
MouseArea {
    id: menu

    readonly property var rows: operatorState.library.rowModel
    property int contextResultIndex: -1
    property var song: ({})

    signal queueRequested(int index)
    signal closed()

    function openFor(index: int) {
        contextResultIndex = index
        song = rows.entryAt(index)
        visible = true
        resultContextMenu.forceActiveFocus()
    }
    function closeResultMenu(): bool {
        if (!visible)
            return false
        visible = false
        closed()
        return true
    }

    component Entry: OperatorButton {
        signal chosen()

        Layout.fillWidth: true
        Layout.preferredHeight: Math.max(36, implicitContentHeight + 4)
        contextMenuItem: true
        onClicked: if (menu.closeResultMenu()) chosen()
        Keys.onReturnPressed: click()
        Keys.onEnterPressed: click()
    }

    visible: false
    acceptedButtons: Qt.LeftButton | Qt.RightButton
    hoverEnabled: true
    onPressed: closeResultMenu()
    onWheel: wheel => wheel.accepted = true

    // The entries act on a row, which must still be the song that the heading names.
    Connections {
        target: menu.rows
        enabled: menu.visible
        function onReplaced() {
            const shown = menu.rows.entryAt(menu.contextResultIndex)
            if (shown.id !== menu.song.id || shown.path !== menu.song.path)
                menu.closeResultMenu()
        }
    }
    Rectangle {
        id: resultContextMenu

        readonly property Item firstEntry: queueEntry.enabled ? queueEntry : revealEntry

        objectName: "libraryRowContextMenu"
        anchors.centerIn: parent
        width: Math.min(360, Math.max(260, parent.width - 48))
        height: column.implicitHeight + 16
        radius: 8
        color: operatorState.raisedColor
        border.color: operatorState.accentColor
        Keys.onEscapePressed: menu.closeResultMenu()
        KeyNavigation.down: firstEntry
        KeyNavigation.tab: firstEntry
        KeyNavigation.up: copyEntry
        KeyNavigation.backtab: copyEntry

        MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons }
        ColumnLayout {
            id: column

            anchors { fill: parent; margins: 8 }
            spacing: 4

            ThemeText {
                Layout.fillWidth: true
                Layout.preferredHeight: Math.max(30, implicitHeight)
                text: menu.song.title || "Song actions"
                color: operatorState.textSecondaryColor
                font.pixelSize: Math.max(12, operatorState.applicationFontSize)
                font.bold: true
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
                maximumLineCount: 1
            }
            Rectangle {
                Layout.fillWidth: true
                implicitHeight: 1
                color: operatorState.borderColor
            }
            Entry {
                id: queueEntry

                objectName: "libraryMenuQueue"
                text: "Queue"
                helpText: "Add this song to the selected singer queue."
                enabled: operatorState.selectedSingerIndex >= 0
                KeyNavigation.down: playEntry
                KeyNavigation.tab: playEntry
                onChosen: menu.queueRequested(menu.contextResultIndex)
            }
            Entry {
                id: playEntry

                text: "Play"
                helpText: "Queue and start this song now."
                enabled: queueEntry.enabled
                KeyNavigation.down: revealEntry
                KeyNavigation.tab: revealEntry
                onChosen: operatorState.library.playResultNow(menu.contextResultIndex, operatorState.selectedSingerIndex)
            }
            Entry {
                id: revealEntry

                text: "Show File Location"
                KeyNavigation.down: copyEntry
                KeyNavigation.tab: copyEntry
                onChosen: operatorState.library.revealResult(menu.contextResultIndex)
            }
            Entry {
                id: copyEntry

                text: "Copy Path"
                KeyNavigation.down: queueEntry
                KeyNavigation.tab: queueEntry
                onChosen: operatorState.library.copyResultPath(menu.contextResultIndex)
            }
        }
    }
}
