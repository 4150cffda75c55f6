pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The history of the night, the soundboard and the effects, at hand. Collapsed, only its header is left.
Rectangle {
    id: panel

    readonly property bool collapsed: operatorState.utilityPanelCollapsed
    property string selectedPanel: "soundboard"

    function showHistory() {
        selectedPanel = selectedPanel === "history" && !collapsed ? "soundboard" : "history"
        operatorState.utilityPanelCollapsed = false
    }

    component HeaderButton: PanelHeaderButton { font.pixelSize: operatorState.interfaceCompactControlFontSize }
    component Tab: HeaderButton {
        required property string name

        Layout.preferredWidth: Math.max(Math.round(72 * operatorState.interfaceControlWidthScale), implicitWidth)
        tabStyle: true
        selected: panel.selectedPanel === name && !panel.collapsed
        onClicked: {
            panel.selectedPanel = name
            operatorState.utilityPanelCollapsed = false
        }
    }
    component Command: HeaderButton {
        Layout.preferredWidth: Math.max(Math.round(56 * operatorState.interfaceControlWidthScale), implicitWidth)
        borderless: true
    }

    objectName: "compactUtility"
    implicitHeight: content.implicitHeight + 2 * content.anchors.topMargin
    radius: KestThemeLibrary.panelRadius(0)
    color: operatorState.surfaceColor

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial { anchors.fill: parent; cornerRadius: KestThemeLibrary.panelRadius(6); drawTrim: false; cacheLayer: true }

    ColumnLayout {
        id: content

        // Collapsed there is room for the header and nothing else.
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding }
        anchors { topMargin: panel.collapsed ? 0 : layout.columnPadding; bottomMargin: anchors.topMargin }
        spacing: layout.grid

        GridLayout {
            id: header

            readonly property bool narrow: tabs.implicitWidth + commands.implicitWidth + collapse.Layout.preferredWidth
                                           + 2 * columnSpacing > panel.width - 2 * layout.columnPadding

            columnSpacing: layout.grid
            rowSpacing: 2

            RowLayout {
                id: tabs

                Layout.row: 0
                Layout.column: 0
                spacing: layout.grid

                Tab { name: "history"; text: "History"; helpText: "What was sung tonight" }
                Tab { name: "soundboard"; text: "Soundboard"; helpText: "Short clips over whatever plays" }
                Tab { name: "effects"; text: "Effects"; helpText: "Echo, reverb and chorus"; objectName: "effectsTab" }
                Item { Layout.fillWidth: true }
            }
            RowLayout {
                id: commands

                Layout.row: header.narrow ? 1 : 0
                Layout.column: header.narrow ? 0 : 1
                visible: history.visible
                spacing: layout.grid

                Command { objectName: "reAddButton"; text: "Re-add"; helpText: "Queue the song again for the selected singer"; enabled: history.canQueue; onClicked: history.reAdd() }
                Command { text: "Replay"; helpText: "Play the song again now, for the selected singer"; enabled: history.canQueue; onClicked: history.replay() }
                Command { text: "Reveal"; helpText: "Show the song's file in its folder"; enabled: history.chosen; onClicked: history.reveal() }
            }
            HeaderButton {
                id: collapse

                Layout.row: 0
                Layout.column: 2
                Layout.alignment: Qt.AlignRight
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
            sourceComponent: SoundboardTiles {}
        }
        LazyView {
            objectName: "effectsPanelLoader"
            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: wanted
            wanted: panel.selectedPanel === "effects" && !panel.collapsed
            sourceComponent: EffectsPanel {}
        }
    }
}
