pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The transport of both decks in one row, with autoplay between them.
RowLayout {
    id: row

    required property MusicDeck first
    required property MusicDeck second
    required property bool dual

    component Transport: RowLayout {
        id: transport

        required property MusicDeck deck

        MusicButton {
            objectName: "fillerPrevious" + transport.deck.letter
            baseWidth: 32
            tabStyle: true
            commandText: "Previous " + transport.deck.letter
            commandIcon: "|◀"
            onClicked: operatorState.previousFillerTrackForDeck(transport.deck.deckA)
        }
        MusicButton {
            objectName: "fillerPlay" + transport.deck.letter
            baseWidth: 48
            prominent: true
            font { bold: true; pixelSize: operatorState.interfacePanelControlFontSize + 3 }
            commandText: "Play/Pause " + transport.deck.letter
            commandIcon: transport.deck.audible ? "Ⅱ" : "▶"
            onClicked: transport.deck.togglePlayback()
        }
        MusicButton {
            objectName: "fillerNext" + transport.deck.letter
            baseWidth: 32
            tabStyle: true
            commandText: "Next " + transport.deck.letter
            commandIcon: "▶|"
            onClicked: operatorState.nextFillerTrackForDeck(transport.deck.deckA)
        }
    }

    Layout.fillHeight: false

    Transport { deck: row.first; Layout.alignment: Qt.AlignHCenter }
    MusicButton {
        objectName: "fillerAutoplay"
        baseWidth: 90
        visible: row.dual
        enabled: operatorState.fillerTrackCount > 0
        tabStyle: true
        text: row.dual ? "Auto-Transition" : "Autoplay"
        helpText: row.dual ? "Fade to the other deck when this track ends" : "Play Music automatically"
        onClicked: operatorState.toggleFillerAutoplay()
    }
    Transport { deck: row.second; visible: row.dual; Layout.alignment: Qt.AlignHCenter }
}
