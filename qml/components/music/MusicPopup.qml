pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// A modal sheet in the middle of the Music window: a header over a column of controls.
Popup {
    id: popup

    required property string title
    default property alias rows: column.data

    x: Math.round((parent.width - width) / 2)
    y: Math.round((parent.height - height) / 2)
    modal: true
    focus: true
    closePolicy: Popup.CloseOnEscape | Popup.CloseOnPressOutside

    background: Rectangle { radius: 7; color: operatorState.surfaceColor }
    contentItem: ColumnLayout {
        id: column

        spacing: 10

        DialogHeader { title: popup.title; onCloseRequested: popup.close() }
    }
}
