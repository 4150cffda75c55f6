pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The history of the night, and the soundboard, at hand. Collapsed, only its header is left.
Rectangle {
    id: panel

    readonly property bool soundboardAvailable: soundboardTiles.available
    readonly property bool collapsed: operatorState.utilityPanelCollapsed
    property string selectedPanel: soundboardAvailable ? "soundboard" : "history"

    function showHistory() {
        selectedPanel = selectedPanel === "history" && !collapsed && soundboardAvailable ? "soundboard" : "history"
        operatorState.utilityPanelCollapsed = false
    }

    component HeaderButton: PanelHeaderButton { font.pixelSize: operatorState.interfaceCompactControlFontSize }
    component Tab: HeaderButton {
        required property string name

        Layout.preferredWidth: Math.max(Math.round(92 * operatorState.interfaceControlWidthScale), implicitWidth)
        tabStyle: true
        selected: panel.selectedPanel === name && !panel.collapsed
        onClicked: {
            panel.selectedPanel = name
            operatorState.utilityPanelCollapsed = false
        }
    }
    component Command: HeaderButton {
        Layout.preferredWidth: Math.max(Math.round(74 * operatorState.interfaceControlWidthScale), implicitWidth)
        visible: panel.selectedPanel === "history" && !panel.collapsed
        borderless: true
    }

    objectName: "compactUtility"
    implicitHeight: content.implicitHeight + 2 * content.anchors.topMargin
    color: operatorState.surfaceColor

    LunaPanel { anchors.fill: parent; headerHeight: 0 }
    ThemeMaterial { anchors.fill: parent; drawTrim: false; cacheLayer: true }

    ColumnLayout {
        id: content

        // Collapsed there is room for the header and nothing else.
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding }
        anchors { topMargin: panel.collapsed ? 0 : layout.columnPadding; bottomMargin: anchors.topMargin }
        spacing: layout.grid

        RowLayout {
            Layout.fillWidth: true
            spacing: layout.grid

            Tab { name: "history"; text: "History"; helpText: "What was sung tonight" }
            Tab { name: "soundboard"; text: "Soundboard"; enabled: panel.soundboardAvailable }
            Item { Layout.fillWidth: true }
            Command { objectName: "reAddButton"; text: "Re-add"; helpText: "Queue the song again for the selected singer"; enabled: history.canQueue; onClicked: history.reAdd() }
            Command { text: "Replay"; helpText: "Play the song again now, for the selected singer"; enabled: history.canQueue; onClicked: history.replay() }
            Command { text: "Reveal"; helpText: "Show the song's file in its folder"; enabled: history.chosen; onClicked: history.reveal() }
            HeaderButton {
                Layout.preferredWidth: Math.round(34 * operatorState.interfaceControlWidthScale)
                text: panel.collapsed ? "▴" : "▾"
                helpText: panel.collapsed ? "Show this panel" : "Hide this panel"
                borderless: true
                onClicked: operatorState.utilityPanelCollapsed = !panel.collapsed
            }
        }
        HistoryList {
            id: history

            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: panel.selectedPanel === "history" && !panel.collapsed
        }
        LazyView {
            id: soundboardTiles

            objectName: "soundboardTilesLoader"
            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: wanted
            wanted: panel.selectedPanel === "soundboard" && !panel.collapsed
        }
    }
}
