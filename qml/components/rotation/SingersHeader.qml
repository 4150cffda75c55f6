pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The top of the singers panel: its commands, or in their place the field for a new singer's name.
Item {
    id: header

    property bool addEntryVisible: false

    signal keyboardReleased()
    /// The singer left earlier, with songs in their queue.
    signal restoreQuestionRequested(string name, int songs)
    signal deleteSelectedRequested()

    function showAddEntry() {
        addEntryVisible = true
        nameEntry.forceActiveFocus()
        nameEntry.selectAll()
    }
    function hideAddEntry() {
        // The song search may have opened for the new singer and be typed into already.
        const hadFocus = nameEntry.activeFocus
        addEntryVisible = false
        nameEntry.text = ""
        if (hadFocus)
            keyboardReleased()
    }
    function submitSinger() {
        const candidate = nameEntry.displayText.trim() // an input method may not have finished the last syllable
        // Adding asks for an unconfirmed session first, and then the name must still stand here.
        const saved = operatorState.sessionReadyConfirmed ? operatorState.restorableSingerQueueCount(candidate) : 0
        if (saved > 0) {
            hideAddEntry()
            restoreQuestionRequested(candidate, saved)
        } else if (candidate === "" || operatorState.addSinger(candidate)) {
            hideAddEntry()
        } else {
            // The refusal may have opened a question, which keeps the keyboard until it is answered.
            nameEntry.text = candidate
            nameEntry.focus = true
            nameEntry.selectAll()
        }
    }

    component InsertMode: MenuItem {
        required property string mode
        required property string name

        text: (operatorState.singerRotationInsertMode === mode ? "✓ " : "") + name
        onTriggered: operatorState.singerRotationInsertMode = mode
    }

    implicitWidth: commands.implicitWidth
    implicitHeight: operatorState.interfaceControlHeight

    RowLayout {
        id: commands

        objectName: "singersHeader"
        anchors.fill: parent
        visible: !header.addEntryVisible
        spacing: 0

        PanelHeaderButton {
            objectName: "singersTab"
            baseWidth: 92
            visible: operatorState.showAreaLabels
            text: "Singers"
            tabStyle: true
            selected: true
            allowTextElide: false
        }
        Item { Layout.fillWidth: true }
        PanelHeaderButton {
            baseWidth: commandLabelMode === "icon" ? 41 : 74
            commandText: "Add"
            commandIcon: "+"
            commandLabelMode: operatorState.singerCommandLabelMode
            borderless: true
            Accessible.name: "Add singer"
            onClicked: header.showAddEntry()
        }
        PanelHeaderButton {
            objectName: "singerRotationMenuButton"
            baseWidth: 34
            text: "⚙"
            helpText: "Singer options"
            borderless: true
            onClicked: singerRotationMenu.popup()

            OperatorContextMenu {
                id: singerRotationMenu

                InsertMode { mode: "half"; name: "50%" }
                InsertMode { mode: "fair"; name: "Fair" }
                InsertMode { mode: "alwaysLast"; name: "Last" }
                MenuSeparator {}
                MenuItem {
                    text: "Delete Selected Singer"
                    enabled: operatorState.selectedSingerIndex >= 0
                    onTriggered: header.deleteSelectedRequested()
                }
            }
        }
    }
    RowLayout {
        objectName: "singerEntryHeader"
        anchors.fill: parent
        visible: header.addEntryVisible
        spacing: 0

        OperatorTextField {
            id: nameEntry

            objectName: "singerNameEntry"
            Layout.fillWidth: true
            Layout.fillHeight: true
            placeholderText: "New singer"
            font.pixelSize: operatorState.interfacePanelControlFontSize - 1
            selectByMouse: true
            Accessible.name: "New singer name"
            onAccepted: header.submitSinger()
            Keys.onEscapePressed: header.hideAddEntry()
        }
        PanelHeaderButton {
            objectName: "singerAddSubmitButton"
            baseWidth: 34
            commandText: "Add singer"
            commandIcon: "↵"
            commandLabelMode: "icon"
            onClicked: header.submitSinger()
        }
    }
}
