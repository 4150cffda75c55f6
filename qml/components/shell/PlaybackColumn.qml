import QtQuick

/// The song above, the Music below. A collapsed panel keeps its header and leaves the rest to the other.
Item {
    id: column

    required property var player

    readonly property alias karaoke: playbackPanel
    readonly property alias music: fillerPanel

    readonly property real header: playbackPanel.collapsedHeight
    readonly property real gap: fillerPanel.item ? layout.grid : 0
    readonly property real musicShare: layout.playbackFillerWeight / (layout.playbackFillerWeight + layout.playbackKaraokeWeight)
    readonly property real musicHeight: !fillerPanel.item ? 0
                                      : !fillerPanel.item.revealed ? header
                                      : !playbackPanel.revealed ? height - gap - header
                                      : header + Math.round(musicShare * (height - gap - 2 * header))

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
        show: () => item.showWindow()
        hide: () => operatorState.hideFillerDialog()
        sourceComponent: FillerDecksPanel {}
    }
}
