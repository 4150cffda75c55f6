pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as Formatters

/// A deck's name, track, position and gain. The compact card carries its own transport, and has room in a quarter of a
/// small window.
Rectangle {
    id: card

    required property MusicDeck deck
    required property bool compact

    readonly property real meterWidth: compact ? 34 : 48
    readonly property real meterMargin: compact ? 6 : 10
    readonly property real meterRoom: meterWidth + 2 * meterMargin

    component Time: ThemeText {
        Layout.minimumWidth: 2.6 * font.pixelSize
        color: operatorState.textSecondaryColor
        font { pixelSize: KestThemeLibrary.captionPixelSize; features: { "tnum": 1 } }
        horizontalAlignment: Text.AlignHCenter
    }

    Layout.fillWidth: true
    implicitHeight: compact ? content.implicitHeight + 2 * content.anchors.margins : 150
    radius: KestThemeLibrary.deckRadius()
    color: operatorState.raisedColor
    clip: true

    DeckVolumeMeter {
        objectName: card.deck.deckA ? "fillerCardVolumeA" : "fillerCardVolumeB"
        x: card.deck.deckA ? card.meterMargin : card.width - width - card.meterMargin
        y: card.meterMargin
        width: card.meterWidth
        height: card.height - 2 * card.meterMargin
        deck: card.deck
    }
    ColumnLayout {
        id: content

        anchors { fill: parent; margins: card.compact ? 5 : layout.fillerDeckCardHorizontalPadding }
        anchors.leftMargin: card.deck.deckA ? card.meterRoom : anchors.margins
        anchors.rightMargin: card.deck.deckA ? anchors.margins : card.meterRoom
        spacing: card.compact ? 1 : layout.fillerDialogDeckCardSpacing

        RowLayout {
            Layout.fillWidth: true
            spacing: 6

            ThemeText {
                text: card.compact ? card.deck.letter : card.deck.deckName
                color: card.deck.color
                font { bold: true; pixelSize: KestThemeLibrary.smallPixelSize }
            }
            Time {
                Layout.fillWidth: true
                visible: card.compact
                text: Formatters.timeLabel(card.deck.positionMilliseconds) + " / " + Formatters.timeLabel(card.deck.durationMilliseconds)
                horizontalAlignment: Text.AlignRight
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 10
            }
        }
        TrackTitleMarquee {
            Layout.fillWidth: true
            Layout.preferredHeight: 1.35 * pixelSize
            title: card.deck.path === "" ? card.deck.trackTitle : card.deck.trackTitle.replace(/\.\w{2,4}$/, "")
            scrolls: card.deck.running
            leastPixelSize: card.deck.path === "" ? 10 : 0.8 * pixelSize
            pixelSize: card.compact ? KestThemeLibrary.labelPixelSize : KestThemeLibrary.titlePixelSize
        }
        Item { Layout.fillHeight: true; visible: !card.compact }
        RowLayout {
            objectName: "fillerProgressRow"
            Layout.fillHeight: false
            spacing: 6

            Time { visible: !card.compact; text: Formatters.timeLabel(card.deck.positionMilliseconds) }
            DeckSeekSlider {
                Layout.fillWidth: true
                Layout.preferredHeight: card.compact ? 28 : 48
                padding: 0
                deck: card.deck
            }
            Time { visible: !card.compact; text: Formatters.timeLabel(card.deck.durationMilliseconds) }
        }
        DeckTransportStrip {
            Layout.maximumHeight: implicitHeight
            visible: card.compact
            deck: card.deck
            compact: true
        }
    }
}
