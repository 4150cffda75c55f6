pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The folders that the library knows, each with its tick and a button to forget it.
SettingsList {
    id: mediaSourceList

    readonly property var library: operatorState.library
    readonly property var sources: library.mediaFolderSources
    readonly property bool editable: !library.indexing

    objectName: "mediaSourceList"
    height: 150
    model: sources.length
    Accessible.name: "Media folder sources"
    onRowActivated: row => library.setMediaFolderSourceActive(sources[row].index, !sources[row].active)

    delegate: HoverRow {
        id: mediaSourceRow

        required property int index
        readonly property var source: mediaSourceList.sources[index] ?? ({})
        readonly property string path: source.path ?? ""

        width: mediaSourceList.rowWidth
        height: Math.max(58, names.height + 10)
        radius: 6
        rowIndex: index
        transparentOddRows: true
        selected: ListView.isCurrentItem
        current: activeFocus
        Accessible.role: Accessible.ListItem
        Accessible.name: (source.active ? "Active media source. " : "Inactive media source. ") + path

        MouseArea {
            anchors.fill: parent
            onClicked: mediaSourceList.currentIndex = mediaSourceRow.index
        }
        RowLayout {
            anchors { fill: parent; leftMargin: 10; rightMargin: 8 }
            spacing: 10

            SettingsCheckBox {
                Layout.preferredWidth: 30
                enabled: mediaSourceList.editable
                stored: mediaSourceRow.source.active ?? false
                helpText: stored ? "Remove this folder from the master library" : "Merge this folder into the master library"
                Accessible.name: helpText + ": " + mediaSourceRow.path
                onCommitted: checked => {
                    mediaSourceList.currentIndex = mediaSourceRow.index
                    mediaSourceList.library.setMediaFolderSourceActive(mediaSourceRow.source.index, checked)
                }
            }
            Column {
                id: names

                Layout.fillWidth: true
                spacing: 2

                SettingsText { width: parent.width; text: mediaSourceRow.source.name ?? ""; font.bold: true; elide: Text.ElideRight }
                SettingsText {
                    width: parent.width
                    text: mediaSourceRow.path
                    color: KestThemeLibrary.fileItemColor
                    font.pixelSize: KestThemeLibrary.captionPixelSize
                    elide: Text.ElideMiddle
                }
            }
            SettingsIconButton {
                commandText: "Remove"
                commandIcon: "X"
                helpText: "Remove media folder"
                enabled: mediaSourceList.editable
                onClicked: {
                    mediaSourceList.currentIndex = mediaSourceRow.index
                    mediaSourceList.library.removeMediaFolderSource(mediaSourceRow.source.index)
                }
            }
        }
    }

    SettingsNote {
        anchors.centerIn: parent
        width: Math.min(mediaSourceList.width - 48, 440)
        visible: mediaSourceList.count === 0
        text: "Add a folder to build the master media list."
        horizontalAlignment: Text.AlignHCenter
    }
}
