import QtQuick

/// Binds every action of the hotkey table to its keys. The actions of the song search belong to its overlay.
Item {
    id: shortcuts

    required property var actions
    property bool active: true

    // Keys that reach an action besides the operator's own.
    readonly property var extraKeys: ({ showLibraryDialog: "Shift+F8", showStatisticsDialog: "Shift+F10", showSettingsDialog: "Shift+F12" })
    readonly property var ids: operatorState.hotkeyRows.filter(row => row.scope !== "Search").map(row => row.id)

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
                enabled: shortcuts.active && shortcuts.actions.available(binding.modelData)
                onActivated: shortcuts.actions.run(binding.modelData)
            }
        }
    }
    Connections {
        target: operatorState
        function onActionKeyAliasActivated(actionId) {
            if (shortcuts.active)
                shortcuts.actions.run(actionId)
        }
    }
}
