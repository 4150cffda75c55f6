pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../ShortcutGroups.js" as ShortcutGroups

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
            height: Math.max(52, names.implicitHeight + 10)
            color: index % 2 ? Qt.tint(operatorState.surfaceColor, Qt.alpha(operatorState.raisedColor, 0.34)) : operatorState.surfaceColor

            RowLayout {
                anchors { fill: parent; leftMargin: 18; rightMargin: 18 }
                spacing: 14

                Column {
                    id: names

                    Layout.fillWidth: true
                    spacing: 2
                    ToolTip.delay: 700
                    ToolTip.text: line.action.title + ": " + line.action.detail
                    ToolTip.visible: hover.hovered

                    HoverHandler { id: hover }
                    SettingsText {
                        width: parent.width
                        text: line.action.title ?? ""
                        font.bold: true
                        wrapMode: Text.WordWrap
                        maximumLineCount: 2
                        elide: Text.ElideRight
                    }
                    SettingsText {
                        width: parent.width
                        text: line.action.detail ?? ""
                        secondary: true
                        font.pixelSize: KestThemeLibrary.captionPixelSize
                        wrapMode: Text.WordWrap
                        maximumLineCount: 3
                        elide: Text.ElideRight
                    }
                }
                SettingsField {
                    Layout.preferredWidth: Math.max(128, 0.61 * font.pixelSize * Math.max(10, storedText.length) + 20)
                    storedText: line.action.sequence ?? ""
                    placeholderText: "Unassigned"
                    helpText: ShortcutGroups.sequenceLabel(storedText)
                    horizontalAlignment: Text.AlignHCenter
                    font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.smallPixelSize }
                    Accessible.name: "Keys for " + line.action.title
                    onCommitted: text => operatorState.setHotkeySequence(line.action.id, text)
                }
                SettingsIconButton {
                    commandText: "Reset"
                    commandIcon: "↺"
                    onClicked: operatorState.resetHotkeySequence(line.action.id)
                }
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
