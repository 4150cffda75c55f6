pragma ComponentBehavior: Bound
import QtQuick

/// Binds every action of the hotkey table to its keys. The actions of the song search belong to its overlay.
Item {
    id: shortcuts

    required property var window ///< the operator's window
    required property var actions
    property bool active: true
    property bool searching: false ///< The song search is open. It leaves only the key for the next singer.

    // Keys that reach an action besides the operator's own.
    readonly property var extraKeys: ({ showLibraryDialog: "Shift+F8", showStatisticsDialog: "Shift+F10", showSettingsDialog: "Shift+F12",
                                        toggleThemeEditor: "Ctrl+T" })
    readonly property var ids: operatorState.hotkeyRows.filter(row => row.scope !== "Search").map(row => row.id)

    /// The keys stand down in other windows, but the key that opened one also closes it. While the function row is learned,
    /// its keys only answer.
    function leadsToOpenView(id) {
        return actions.viewOf(id)?.open ?? false
    }
    function listensTo(id) {
        return !window.profileLoginVisible && !operatorState.actionKeyLearningVisible && actions.available(id)
               && (active && (!searching || id === "addSinger") || leadsToOpenView(id))
    }

    Repeater {
        model: shortcuts.ids

        Item {
            id: binding

            required property string modelData

            Shortcut {
                sequences: {
                    operatorState.hotkeyRows // keys may be changed while the program runs
                    return operatorState.shortcutSequences([operatorState.hotkeySequence(binding.modelData),
                                                            shortcuts.extraKeys[binding.modelData] ?? ""])
                }
                context: shortcuts.leadsToOpenView(binding.modelData) ? Qt.ApplicationShortcut : Qt.WindowShortcut
                enabled: shortcuts.listensTo(binding.modelData)
                onActivated: shortcuts.window.dispatchHotkey(binding.modelData)
            }
        }
    }
    Shortcut {
        sequences: operatorState.shortcutSequences("Ctrl+Alt+Shift+Return")
        context: Qt.ApplicationShortcut
        enabled: !shortcuts.window.profileLoginVisible && shortcuts.actions.available("toggleSessionHistory")
        onActivated: shortcuts.window.dispatchHotkey("toggleSessionHistory")
    }
    // As keys of the menu they would undo unseen behind a question.
    Shortcut {
        sequence: "Ctrl+Z"
        enabled: shortcuts.listensTo("undo")
        onActivated: shortcuts.window.dispatchHotkey("undo")
    }
    Shortcut {
        sequence: "Ctrl+Shift+Z"
        enabled: shortcuts.listensTo("redo")
        onActivated: shortcuts.window.dispatchHotkey("redo")
    }
    Connections {
        target: operatorState
        function onActionKeyAliasActivated(actionId) {
            if (shortcuts.listensTo(actionId))
                shortcuts.window.dispatchHotkey(actionId)
        }
    }
}
