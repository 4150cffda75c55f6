pragma ComponentBehavior: Bound
import QtQuick

/// The shown set in the operator's window: a click plays a clip or stops it.
SoundboardClipView {
    id: tiles

    objectName: "soundboardTiles"
    implicitHeight: Math.max(1, Math.ceil(count / columns)) * cellHeight - layout.grid
    delegate: OperatorButton {
        required property int index

        objectName: "soundboardTile" + index
        width: tiles.cellWidth - layout.grid
        height: layout.soundboardTileMinHeight
        text: tiles.names[index] ?? ""
        wrapText: true
        leftPadding: 2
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
