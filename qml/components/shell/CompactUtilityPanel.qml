pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The history of the night, the soundboard and the effects, at hand. Collapsed, only its header is left. Where the rotation
/// needs the room, the soundboard is one row beside the tabs.
Rectangle {
    id: panel

    readonly property bool collapsed: operatorState.utilityPanelCollapsed
    property string selectedPanel: "soundboard"
    readonly property real stripHeight: operatorState.interfaceControlHeight + 2 * layout.compactPadding
    readonly property bool strip: selectedPanel === "soundboard" && !collapsed && height < roomyHeight
    /// What it can do with when the rotation is long, and from when on more room is of use.
    readonly property real leastHeight: selectedPanel === "soundboard" ? stripHeight : layout.playbackUtilityMinHeight
    readonly property real roomyHeight: selectedPanel === "soundboard" ? stripHeight + 2 * layout.grid + layout.soundboardTileMinHeight
                                                                       : layout.playbackUtilityMinHeight

    /// Just now, by a click.
    readonly property alias resized: grown.running

    function catchSecondClick() {
        grown.heightBefore = height
        grown.restart()
    }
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
            panel.catchSecondClick()
            panel.selectedPanel = name
            operatorState.utilityPanelCollapsed = false
        }
    }
    component Command: HeaderButton {
        Layout.preferredWidth: Math.max(Math.round(56 * operatorState.interfaceControlWidthScale), implicitWidth)
        borderless: true
    }

    objectName: "compactUtility"
    implicitHeight: operatorState.interfaceControlHeight * (selectedPanel === "history" && header.narrow ? 2 : 1) + layout.grid + 2 * layout.columnPadding
                    + (selectedPanel === "effects" ? effects.implicitHeight : selectedPanel === "history" ? history.implicitHeight
                       : soundboardTiles.item?.heightIn(width - 2 * layout.columnPadding) ?? layout.soundboardTileMinHeight)
    radius: KestThemeLibrary.panelRadius(0)
    color: operatorState.surfaceColor

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial { anchors.fill: parent; cornerRadius: KestThemeLibrary.panelRadius(6); drawTrim: false; cacheLayer: true }
    // The panel grows or shrinks under the hand: the second click of a double click would queue a song, play a clip or, in
    // the room that the panel has left, select a singer.
    Timer {
        id: grown

        property real heightBefore: 0

        interval: Application.styleHints.mouseDoubleClickInterval
    }
    MouseArea {
        anchors { fill: parent; topMargin: Math.min(0, panel.height - grown.heightBefore) }
        z: 1
        enabled: grown.running
    }

    GridLayout {
        id: content

        // Collapsed there is room for the header and nothing else.
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding }
        anchors { topMargin: panel.collapsed ? 0 : panel.strip ? layout.compactPadding : layout.columnPadding }
        anchors.bottomMargin: anchors.topMargin
        columns: panel.strip ? 2 : 1
        columnSpacing: layout.grid
        rowSpacing: layout.grid

        GridLayout {
            id: header

            readonly property bool narrow: tabs.implicitWidth + commands.implicitWidth + columnSpacing > panel.width - 2 * layout.columnPadding

            Layout.fillWidth: !panel.strip
            columnSpacing: layout.grid
            rowSpacing: 2

            RowLayout {
                id: tabs

                Layout.row: 0
                Layout.column: 0
                spacing: layout.grid

                HeaderButton {
                    id: collapse

                    objectName: "utilityCollapseButton"
                    Layout.preferredWidth: Math.round(34 * operatorState.interfaceControlWidthScale)
                    text: panel.collapsed ? "▴" : "▾"
                    helpText: panel.collapsed ? "Show this panel" : "Hide this panel"
                    borderless: true
                    onClicked: {
                        panel.catchSecondClick()
                        operatorState.utilityPanelCollapsed = !panel.collapsed
                    }
                }
                Tab { name: "history"; text: "History"; helpText: "What was sung tonight"; objectName: "utilityHistoryTab" }
                Tab { name: "soundboard"; text: "Soundboard"; helpText: "Short clips over whatever plays"; objectName: "utilitySoundboardTab" }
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
                Command { text: "Replay"; helpText: "Play the song again now, for the selected singer"; enabled: history.canQueue; ignoresSecondClick: true; onClicked: history.replay() }
                Command { text: "Reveal"; helpText: "Show the song's file in its folder"; enabled: history.chosen; onClicked: history.reveal() }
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
            id: effects

            objectName: "effectsPanelLoader"
            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: wanted
            wanted: panel.selectedPanel === "effects" && !panel.collapsed
            sourceComponent: EffectsPanel {}
        }
    }
}
