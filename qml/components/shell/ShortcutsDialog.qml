import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Every keyboard action and its keys.
OperatorDialogWindow {
    id: dialog

    title: "Kest Keyboard Shortcuts"
    maximumAutoWidth: 1100
    visible: operatorState.shortcutsDialogVisible
    onDismissRequested: operatorState.hideShortcutsDialog()

    component Cell: ThemeText {
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize - 3
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }

    ColumnLayout {
        anchors { fill: parent; margins: dialog.dialogMargin }
        spacing: dialog.dialogSpacing

        DialogHeader {
            Layout.fillWidth: true
            title: dialog.title
            onCloseRequested: dialog.dismissRequested()
        }
        ListView {
            id: list

            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            model: operatorState.hotkeyRows
            ScrollBar.vertical: ScrollBar {}
            delegate: HoverRow {
                id: row

                required property int index
                required property var modelData

                width: list.width - 14
                height: 44
                rowIndex: index

                RowLayout {
                    anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
                    spacing: 14

                    Cell { text: row.modelData.title ?? ""; font.bold: true; Layout.preferredWidth: 240 }
                    Cell { text: row.modelData.scope ?? ""; color: operatorState.textSecondaryColor; Layout.preferredWidth: 70 }
                    Cell { text: row.modelData.detail ?? ""; color: operatorState.textSecondaryColor; Layout.fillWidth: true }
                    Cell { text: row.modelData.sequence ?? ""; font.bold: true; Layout.preferredWidth: 150; horizontalAlignment: Text.AlignRight }
                }
            }
        }
    }
}
