import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The logins of the venue's singers: their PINs, their tags, and who is a regular. Everything here follows a login by its key.
OperatorDialogWindow {
    id: remoteSingersWindow

    property int selectedIndex: -1
    readonly property var selectedRow: logins.rows[selectedIndex] ?? null
    property string selectedKey: ""
    property string missingKey: "" ///< The singer who was asked for and has no login. Nobody else is shown in their place.
    readonly property string venueName: operatorState.activeDJVenueName

    function syncSelection() {
        const focusKey = operatorState.remoteSingerManagementFocusKey
        operatorState.clearRemoteSingerManagementFocus()
        const wantedKey = focusKey || missingKey
        const found = logins.indexOf(wantedKey || selectedKey)
        const last = logins.rows.length - 1
        select(found >= 0 ? found : wantedKey ? -1 : Math.min(Math.max(0, selectedIndex), last))
        missingKey = found >= 0 ? "" : wantedKey
        if (focusKey && found >= 0)
            singerList.reveal(found)
    }
    function select(index: int) {
        selectedKey = logins.rows[index]?.key ?? ""
        selectedIndex = index
        editor.follow(logins.rows[selectedIndex] ?? null)
    }

    objectName: "remoteSingerManagementDialog"
    title: "Kest Manage Singers"
    visible: operatorState.remoteSingerManagementVisible
    height: 520
    minimumHeight: 420
    maximumAutoHeight: 520
    maximumAutoWidth: higFocusedTaskDialogWidth(294)
    childDialogOpen: deleteConfirmation.visible

    onSelectedIndexChanged: select(selectedIndex)
    onVisibleChanged: {
        deleteConfirmation.close()
        editor.follow(null)
        missingKey = ""
        if (visible)
            syncSelection()
    }
    onVenueNameChanged: { // the same key is somebody else there
        deleteConfirmation.close()
        editor.forget()
    }
    onDismissRequested: operatorState.hideRemoteSingerManagement()
    Component.onCompleted: if (visible) syncSelection()

    RemoteLogins { id: logins; shown: remoteSingersWindow.visible }
    Connections {
        target: operatorState
        enabled: remoteSingersWindow.visible
        function onChanged() { remoteSingersWindow.syncSelection() }
    }
    // A tool window with the focus has an Esc of its own, and two enabled ones silence each other.
    Shortcut {
        sequence: "Esc"
        context: Qt.ApplicationShortcut
        enabled: remoteSingersWindow.visible && !remoteSingersWindow.childDialogOpen
                 && !(operatorState.focusedWindow instanceof OperatorDialogWindow)
        onActivated: remoteSingersWindow.dismissRequested()
    }

    ColumnLayout {
        anchors { fill: parent; margins: remoteSingersWindow.dialogMargin }
        spacing: 12

        DialogHeader {
            title: "Manage Singers"
            onCloseRequested: remoteSingersWindow.dismissRequested()
        }
        ThemeText {
            Layout.fillWidth: true
            text: "Venue: " + (remoteSingersWindow.venueName || "Default")
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(12)
            elide: Text.ElideRight
        }
        RowLayout {
            spacing: 14

            RemoteLoginList {
                id: singerList

                Layout.preferredWidth: Math.min(280, 0.4 * remoteSingersWindow.width)
                Layout.fillHeight: true
                rows: logins.rows
                selectedIndex: remoteSingersWindow.selectedIndex
                onSelectRequested: index => {
                    remoteSingersWindow.missingKey = ""
                    remoteSingersWindow.select(index)
                }
            }
            RemoteLoginEditor {
                id: editor

                Layout.fillWidth: true
                Layout.fillHeight: true
                login: remoteSingersWindow.selectedRow
                onRegularRequested: (key, regular) => operatorState.setRemoteSingerVenueRegular(logins.indexOf(key), regular)
                onTagsRequested: (key, tags) => operatorState.setRemoteSingerTags(logins.indexOf(key), tags)
                onPinRequested: (key, code, again) => operatorState.resetRemoteSingerCode(logins.indexOf(key), code, again)
                onDeleteRequested: {
                    deleteConfirmation.pendingKey = login.key
                    deleteConfirmation.pendingName = login.name
                    deleteConfirmation.open()
                }
            }
        }
    }
    OperatorConfirmationDialog {
        id: deleteConfirmation

        property string pendingKey: ""
        property string pendingName: ""

        objectName: "remoteSingerDeleteConfirmation"
        title: "Delete Singer Login?"
        standardButtons: Dialog.Yes | Dialog.No
        contentItem: ThemeText {
            text: deleteConfirmation.pendingName ? "Delete the remote login for " + deleteConfirmation.pendingName + "?"
                                                 : "Delete the selected remote login?"
            padding: 18
            color: operatorState.textPrimaryColor
            wrapMode: Text.Wrap
        }
        onAccepted: operatorState.deleteRemoteSinger(logins.indexOf(pendingKey))
    }
}
