pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "FolderUrls.js" as FolderUrls

/// A walk through the folders of this computer, to pick media targets from.
Rectangle {
    id: browser

    /// Follows the media folder until the operator goes elsewhere.
    property string folderUrl: FolderUrls.pathToFolderUrl(operatorState.library.mediaFolder)
    readonly property string parentUrl: FolderUrls.parentUrl(folderUrl)

    /// Once the click is over: the row that asked goes with the folder it stood in.
    function goTo(url: string) {
        Qt.callLater(() => folderUrl = url)
    }

    objectName: "folderBrowser"
    radius: 8

    FolderEntries { id: folderBrowserModel; folderUrl: browser.folderUrl }
    DesktopDrag {
        id: folderDrag

        property string dragFolderUrl: ""

        dragKind: "mediaFolder"
        mimeType: "kest/media-folder"
    }
    ColumnLayout {
        anchors { fill: parent; margins: 12 }
        spacing: 10

        RowLayout {
            spacing: 8

            OperatorButton {
                objectName: "folderBrowserUp"
                Layout.minimumWidth: 58
                text: "Up"
                enabled: browser.parentUrl !== ""
                helpText: "Open parent folder"
                onClicked: browser.goTo(browser.parentUrl)
            }
            ThemeText {
                objectName: "folderBrowserPath"
                Layout.fillWidth: true
                text: FolderUrls.mediaBrowserDisplayPath(browser.folderUrl)
                color: KestThemeLibrary.fileItemColor
                font.family: KestThemeLibrary.monospaceFont
                font.pixelSize: KestThemeLibrary.smallPixelSize
                elide: Text.ElideMiddle
            }
            LibraryCommandButton {
                commandText: "Add"
                commandIcon: "+"
                helpText: "Add this folder as a media target"
                onClicked: operatorState.library.addMediaFolderSource(browser.folderUrl)
            }
        }
        ListView {
            id: folderBrowserList

            objectName: "folderBrowserList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            spacing: 3
            reuseItems: true
            boundsBehavior: Flickable.StopAtBounds
            model: folderBrowserModel.model
            Accessible.name: "Live media folder browser"
            ScrollBar.vertical: ScrollBar { minimumSize: 0.05 }
            delegate: FolderBrowserRow {
                readonly property string url: fileIsDir ? FolderUrls.childUrl(browser.folderUrl, fileName) : browser.folderUrl

                width: folderBrowserList.width
                opacity: folderDrag.dragging && folderDrag.dragFolderUrl === url ? 0.64 : 1
                onOpenRequested: browser.goTo(url)
                onAddRequested: operatorState.library.addMediaFolderSource(url)
                onDragRequested: area => {
                    folderDrag.dragFolderUrl = url
                    folderDrag.start(area, fileName)
                }
            }

            ThemeText {
                anchors.centerIn: parent
                visible: folderBrowserModel.empty
                text: "No visible files"
                color: operatorState.textSecondaryColor
            }
        }
    }
}
