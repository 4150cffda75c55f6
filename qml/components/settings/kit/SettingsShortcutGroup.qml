pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Some keyboard actions under a heading, with their keys to type over.
Column {
    id: shortcutGroup

    required property string groupId
    required property string title
    required property var rows

    width: parent.width

    Rectangle {
        width: parent.width
        height: 34
        radius: 5
        color: operatorState.raisedColor

        RowLayout {
            anchors { fill: parent; leftMargin: 14; rightMargin: 14 }
            spacing: 8

            SettingsText { Layout.fillWidth: true; text: shortcutGroup.title; font.bold: true; elide: Text.ElideRight }
            SettingsText {
                text: shortcutGroup.rows.length
                secondary: true
                font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.smallPixelSize }
            }
        }
    }
    Repeater {
        model: shortcutGroup.rows.length // A new key must not rebuild the line that it is typed in.

        Rectangle {
            id: line

            required property int index
            readonly property var action: shortcutGroup.rows[index] ?? ({})

            objectName: "settings_shortcut_" + action.id
            width: shortcutGroup.width
            height: Math.max(52, controls.textHeight + 10)
            color: index % 2 ? Qt.tint(operatorState.surfaceColor, Qt.alpha(operatorState.raisedColor, 0.34)) : operatorState.surfaceColor

            SettingsShortcutLine {
                id: controls

                anchors { fill: parent; leftMargin: 18; rightMargin: 18 }
                action: line.action
            }
            Rectangle {
                anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
                height: 1
                color: operatorState.borderColor
                opacity: 0.42
            }
        }
    }
}
