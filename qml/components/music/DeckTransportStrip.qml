pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Previous, Play and Next of one deck: centred under a full card, or sharing the width of a compact one.
Item {
    id: strip

    required property MusicDeck deck
    property bool compact: false

    readonly property string effectiveCommandLabelMode: compact || width < 440 ? "icon" : operatorState.fillerCommandLabelMode
    readonly property bool icons: effectiveCommandLabelMode === "icon"
    readonly property int buttonHeight: Math.round(layout.fillerTransportHeight * operatorState.interfaceControlWidthScale)

    component Command: MusicButton {
        Layout.fillWidth: strip.compact
        Layout.minimumWidth: strip.icons ? 0 : implicitWidth
        Layout.preferredHeight: Math.min(strip.buttonHeight, strip.height)
        baseWidth: strip.icons ? 54 : 96
        tabStyle: true
        bottomRuleOnly: !strip.compact
        commandLabelMode: strip.effectiveCommandLabelMode
    }

    Layout.fillWidth: true
    implicitHeight: buttonHeight + (compact ? 0 : 10)

    RowLayout {
        anchors.centerIn: parent
        width: strip.compact ? strip.width : implicitWidth
        spacing: layout.fillerTransportLaneGap

        Command {
            commandText: "Previous"
            commandIcon: "|<"
            onClicked: operatorState.previousFillerTrackForDeck(strip.deck.deckA)
        }
        Command {
            objectName: "deckPlay"
            baseWidth: strip.compact ? 54 : strip.icons ? 42 : 74
            tabStyle: strip.compact
            prominent: !strip.compact
            font.bold: true
            commandText: strip.deck.running ? "Pause" : "Play"
            commandIcon: strip.deck.running ? "||" : ">"
            onClicked: strip.deck.togglePlayback()
            onDoubleClicked: {} // takes the second click, which would pause what the first has started
        }
        Command {
            commandText: "Next"
            commandIcon: ">|"
            onClicked: operatorState.nextFillerTrackForDeck(strip.deck.deckA)
        }
    }
}
