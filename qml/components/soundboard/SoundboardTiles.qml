pragma ComponentBehavior: Bound
import QtQuick

/// The shown set in the operator's window: a click plays a clip or stops it.
SoundboardClipView {
    id: tiles

    /// What all tiles need in that width.
    function heightIn(room: real): real {
        const rows = Math.ceil(names.length / Math.max(1, Math.floor(room / layout.soundboardTileMinWidth)))
        return Math.max(1, rows) * (layout.soundboardTileMinHeight + layout.grid) - layout.grid
    }

    objectName: "soundboardTiles"
    cellHeight: Math.min(layout.soundboardTileMinHeight, Math.max(30, height)) + layout.grid
    delegate: OperatorButton {
        required property int index

        objectName: "soundboardTile" + index
        width: tiles.cellWidth - layout.grid
        height: tiles.cellHeight - layout.grid
        text: tiles.names[index] ?? ""
        wrapText: true
        leftPadding: 2 + bezel
        verticalPadding: 2
        font.pixelSize: KestThemeLibrary.smallPixelSize
        prominent: text === operatorState.soundboard.activeClip
        focusPolicy: Qt.TabFocus // the keys stay with the rotation
        onClicked: operatorState.playSoundboardClip(index)
    }

    ThemeText {
        parent: tiles
        anchors.fill: parent
        visible: tiles.count === 0 && operatorState.soundboard.initialized
        text: "This set has no buttons. Add some in the Soundboard window."
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        wrapMode: Text.Wrap
    }
}
