pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The folders that the index is built from. More can be dropped on it.
Rectangle {
    id: pane

    readonly property var sources: operatorState.library.mediaFolderSources
    readonly property real leastWidth: heading.implicitWidth + 24

    signal browsedFolderRequested()

    function addDroppedMediaTargets(drop: var) {
        const folders = drop.source?.dragKind === "mediaFolder" ? [drop.source.dragFolderUrl] : Array.from(drop.urls)
        folders.forEach(url => operatorState.library.addMediaFolderSource(String(url)))
        if (folders.length > 0)
            drop.accept(Qt.CopyAction)
    }

    component DropLine: ThemeText {
        width: parent.width
        color: operatorState.surfaceTextColor(mediaSourceDropBox.color)
        horizontalAlignment: Text.AlignHCenter
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: 11
        elide: Text.ElideRight
    }

    radius: 8

    FileDropArea {
        id: mediaSourceDropArea

        objectName: "mediaSourceDropArea"
        anchors.fill: parent
        keys: []
        onDropped: drop => pane.addDroppedMediaTargets(drop)
    }
    ColumnLayout {
        anchors { fill: parent; margins: 12 }
        spacing: 10

        RowLayout {
            id: heading

            spacing: 8

            ThemeText {
                Layout.fillWidth: true
                text: "Media Targets"
                color: operatorState.textPrimaryColor
                font.bold: true
                elide: Text.ElideRight
            }
            LibraryCommandButton {
                objectName: "addBrowsedFolder"
                Layout.preferredHeight: 32
                commandText: "Add"
                commandIcon: "+"
                helpText: "Add the current browser folder as a media target"
                onClicked: pane.browsedFolderRequested()
            }
        }
        Rectangle {
            id: mediaSourceDropBox

            readonly property bool awaiting: mediaSourceDropArea.containsDrag

            Layout.fillWidth: true
            implicitHeight: 64
            radius: 7
            color: awaiting ? operatorState.selectionColor : operatorState.sunkenSurfaceColor
            border.color: awaiting ? operatorState.accentColor : operatorState.borderColor

            Column {
                anchors.centerIn: parent
                width: parent.width - 20
                spacing: 2

                DropLine { text: mediaSourceDropBox.awaiting ? "Drop to add target" : "Drop folders here"; font.bold: true }
                DropLine { text: "Dropped folders are staged for the next rebuild."; font.pixelSize: KestThemeLibrary.scaled(12); opacity: 0.8 }
            }
        }
        ListView {
            id: mediaSourceList

            objectName: "mediaSourceList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            spacing: 4
            boundsBehavior: Flickable.StopAtBounds
            model: pane.sources.length // the rows stay while their values change
            Accessible.name: "Media folder targets"
            ScrollBar.vertical: ScrollBar {}
            delegate: MediaTargetRow {
                width: mediaSourceList.width
                target: pane.sources[index] ?? ({ name: "", path: "", active: false, primary: false })
            }

            ThemeText {
                anchors.centerIn: parent
                visible: mediaSourceList.count === 0
                text: "No media targets"
                color: operatorState.textSecondaryColor
            }
        }
    }
}
