pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The commands on one singer, over the singers panel.
Rectangle {
    id: singerContextMenu

    required property SingerRows rows

    property string singerKey: "" ///< whom it is about, wherever the rotation moves them
    readonly property bool open: singerKey !== ""
    readonly property int coreIndex: rows.coreIndexOf(singerKey)
    readonly property var singer: rows.keyed.byKey[singerKey] ?? ({ name: "", state: "" })

    signal closed()
    signal manageRequested(string name)
    signal addSongRequested()
    signal renameRequested(string key)
    signal clearRequested(string key)
    signal deleteRequested(string key)

    function openFor(key: string) {
        if (rows.coreIndexOf(key) < 0)
            return
        singerKey = key
        operatorState.selectedSingerIndex = coreIndex
    }
    function close(): bool {
        if (!open)
            return false
        singerKey = ""
        closed()
        return true
    }
    function stepFocus(step) {
        const entries = column.children.filter(item => item.contextMenuItem === true && item.visible && item.enabled)
        const at = entries.findIndex(item => item.activeFocus)
        entries[at < 0 && step < 0 ? entries.length - 1 : (at + step + entries.length) % entries.length].forceActiveFocus(Qt.TabFocusReason)
    }

    /// Runs on the singer the menu was opened for; the menu closes first.
    component Entry: OperatorButton {
        signal chosen(string key, int coreIndex, string name)

        Layout.fillWidth: true
        Layout.preferredHeight: 36
        contextMenuItem: true
        onClicked: {
            const key = singerContextMenu.singerKey, core = singerContextMenu.coreIndex, name = singerContextMenu.singer.name
            singerContextMenu.close()
            chosen(key, core, name)
        }
        Keys.onReturnPressed: click()
        Keys.onEnterPressed: click()
    }
    component Divider: Rectangle {
        Layout.fillWidth: true
        Layout.preferredHeight: 1
        color: operatorState.borderColor
    }

    objectName: "singerContextMenu"
    height: column.implicitHeight + 16
    visible: open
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

    Connections {
        target: singerContextMenu.rows
        function onRearranged() {
            if (singerContextMenu.coreIndex < 0)
                singerContextMenu.close()
        }
    }
    MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons }

    ColumnLayout {
        id: column

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 8 }
        spacing: 4

        ThemeText {
            Layout.fillWidth: true
            Layout.preferredHeight: 30
            text: singerContextMenu.singer.name
            color: operatorState.textSecondaryColor
            font { bold: true; pixelSize: Math.max(12, operatorState.applicationFontSize) }
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        Entry {
            text: "Manage"
            onChosen: (key, core, name) => singerContextMenu.manageRequested(name)
        }
        Entry { text: "Rename"; onChosen: key => singerContextMenu.renameRequested(key) }
        Entry {
            text: "Add Song"
            onChosen: (key, core) => {
                operatorState.selectedSingerIndex = core
                singerContextMenu.addSongRequested()
            }
        }
        Divider {}
        Entry {
            text: "Up"
            enabled: singerContextMenu.coreIndex > 0
            onChosen: (key, core) => operatorState.moveSinger(core, -1)
        }
        Entry {
            text: "Down"
            enabled: singerContextMenu.coreIndex >= 0 && singerContextMenu.coreIndex + 1 < singerContextMenu.rows.count
            onChosen: (key, core) => operatorState.moveSinger(core, 1)
        }
        Divider {}
        Entry { text: "Away"; onChosen: (key, core) => operatorState.updateSingerState(core, "Away") }
        Entry { text: "Skip"; onChosen: (key, core) => operatorState.updateSingerState(core, "Skipped") }
        Entry {
            text: "Return"
            visible: singerContextMenu.singer.state === "Away" || singerContextMenu.singer.state === "Skipped"
            onChosen: (key, core) => operatorState.updateSingerState(core, "Ready")
        }
        Divider {}
        Entry { text: "Clear Queue"; destructive: true; onChosen: key => singerContextMenu.clearRequested(key) }
        Entry { text: "Delete"; destructive: true; onChosen: key => singerContextMenu.deleteRequested(key) }
    }
}
