import QtQuick
import "../SettingsValues.js" as SettingsValues

/// One page of the Settings window. What is declared in it flows through its grid.
OperatorScrollView {
    id: pane

    default property alias rows: grid.data
    property alias gridName: grid.objectName
    readonly property int contentMargin: SettingsValues.paneMargin
    readonly property real innerWidth: Math.max(0, availableWidth - 2 * contentMargin)
    property real gridWidth: innerWidth ///< A narrower grid is centred.

    /// What its rows and headings are found by.
    function rowTexts(): list<string> { return textsBelow(grid) }
    function textsBelow(item: Item): list<string> {
        const own = item instanceof SettingsRow ? [SettingsSearch.searchText(item.label, item.searchTags)]
                  : item instanceof SettingsSectionHeader ? [SettingsSearch.searchText(item.text, item.searchTags)] : []
        return Array.from(item.children).reduce((texts, child) => texts.concat(textsBelow(child)), own)
    }

    padding: 1
    contentHeight: grid.height + 2 * contentMargin
    background: OperatorSurface {
        tone: "surface"
        cornerRadius: 8
        drawTrim: false
    }

    SettingsGrid {
        id: grid

        x: pane.contentMargin + (pane.innerWidth - width) / 2
        y: pane.contentMargin
        width: pane.gridWidth
    }
}
