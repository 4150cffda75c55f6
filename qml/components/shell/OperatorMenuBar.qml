pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// The menus of the operator's window. An entry whose window is not part of the program is disabled.
MenuBar {
    id: bar

    required property var window
    required property var actions
    readonly property alias choosingFolder: folderDialog.visible
    readonly property var hotkeys: operatorState.hotkeyRows.map(row => row.sequence)

    signal mediaFolderChosen(url folder)
    signal newEventRequested()
    signal venueRequested(row: var)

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

    function hotkeyOf(actionId) {
        return operatorState.hotkeyRows.find(row => row.id === actionId)?.sequence ?? ""
    }

    // An action's keys work even while its menu is disabled.
    component Command: Action { enabled: bar.enabled }
    component Entry: Action {
        property string run
        /// A hotkey does the same as the entry; shown when the menu has no shortcut of its own.
        property string keys: shortcut ?? bar.hotkeyOf(run)

        enabled: bar.enabled && bar.actions.available(run)
        onTriggered: bar.actions.run(run)
    }
    /// Says whether it shows or hides its window.
    component WindowEntry: Action {
        required property string name
        required property string run
        readonly property LazyView view: bar.actions.viewOf(run)
        readonly property string keys: shortcut ?? bar.hotkeyOf(run)

        text: (view.open ? "Hide " : "Show ") + name
        enabled: bar.enabled && bar.actions.available(run)
        onTriggered: view.open ? view.hide() : bar.actions.run(run)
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

        // Tab goes from singer to singer and never gets here. A hotkey that the operator has put on these keys keeps them.
        Shortcut {
            readonly property string keys: "Alt+" + title.text.charAt(0)
            readonly property bool free: !bar.hotkeys.includes(keys)

            sequence: keys
            enabled: free && operatorState.focusedWindow === bar.window
            onActivated: title.click()
        }
    }

    KestMenu {
        title: "File"

        Entry { text: "Add Song Files..."; run: "addSongFiles" }
        Command { text: "Add Media Folder..."; onTriggered: folderDialog.open() }
        Entry { text: "Library"; run: "showLibraryDialog"; shortcut: "Ctrl+L" }
        MenuSeparator {}
        Command { text: "New Event"; onTriggered: bar.newEventRequested() }
        Command { text: "Save Event"; onTriggered: operatorState.saveEventRecovery() }
        Entry { text: "Sessions"; run: "showSessionManagement" }
        MenuSeparator {}
        Entry { text: "Quit Kest"; run: "quit"; shortcut: "Ctrl+Q"; enabled: true }
    }
    KestMenu {
        title: "Profile"

        WindowEntry { name: "Profiles"; run: "showProfilesDialog"; shortcut: "Ctrl+Shift+P" }
        KestMenu {
            id: venues

            readonly property var rows: operatorState.activeDJVenueRows

            title: "Venues"
            enabled: bar.actions.available("showVenuesDialog")

            Entry { text: "Manage Venues..."; run: "showVenuesDialog"; shortcut: "Ctrl+Shift+V" }
            Repeater {
                model: venues.rows.length

                NamedMenuItem {
                    required property int index

                    text: (venues.rows[index]?.isSelected ? "✓ " : "") + (venues.rows[index]?.name ?? "")
                    onTriggered: bar.venueRequested(venues.rows[index])
                }
            }
        }
        MenuSeparator {}
        Entry { text: "Manage Singers"; run: "showRemoteSingerManagement"; shortcut: "Ctrl+Shift+S" }
    }
    KestMenu {
        title: "Edit"

        Entry { text: "Undo"; run: "undo"; keys: "Ctrl+Z" }
        Entry { text: "Redo"; run: "redo"; keys: "Ctrl+Shift+Z" }
        MenuSeparator {}
        Entry { text: "Add Singer"; run: "addSinger" }
        Entry { text: "Find Song..."; run: "openSearch" }
    }
    KestMenu {
        title: "View"

        Entry { text: "Lyrics, Equalizer, Requests"; run: "toggleKaraokePanelMode" }
        Entry { text: "Singer Drawer"; run: "toggleSingerDrawer" }
        Entry { text: "Cycle Top Bar"; run: "toggleFunctionKeyHotbar" }
        Entry { text: "Cycle Window Mode"; run: "toggleFullscreen" }
        MenuSeparator {}
        Command { text: "Reset Panel Layout"; onTriggered: operatorState.resetShellLayout() }
    }
    KestMenu {
        title: "Audience"

        Entry { text: operatorState.audienceVisible ? "Hide Audience Window" : "Show Audience Window"; run: "toggleAudience"; shortcut: "Ctrl+Shift+A" }
        Entry { text: "Toggle Full Screen"; run: "toggleAudienceFullscreen"; shortcut: "Ctrl+Shift+F" }
    }
    KestMenu {
        title: "Tools"

        Entry { text: (bar.window.previewEqualizerVisible ? "Hide " : "Show ") + "Preview / Equalizer"; run: "togglePreviewEqualizer"; shortcut: "Ctrl+Shift+E" }
        Entry { text: "Music"; run: "showFillerDialog"; shortcut: "Ctrl+Shift+M" }
        Entry { text: "Soundboard"; run: "showSoundboardDialog" }
        Entry { text: "Remote Queue"; run: "showRemoteQueue"; shortcut: "Ctrl+Shift+Q" }
        Entry { text: "Recording"; run: "showRecordingDialog" }
        MenuSeparator {}
        Entry { text: "Media Issues"; run: "showMediaPreflightIssues" }
        WindowEntry { name: "MP3 Tag Editor"; run: "showFileEditor" }
        WindowEntry { name: "History"; run: "showHistoryDialog" }
        Entry { text: "Statistics"; run: "showStatisticsDialog" }
        MenuSeparator {}
        Entry { text: "Theme Editor"; run: "toggleThemeEditor"; shortcut: "Ctrl+Shift+T" }
        Entry { text: "Settings"; run: "showSettingsDialog" }
        Entry { text: "Diagnostics"; run: "showDiagnostics" }
    }
    KestMenu {
        objectName: "windowMenu"
        title: "Window"

        Command { text: "Minimize"; onTriggered: bar.window.showMinimized() }
        Command { text: "Zoom"; onTriggered: bar.window.visibility === Window.Maximized ? bar.window.showNormal() : bar.window.showMaximized() }
        Command { text: "Close Window"; onTriggered: bar.window.close() }
        MenuSeparator {}
        Command { text: "Bring All to Front"; onTriggered: operatorState.bringAllWindowsToFront() }
    }
    KestMenu {
        title: "Help"

        Entry { text: "Kest Help"; run: "showHelpDialog"; shortcut: "Ctrl+/" }
        Entry { text: "Search Help"; run: "searchHelp" }
        Entry { text: "Keyboard Shortcuts"; run: "showShortcuts" }
        MenuSeparator {}
        Command { text: "Software Updates..."; onTriggered: updates.openReview() }
        Command { text: "About Kest Karaoke"; onTriggered: operatorState.showAboutDialog() }
    }

    PathChooser {
        id: folderDialog

        title: "Add Media Folder"
        fileMode: PathChooser.Folder
        onAccepted: bar.mediaFolderChosen(selectedFolder)
    }
}
