import QtQuick
import QtQuick.Layouts

/// The commands on one singer, over the singers panel.
Rectangle {
    id: singerContextMenu

    required property Item panel

    readonly property int coreIndex: panel.singerContextCoreIndex
    readonly property string singerState: panel.singersByKey[panel.singerContextKey]?.state ?? ""

    function close() { panel.closeContextMenu() }
    function stepFocus(step) {
        const entries = column.children.filter(item => item.contextMenuItem === true && item.visible && item.enabled)
        const at = entries.findIndex(item => item.activeFocus)
        entries[at < 0 && step < 0 ? entries.length - 1 : (at + step + entries.length) % entries.length].forceActiveFocus(Qt.TabFocusReason)
    }

    /// Runs on the singer the menu was opened for; the menu closes first.
    component Entry: OperatorButton {
        signal chosen(int displayIndex, int coreIndex, string name)

        Layout.fillWidth: true
        Layout.preferredHeight: 36
        contextMenuItem: true
        onClicked: {
            const display = singerContextMenu.panel.singerContextIndex, core = singerContextMenu.coreIndex
            const name = singerContextMenu.panel.singerContextName
            singerContextMenu.close()
            chosen(display, core, name)
        }
        Keys.onReturnPressed: click()
        Keys.onEnterPressed: click()
    }
    component Divider: Rectangle {
        Layout.fillWidth: true
        Layout.preferredHeight: 1
        color: operatorState.borderColor
    }

    x: Math.round((panel.width - width) / 2)
    y: Math.round((panel.height - height) / 2)
    width: Math.min(330, Math.max(240, panel.width - 24))
    height: column.implicitHeight + 16
    visible: panel.singerContextVisible
    radius: 8
    color: operatorState.raisedColor
    border.color: operatorState.accentColor

    onVisibleChanged: {
        if (visible)
            forceActiveFocus()
    }
    // An open menu has the keyboard to itself.
    Keys.onPressed: event => {
        event.accepted = true
        if (event.key === Qt.Key_Escape)
            close()
        else if (event.key === Qt.Key_Down || event.key === Qt.Key_Up)
            stepFocus(event.key === Qt.Key_Down ? 1 : -1)
    }
    MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons }

    ColumnLayout {
        id: column

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 8 }
        spacing: 4

        ThemeText {
            Layout.fillWidth: true
            Layout.preferredHeight: 30
            text: singerContextMenu.panel.singerContextName
            color: operatorState.textSecondaryColor
            font { bold: true; pixelSize: Math.max(12, operatorState.applicationFontSize) }
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        Entry {
            text: "Manage"
            enabled: singerContextMenu.panel.singerManagementAvailable
            onChosen: (display, core, name) => singerContextMenu.panel.manageSinger(name)
        }
        Entry { text: "Rename"; onChosen: display => singerContextMenu.panel.requestRename(display) }
        Entry {
            text: "Add Song"
            onChosen: (display, core) => {
                operatorState.selectedSingerIndex = core
                singerContextMenu.panel.addSongRequested()
            }
        }
        Divider {}
        Entry {
            text: "Up"
            enabled: singerContextMenu.coreIndex > 0
            onChosen: (display, core) => operatorState.moveSinger(core, -1)
        }
        Entry {
            text: "Down"
            enabled: singerContextMenu.coreIndex >= 0 && singerContextMenu.coreIndex + 1 < singerContextMenu.panel.singerProjection.length
            onChosen: (display, core) => operatorState.moveSinger(core, 1)
        }
        Divider {}
        Entry { text: "Away"; onChosen: (display, core) => operatorState.updateSingerState(core, "Away") }
        Entry { text: "Skip"; onChosen: (display, core) => operatorState.updateSingerState(core, "Skipped") }
        Entry {
            text: "Return"
            visible: singerContextMenu.singerState === "Away" || singerContextMenu.singerState === "Skipped"
            onChosen: (display, core) => operatorState.updateSingerState(core, "Ready")
        }
        Divider {}
        Entry { text: "Clear Queue"; destructive: true; onChosen: display => singerContextMenu.panel.requestClear(display) }
        Entry { text: "Delete"; destructive: true; onChosen: display => singerContextMenu.panel.requestDelete(display) }
    }
}
