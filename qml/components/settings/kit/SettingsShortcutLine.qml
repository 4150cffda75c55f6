import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../ShortcutGroups.js" as ShortcutGroups

/// A keyboard action, with its keys to type over.
RowLayout {
    id: line

    required property var action
    readonly property real textHeight: names.implicitHeight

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
        }
        SettingsText {
            width: parent.width
            text: line.action.detail ?? ""
            secondary: true
            font.pixelSize: KestThemeLibrary.captionPixelSize
            wrapMode: Text.WordWrap
        }
    }
    SettingsField {
        Layout.preferredWidth: Math.max(128, 0.61 * font.pixelSize * Math.max(10, storedText.length) + 20)
        storedText: line.action.sequence ?? ""
        placeholderText: "Unassigned"
        helpText: ShortcutGroups.shortcutSequenceLabel(storedText)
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
