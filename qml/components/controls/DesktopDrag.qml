import QtQuick

/// The source of a drag that may leave its window. A list has one for all its rows, because a row can be destroyed while
/// it is dragged; the list adds the properties that a drop reads.
Rectangle {
    id: source

    required property string dragKind
    required property string mimeType ///< What a `DropArea` names among its keys.
    readonly property bool dragging: Drag.active
    property var picture: null

    // The areas are of Qt's own type: one of ours that only an argument names may be freed while the windows load.
    function start(area: MouseArea, text: string) {
        label.text = text
        grabToImage(result => {
            picture = result
            Drag.imageSource = result.url
            Qt.callLater(run, area)
        })
    }
    /// Returns when the drag is over. None begins once the button was let go, for nothing would end it.
    function run(area: MouseArea) {
        if (area?.pressed)
            Drag.active = true
        Drag.imageSource = "" // or its size would be asked of the next picture
    }

    visible: false
    width: label.width + 24
    height: label.height + 12
    radius: 6
    color: operatorState.selectionColor
    border.color: operatorState.accentColor
    Drag.dragType: Drag.Automatic
    Drag.supportedActions: Qt.CopyAction
    Drag.proposedAction: Qt.CopyAction
    Drag.mimeData: ({ [mimeType]: dragKind })
    Drag.hotSpot: Qt.point(width / 2, height / 2)

    ThemeText {
        id: label

        anchors.centerIn: parent
        width: Math.min(implicitWidth, 360)
        color: operatorState.surfaceTextColor(source.color)
        font.pixelSize: KestThemeLibrary.labelPixelSize
        elide: Text.ElideRight
        maximumLineCount: 1
    }
}
