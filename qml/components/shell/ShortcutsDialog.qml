pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Every keyboard action and its keys, which can be typed over.
OperatorDialogWindow {
    id: dialog

    title: "Kest Keyboard Shortcuts"
    maximumAutoWidth: 1180
    visible: operatorState.shortcutsDialogVisible
    childDialogOpen: keyPrompts.open
    onDismissRequested: operatorState.hideShortcutsDialog()

    component Cell: ThemeText {
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize - 3
        elide: Text.ElideRight
        wrapMode: Text.Wrap
        maximumLineCount: 2
        verticalAlignment: Text.AlignVCenter
    }
    component Heading: Cell {
        color: operatorState.textSecondaryColor
        font.bold: true
    }

    ColumnLayout {
        anchors { fill: parent; margins: dialog.dialogMargin }
        spacing: dialog.dialogSpacing

        DialogHeader {
            Layout.fillWidth: true
            title: dialog.title
            onCloseRequested: dialog.dismissRequested()
        }
        RowLayout {
            Layout.fillWidth: true
            Layout.leftMargin: 12
            Layout.rightMargin: 26
            spacing: 14

            Heading { text: "Action"; Layout.preferredWidth: KestThemeLibrary.scaled(220) }
            Heading { text: "Scope"; Layout.preferredWidth: KestThemeLibrary.scaled(70) }
            Heading { text: "Behavior"; Layout.fillWidth: true }
            Heading { text: "Keys"; Layout.preferredWidth: KestThemeLibrary.scaled(260) }
        }
        ListView {
            id: list

            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            model: operatorState.hotkeyRows.length // The rows stay while their texts change.
            ScrollBar.vertical: ScrollBar {}
            delegate: HoverRow {
                id: row

                required property int index
                readonly property var action: operatorState.hotkeyRows[index] ?? ({})

                width: list.width - 14
                height: Math.max(KestThemeLibrary.scaled(48), detail.implicitHeight + 12)
                rowIndex: index

                RowLayout {
                    anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
                    spacing: 14

                    Cell { text: row.action.title ?? ""; font.bold: true; Layout.preferredWidth: KestThemeLibrary.scaled(220) }
                    Cell { text: row.action.scope ?? ""; color: operatorState.textSecondaryColor; Layout.preferredWidth: KestThemeLibrary.scaled(70) }
                    Cell { id: detail; text: row.action.detail ?? ""; color: operatorState.textSecondaryColor; maximumLineCount: 4; Layout.fillWidth: true }
                    OperatorTextField {
                        id: keys

                        Layout.preferredWidth: KestThemeLibrary.scaled(170)
                        text: row.action.sequence ?? ""
                        placeholderText: "No key"
                        Accessible.name: "Keys for " + row.action.title
                        onEditingFinished: {
                            operatorState.setHotkeySequence(row.action.id, text)
                            text = Qt.binding(() => row.action.sequence ?? "") // A refused key gives way to the old one.
                        }
                    }
                    OperatorButton {
                        text: "Reset"
                        Layout.preferredWidth: Math.max(KestThemeLibrary.scaled(76), implicitWidth)
                        onClicked: operatorState.resetHotkeySequence(row.action.id)
                    }
                }
            }
        }
        Cell {
            Layout.fillWidth: true
            text: operatorState.status
            color: operatorState.textSecondaryColor
        }
        RowLayout {
            Layout.fillWidth: true
            spacing: dialog.dialogSpacing

            OperatorButton {
                text: "Learn function row"
                onClicked: operatorState.startActionKeyLearning()
            }
            OperatorButton {
                text: "Forget learned keys (" + operatorState.actionKeyAliasCount + ")"
                enabled: operatorState.actionKeyAliasCount > 0
                onClicked: operatorState.clearActionKeyAliases()
            }
            Item { Layout.fillWidth: true }
            OperatorButton {
                text: "Reset All"
                onClicked: operatorState.resetAllHotkeys()
            }
        }
    }
    ActionKeyPrompts {
        id: keyPrompts

        showing: operatorState.focusedWindow === dialog
    }
}
