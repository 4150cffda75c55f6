import QtQuick

/// One button in the soundboard's window: it plays, is renamed in place, and is carried to another place.
HoverRow {
    id: tile

    required property int index
    required property string name
    required property SoundboardEditor editor
    readonly property bool dragActive: carry.active
    readonly property string dragKind: "soundboard"
    readonly property int dragSourceIndex: index
    readonly property bool renaming: editor.inlineEditIndex === index

    signal menuRequested()
    /// The keys should go to the grid.
    signal focusRequested()

    function rename() {
        editor.editClip(index)
        editor.inlineEditIndex = index
        inlineName.forceActiveFocus()
        inlineName.selectAll()
    }

    objectName: "soundboardClip" + index
    rowIndex: index
    selected: editor.selectedClip === index
    evenColor: operatorState.raisedColor
    oddColor: operatorState.surfaceColor
    opacity: dragActive ? 0.64 : 1
    Accessible.role: Accessible.Button
    Accessible.name: name

    Rectangle {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: 3
        color: tile.name === tile.editor.board.activeClip ? operatorState.accentColor : operatorState.borderColor
    }
    ThemeText {
        anchors { fill: parent; margins: 6 }
        text: tile.name
        color: operatorState.textPrimaryColor
        font { bold: true; pixelSize: KestThemeLibrary.smallPixelSize }
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        fontSizeMode: Text.Fit
        minimumPixelSize: 11
        wrapMode: Text.WordWrap
        elide: Text.ElideRight
    }
    MouseArea {
        anchors.fill: parent
        acceptedButtons: Qt.LeftButton | Qt.RightButton
        cursorShape: tile.dragActive ? Qt.ClosedHandCursor : Qt.OpenHandCursor
        onClicked: mouse => {
            tile.focusRequested()
            if (mouse.button === Qt.LeftButton)
                return tile.editor.activate(tile.index)
            tile.editor.editClip(tile.index)
            tile.menuRequested()
        }
        onDoubleClicked: mouse => {
            if (mouse.button === Qt.LeftButton)
                tile.rename()
        }
    }
    OperatorTextField {
        id: inlineName

        function applyName() {
            if (!tile.renaming)
                return
            if (text.trim() === "")
                return forceActiveFocus()
            tile.editor.applyButtonName()
            tile.editor.inlineEditIndex = -1
        }
        function leave() {
            applyName()
            if (!tile.renaming)
                tile.focusRequested()
        }

        objectName: "soundboardInlineName" + tile.index
        anchors { fill: parent; margins: 3 }
        visible: tile.renaming
        text: tile.renaming ? tile.editor.buttonName : ""
        horizontalAlignment: TextInput.AlignHCenter
        selectByMouse: true
        onTextEdited: tile.editor.buttonName = text
        onEditingFinished: applyName()
        // Taken here, or the grid would see the key as well.
        Keys.onReturnPressed: leave()
        Keys.onEnterPressed: leave()
        Keys.onEscapePressed: {
            tile.editor.select(tile.index)
            tile.focusRequested()
        }
    }
    DropArea {
        id: target

        function gapAt(x: real): int { return tile.index + (x < width / 2 ? 0 : 1) }

        objectName: "soundboardDrop" + tile.index
        anchors.fill: parent
        keys: ["kest/soundboard"]
        onDropped: drop => {
            const source = drop.source
            if (source?.dragKind !== tile.dragKind)
                return
            drop.accept(Qt.MoveAction)
            Qt.callLater(tile.editor.moveToGap, source.dragSourceIndex, gapAt(drop.x))
        }

        Rectangle {
            x: target.gapAt(target.drag.x) === tile.index ? -layout.grid / 2 - 1 : target.width + layout.grid / 2 - 1
            width: 2
            height: target.height
            visible: target.containsDrag
            color: operatorState.accentColor
        }
    }
    DragHandler {
        id: carry

        target: null
        acceptedButtons: Qt.LeftButton
        enabled: tile.editor.inlineEditIndex < 0
        cursorShape: Qt.ClosedHandCursor
        onActiveChanged: active ? proxy.Drag.start() : proxy.Drag.drop()
        onCentroidChanged: {
            if (!active) // at the release the centroid is forgotten
                return
            proxy.x = centroid.position.x
            proxy.y = centroid.position.y
        }
    }
    Item {
        id: proxy

        width: 1
        height: 1
        Drag.source: tile
        Drag.keys: ["kest/soundboard"]
        Drag.supportedActions: Qt.MoveAction
    }
}
