import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Dialogs

/// The menus of the operator's window. An entry whose window is not part of the program is disabled.
MenuBar {
    id: bar

    required property var window
    required property var actions
    readonly property alias choosingFolder: folderDialog.visible

    signal mediaFolderChosen(url folder)
    signal newEventRequested()

    /// What the menus hold, for reports: a title and its entries.
    function snapshot() {
        const menus = []
        for (let m = 0; m < count; ++m) {
            const menu = menuAt(m), items = []
            for (let i = 0; i < menu.count; ++i) {
                const item = menu.itemAt(i)
                if (item instanceof MenuSeparator)
                    items.push({ separator: true })
                else
                    items.push({ text: item.text, shortcut: menu.keysOf(item) })
            }
            menus.push({ title: menu.title, items: items })
        }
        return menus
    }

    component Entry: Action {
        property string run
        /// A hotkey does the same as the entry; shown when the menu has no shortcut of its own.
        readonly property string keys: shortcut ?? operatorState.hotkeyRows.find(row => row.id === run)?.sequence ?? ""
        enabled: bar.actions.available(run)
        onTriggered: bar.actions.run(run)
    }
    component KestMenu: OperatorContextMenu { contextFontSize: operatorState.applicationFontSize }

    background: Rectangle { color: operatorState.surfaceColor }
    delegate: MenuBarItem {
        id: title

        contentItem: ThemeText {
            text: title.text
            color: title.highlighted ? operatorState.surfaceTextColor(operatorState.selectionColor) : operatorState.textPrimaryColor
            font.pixelSize: operatorState.applicationFontSize - 2
            verticalAlignment: Text.AlignVCenter
        }
        background: Rectangle { color: title.highlighted ? operatorState.selectionColor : "transparent" }
    }

    KestMenu {
        title: "File"

        Action {
            text: "Add Media Folder..."
            onTriggered: folderDialog.open()
        }
        Entry { text: "Library"; run: "showLibraryDialog"; shortcut: "Ctrl+L" }
        MenuSeparator {}
        Action { text: "New Event"; onTriggered: bar.newEventRequested() }
        Action { text: "Save Event"; onTriggered: operatorState.saveEventRecovery() }
        MenuSeparator {}
        Entry { text: "Quit Kest"; run: "quit"; shortcut: "Ctrl+Q" }
    }
    KestMenu {
        title: "Profile"

        Entry { text: (operatorState.profilesDialogVisible ? "Hide " : "Show ") + "Profiles"; run: "showProfilesDialog"; shortcut: "Ctrl+Shift+P" }
        Entry { text: "Manage Venues..."; run: "showVenuesDialog"; shortcut: "Ctrl+Shift+V" }
    }
    KestMenu {
        title: "Edit"

        Action { text: "Undo"; shortcut: "Ctrl+Z"; enabled: operatorState.undoCount > 0; onTriggered: operatorState.undo() }
        Action { text: "Redo"; shortcut: "Ctrl+Shift+Z"; enabled: operatorState.redoCount > 0; onTriggered: operatorState.redo() }
        MenuSeparator {}
        Entry { text: "Add Singer"; run: "addSinger" }
        Entry { text: "Find Song..."; run: "openSearch" }
        Entry { text: "Manage Singers"; run: "showRemoteSingerManagement"; shortcut: "Ctrl+Shift+S" }
    }
    KestMenu {
        title: "View"

        Entry { text: (bar.window.previewEqualizerVisible ? "Hide " : "Show ") + "Preview / Equalizer"; run: "togglePreviewEqualizer"; shortcut: "Ctrl+Shift+E" }
        Entry { text: "Lyrics, Equalizer, Requests"; run: "toggleKaraokePanelMode" }
        Entry { text: "Cycle Top Bar"; run: "toggleFunctionKeyHotbar" }
        Entry { text: "Theme Editor"; run: "toggleThemeEditor"; shortcut: "Ctrl+Shift+T" }
        MenuSeparator {}
        Action { text: "Reset Panel Layout"; onTriggered: operatorState.resetShellLayout() }
    }
    KestMenu {
        title: "Audience"

        Entry { text: operatorState.audienceVisible ? "Hide Audience Window" : "Show Audience Window"; run: "toggleAudience"; shortcut: "Ctrl+Shift+A" }
        Action { text: "Toggle Full Screen"; shortcut: "Ctrl+Shift+F"; enabled: operatorState.audienceVisible; onTriggered: operatorState.toggleAudienceFullscreen() }
    }
    KestMenu {
        title: "Tools"

        Entry { text: "Music"; run: "showFillerDialog"; shortcut: "Ctrl+Shift+M" }
        Entry { text: "Remote Queue"; run: "showRemoteQueue"; shortcut: "Ctrl+Shift+Q" }
        Entry { text: "Recording"; run: "showRecordingDialog" }
        MenuSeparator {}
        Entry { text: (operatorState.fileEditorVisible ? "Hide " : "Show ") + "MP3 Tag Editor"; run: "showFileEditor" }
        Entry { text: (operatorState.historyDialogVisible ? "Hide " : "Show ") + "History"; run: "showHistoryDialog" }
        Entry { text: "Statistics"; run: "showStatisticsDialog" }
        MenuSeparator {}
        Entry { text: "Settings"; run: "showSettingsDialog" }
    }
    KestMenu {
        objectName: "windowMenu"
        title: "Window"

        Action { text: "Minimize"; onTriggered: bar.window.showMinimized() }
        Action { text: "Zoom"; onTriggered: bar.window.visibility === Window.Maximized ? bar.window.showNormal() : bar.window.showMaximized() }
        Action { text: "Close Window"; onTriggered: bar.window.close() }
        MenuSeparator {}
        Action { text: "Bring All to Front"; onTriggered: operatorState.bringAllWindowsToFront() }
    }
    KestMenu {
        title: "Help"

        Entry { text: "Kest Help"; run: "showHelpDialog" }
        Entry { text: "Search Help"; run: "searchHelp"; shortcut: "Ctrl+/" }
        Entry { text: "Keyboard Shortcuts"; run: "showShortcuts" }
        MenuSeparator {}
        Action { text: "About Kest Karaoke"; onTriggered: operatorState.showAboutDialog() }
    }

    FolderDialog {
        id: folderDialog

        title: "Add Media Folder"
        onAccepted: bar.mediaFolderChosen(selectedFolder)
    }
}
