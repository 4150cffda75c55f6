import QtQuick

SettingsPane {
    id: pane

    readonly property bool childDialogOpen: editor.dialogOpen

    AdCardsEditor {
        id: editor

        width: parent.width
        onRevealRequested: field => pane.reveal(field)
    }
}
