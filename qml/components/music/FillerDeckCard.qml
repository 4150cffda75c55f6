pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as Formatters

/// A deck's name, track, position and gain. The compact card carries its own transport, and squeezes into a low panel.
Rectangle {
    id: card

    required property MusicDeck deck
    required property bool compact

    readonly property bool squeezed: compact && height < 176
    readonly property real meterRoom: compact ? 63 : 70

    component Time: ThemeText {
        Layout.preferredWidth: KestThemeLibrary.scaled(42)
        Layout.topMargin: card.squeezed ? 0 : 16
        color: operatorState.textSecondaryColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(11) }
        horizontalAlignment: Text.AlignHCenter
    }

    Layout.fillWidth: true
    implicitHeight: compact ? 194 : 150
    radius: KestThemeLibrary.deckRadius()
    color: operatorState.raisedColor
    clip: true

    DeckVolumeMeter {
        objectName: card.deck.deckA ? "fillerCardVolumeA" : "fillerCardVolumeB"
        x: card.deck.deckA ? 10 : card.width - width - 10
        y: 10
        width: 48
        height: card.height - 20
        deck: card.deck
    }
    ColumnLayout {
        anchors { fill: parent; margins: layout.fillerDeckCardHorizontalPadding }
        anchors.leftMargin: card.deck.deckA ? card.meterRoom : layout.fillerDeckCardHorizontalPadding
        anchors.rightMargin: card.deck.deckA ? layout.fillerDeckCardHorizontalPadding : card.meterRoom
        spacing: card.squeezed ? 1 : card.compact ? 5 : layout.fillerDialogDeckCardSpacing

        ThemeText {
            Layout.fillWidth: true
            text: card.deck.deckName
            color: card.deck.color
            font { bold: true; pixelSize: card.squeezed ? 13 : KestThemeLibrary.scaled(13) }
        }
        TrackTitleMarquee {
            Layout.fillWidth: true
            Layout.preferredHeight: card.squeezed ? 24 : card.compact ? 38 : 30
            title: card.deck.trackTitle
            scrolls: card.deck.path !== ""
            pixelSize: card.squeezed ? 18 : card.compact ? 28 : 22
        }
        Item { Layout.fillHeight: true }
        RowLayout {
            objectName: "fillerProgressRow"
            Layout.fillHeight: false
            spacing: 6

            Time { text: Formatters.timeLabel(card.deck.positionMilliseconds) }
            DeckSeekSlider {
                Layout.fillWidth: true
                Layout.preferredHeight: card.squeezed ? Math.min(34, 0.24 * card.height) : card.compact ? 46 : 48
                deck: card.deck
            }
            Time { text: Formatters.timeLabel(card.deck.durationMilliseconds) }
        }
        DeckTransportStrip {
            Layout.fillHeight: true
            Layout.minimumHeight: 22
            Layout.maximumHeight: implicitHeight
            visible: card.compact
            deck: card.deck
            compact: true
        }
    }
}
