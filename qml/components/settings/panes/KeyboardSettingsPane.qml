pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../ShortcutGroups.js" as ShortcutGroups

SettingsPane {
    id: pane

    required property var groupRows ///< the rows of each group of shortcuts, by the group's id
    readonly property int learnedKeys: operatorState.actionKeyAliasCount

    gridName: "keyboardGrid"
    gridWidth: Math.min(innerWidth, Math.max(520, 0.6 * innerWidth))

    SettingsSectionHeader { text: "Keyboard"; gapAbove: 0 }
    RowLayout {
        width: parent.width
        spacing: 10

        SettingsRemark { text: "Global and search shortcuts" }
        SettingsButton { text: "Reset All"; leastWidth: 92; onClicked: operatorState.resetAllHotkeys() }
    }
    SettingsNote {
        text: pane.learnedKeys > 0 ? pane.learnedKeys + " learned action-key override" + (pane.learnedKeys === 1 ? "" : "s")
                                   : "No learned action-key overrides"
        font.pixelSize: KestThemeLibrary.captionPixelSize
    }
    SettingsButtons {
        SettingsButton { text: "Learn Row"; leastWidth: 92; onClicked: operatorState.startActionKeyLearning() }
        SettingsButton {
            text: "Clear Learned"
            leastWidth: 118
            enabled: pane.learnedKeys > 0
            onClicked: operatorState.clearActionKeyAliases()
        }
    }
    SettingsOptionRow {
        label: "Show Hotkeys at Startup"
        checked: operatorState.functionKeyHotbarVisibleAtStartup
        commitChecked: on => operatorState.functionKeyHotbarVisibleAtStartup = on
    }
    Repeater {
        model: ShortcutGroups.groups

        SettingsShortcutGroup {
            required property var modelData

            groupId: modelData.id
            title: modelData.title
            rows: pane.groupRows[groupId] ?? []
        }
    }
}
