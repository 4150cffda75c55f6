import QtQuick

/// The song above, the Music below. A collapsed panel keeps its header and leaves the rest to the other. In a low window the
/// Music keeps to its decks, and the lyrics get what is left.
Item {
    id: column

    required property var player

    readonly property alias karaoke: playbackPanel
    readonly property alias music: fillerPanel

    readonly property real header: playbackPanel.collapsedHeight
    readonly property real gap: fillerPanel.item ? layout.grid : 0
    readonly property real leastKaraoke: 400
    readonly property real musicShare: layout.playbackFillerWeight / (layout.playbackFillerWeight + layout.playbackKaraokeWeight)
    readonly property real musicHeight: !fillerPanel.item ? 0
                                      : !fillerPanel.item.revealed ? header
                                      : !playbackPanel.revealed ? height - gap - header
                                      : Math.round(Math.max(fillerPanel.item.implicitHeight, Math.min(musicShare * height, height - gap - leastKaraoke)))

    PlaybackPanel {
        id: playbackPanel

        width: parent.width
        height: revealed ? column.height - column.gap - column.musicHeight : collapsedHeight
        playbackPlayer: column.player
    }
    LazyView {
        id: fillerPanel

        objectName: "fillerPanelLoader"
        y: playbackPanel.height + column.gap
        width: parent.width
        height: column.musicHeight
        eager: true
        wanted: operatorState.fillerDialogVisible // its window, which the panel holds
        show: () => operatorState.showFillerDialog()
        hide: () => operatorState.hideFillerDialog()
        sourceComponent: FillerDecksPanel {}
    }
}
