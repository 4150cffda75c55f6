pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The running show at a glance, and what can be done with it as a whole. It scrolls in a low window.
Rectangle {
    id: pane

    required property int historyCount
    readonly property bool unsaved: operatorState.recoveryProtected
    readonly property bool editable: !operatorState.library.indexing
    readonly property bool named: operatorState.sessionCustomName !== ""

    signal renameRequested()
    signal endRequested()
    signal importRequested()

    /// Keeps the control that the Tab key reached in view.
    function reveal(item: Item) {
        const top = item.mapToItem(column, 0, 0).y
        scroller.contentY = Math.min(top, Math.max(scroller.contentY, top + item.height - scroller.height))
    }

    implicitWidth: Math.max(340, longestOption.implicitWidth + 28)
    radius: 7
    color: operatorState.surfaceColor
    border { width: unsaved ? 1 : 0; color: "#d29922" }

    component Line: ReportLabel { Layout.fillWidth: true }
    component Sentence: Line { wrapMode: Text.Wrap; maximumLineCount: 6 }
    component Rule: Rectangle { Layout.fillWidth: true; implicitHeight: 1; color: operatorState.borderColor }
    component Command: OperatorButton {
        id: command

        Layout.fillWidth: true
        onVisualFocusChanged: if (visualFocus) pane.reveal(command)
    }

    Flickable {
        id: scroller

        anchors { fill: parent; margins: 14; rightMargin: 2 }
        contentHeight: column.height
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        ScrollBar.vertical: ScrollBar { policy: scroller.contentHeight > scroller.height ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }

        ColumnLayout {
            id: column

            width: scroller.width - 12
            height: Math.max(implicitHeight, scroller.height)
            spacing: 10

            Line { text: "CURRENT SESSION"; font { pixelSize: KestThemeLibrary.scaled(13); bold: true } }
            Sentence { text: operatorState.sessionDisplayName; maximumLineCount: 2; font { pixelSize: KestThemeLibrary.scaled(18); bold: true } }
            RowLayout {
                Line { text: pane.named ? "Custom name" : "Calculated name"; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
                Command {
                    objectName: "sessionRenameButton"
                    Layout.fillWidth: false
                    text: "Rename…"
                    enabled: pane.editable && !pane.unsaved
                    onClicked: pane.renameRequested()
                }
            }
            Command {
                text: "Use Calculated Name"
                visible: pane.named
                enabled: pane.editable && !pane.unsaved
                onClicked: operatorState.renameSession("")
            }
            Rule {}
            Line { text: "DJ profile: " + operatorState.profileName }
            Line { text: operatorState.activeDJVenueName ? "Venue: " + operatorState.activeDJVenueName : "Venue: Not selected" }
            Sentence { text: "Started: " + operatorState.sessionStartText }
            Sentence {
                text: operatorState.recoveryStatus
                color: pane.unsaved ? operatorState.themeTextColor("#f2cc60") : operatorState.textSecondaryColor
            }
            Rule {}
            Line { text: operatorState.singerRows.length + " singers" }
            Line { text: operatorState.queueRows.length + " queued songs" }
            Line { text: pane.historyCount + " history entries" }
            Line { text: operatorState.currentTitle ? "Loaded: " + operatorState.currentTitle : "No loaded song" }
            Item { Layout.fillHeight: true }
            OperatorCheckBox {
                id: longestOption

                Layout.fillWidth: true
                text: "Automatically load last session"
                checked: operatorState.automaticallyLoadLastSession
                onToggled: operatorState.automaticallyLoadLastSession = checked
            }
            OperatorCheckBox {
                Layout.fillWidth: true
                text: "Save session when quitting"
                checked: operatorState.saveSessionOnQuit
                onToggled: operatorState.saveSessionOnQuit = checked
            }
            Command { text: "Save Now"; enabled: pane.editable; onClicked: operatorState.saveEventRecovery() }
            Command { text: "Open Full History"; enabled: pane.historyCount > 0; onClicked: operatorState.showHistoryDialog() }
            Command { text: "End Show"; destructive: true; enabled: pane.editable; onClicked: pane.endRequested() }
            Command { text: "Import Legacy Session"; enabled: pane.editable; onClicked: pane.importRequested() }
            Command { text: "Show Archives Folder"; onClicked: operatorState.openRecoveryArchivesFolder() }
        }
    }
}
