pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Music between singers in the operator's window. It also holds the two decks, which play whether it is revealed or not,
/// and the Music window.
Rectangle {
    id: panel

    readonly property bool revealed: !operatorState.fillerPanelCollapsed
    readonly property bool dialogActive: fillerWindow.visible && operatorState.focusedWindow === fillerWindow
    readonly property bool decksInSight: visible && revealed || fillerWindow.visible
    readonly property bool audible: musicDeckA.audible || musicDeckB.audible

    function showWindow() {
        operatorState.showFillerDialog()
        fillerWindow.raise() // it may be open behind this one
        fillerWindow.requestActivate()
    }

    component Meter: DeckVolumeMeter {
        visible: false
        accessibleLabel: deck.deckA ? "Music Deck A volume" : "Music Deck B volume"
    }

    objectName: "fillerPanel"
    radius: KestThemeLibrary.panelRadius(8)
    color: operatorState.surfaceColor

    MusicOptions { id: musicOptions }
    MusicDeck {
        id: musicDeckA

        deckA: true
        spectralMeterVisible: panel.decksInSight && musicOptions.deckViewMode === "aEq"
    }
    MusicDeck {
        id: musicDeckB

        deckA: false
        spectralMeterVisible: panel.decksInSight && musicOptions.deckViewMode === "bEq"
    }
    Timer {
        interval: 100
        repeat: true
        running: musicDeckA.running || musicDeckB.running
        onTriggered: {
            musicDeckA.player.report()
            musicDeckB.player.report()
        }
    }
    MusicWindow {
        id: fillerWindow

        options: musicOptions
        first: musicDeckA
        second: musicDeckB
    }

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial {
        anchors.fill: parent
        cornerRadius: KestThemeLibrary.panelRadius(6)
        drawTrim: false
        materialLayer: panel.audible ? "active" : "base"
        motionResponse: panel.audible ? "live" : "responsive"
    }
    ColumnLayout {
        anchors { fill: parent; leftMargin: layout.grid; rightMargin: layout.grid }
        anchors.topMargin: panel.revealed ? layout.fillerPanelTopPadding : 0
        anchors.bottomMargin: panel.revealed ? layout.fillerPanelBottomPadding : 0
        spacing: layout.grid

        MusicPanelHeader { options: musicOptions; revealed: panel.revealed; onWindowRequested: panel.showWindow() }
        RowLayout {
            objectName: "fillerMiniDecks"
            visible: panel.revealed
            spacing: 10

            Meter { objectName: "fillerVolumeA"; deck: musicDeckA }
            CompactDeck { deck: musicDeckA; visible: musicOptions.deckViewMode === "dual" }
            ExpandedDeckEqLayout { deck: musicDeckA; compact: true; visible: musicOptions.deckViewMode === "aEq" }
            ExpandedDeckEqLayout { deck: musicDeckB; compact: true; visible: musicOptions.deckViewMode === "bEq" }
            CompactDeck { deck: musicDeckB; visible: musicOptions.deckViewMode === "dual" }
            Meter { objectName: "fillerVolumeB"; deck: musicDeckB }
        }
        MusicTransportRow { visible: false; first: musicDeckA; second: musicDeckB; dual: musicOptions.dual }
    }
}
