pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The selected singer's songs: those that wait, and those sung tonight.
Rectangle {
    id: root

    property string singerName: "" ///< the selected singer
    property string singerKey: ""
    property string tab: "queue"

    readonly property bool dialogOpen: clearDialog.visible || songFiles.visible
    readonly property real controlWidthScale: operatorState.interfaceControlWidthScale

    signal addSongRequested()

    function showTab(name) {
        tab = name
        if (name === "queue")
            queue.takeKeyboard()
    }
    function selectRelative(step) {
        if (songs.count > 0)
            tab = "queue"
        queue.selectRelative(step)
    }
    function moveSelected(step) { songs.moveChosen(step) }

    // --- Songs from files ---

    function chooseSongFiles() {
        songFiles.singerKey = singerKey
        songFiles.title = "Add Songs for " + singerName
        songFiles.open()
    }
    /// For the singer who was selected when the choice began; a song may have ended since.
    function addSongFiles(files, key) {
        const singer = operatorState.singerRows.find(row => row.singerKey === key)
        if (singer)
            operatorState.addSongsToSinger(files.map(String), singer.coreIndex)
    }

    objectName: "queuePanel"
    radius: KestThemeLibrary.panelRadius(0)
    color: operatorState.surfaceColor

    QueueSongs { id: songs; singerKey: root.singerKey }

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial {
        objectName: "queueMaterial"
        anchors.fill: parent
        cornerRadius: KestThemeLibrary.panelRadius(6)
        materialLayer: "base"
        motionResponse: "responsive"
        drawTrim: false
        cacheLayer: true
    }

    component HeaderButton: PanelHeaderButton { font.pixelSize: operatorState.interfaceCompactControlFontSize }
    component TabButton: HeaderButton {
        required property string name

        Layout.fillWidth: true
        Layout.minimumWidth: Math.ceil(implicitContentWidth) + leftPadding + rightPadding
        Layout.maximumWidth: Math.round(92 * root.controlWidthScale)
        tabStyle: true
        selected: root.tab === name
        onClicked: root.showTab(name)
    }
    component Notice: ThemeText {
        horizontalAlignment: Text.AlignHCenter
        color: operatorState.textSecondaryColor
        font.pixelSize: Math.max(13, operatorState.applicationFontSize - 3)
        wrapMode: Text.Wrap
    }

    implicitWidth: 2 * layout.columnPadding + 4 * header.spacing + queueTab.Layout.minimumWidth + sungTab.Layout.minimumWidth
                   + (41 + 34) * controlWidthScale

    ColumnLayout {
        anchors { fill: parent; margins: layout.columnPadding }
        spacing: layout.grid

        RowLayout {
            id: header

            Layout.fillWidth: true
            spacing: layout.grid

            TabButton { id: queueTab; objectName: "queueTab"; name: "queue"; text: "Queue"; helpText: "The songs that wait for the selected singer" }
            TabButton { id: sungTab; objectName: "historyTab"; name: "history"; text: "Sung"; helpText: "What the selected singer sang tonight" }
            Item { Layout.fillWidth: true }
            HeaderButton {
                objectName: "queueAdd"
                baseWidth: 41
                text: "+"
                helpText: "Add a song for the selected singer"
                borderless: true
                onClicked: root.addSongRequested()
            }
            HeaderButton {
                objectName: "queueModeMenuButton"
                baseWidth: 34
                text: "⚙"
                helpText: "Queue options"
                borderless: true
                onClicked: queueModeMenu.popup()

                OperatorContextMenu {
                    id: queueModeMenu

                    component Mode: MenuItem {
                        required property bool removes
                        required property string name

                        text: (operatorState.queueRemovesLoadedSongs === removes ? "✓ " : "") + name
                        onTriggered: operatorState.queueRemovesLoadedSongs = removes
                    }

                    MenuItem { text: "Add Song Files..."; enabled: root.singerName !== ""; onTriggered: root.chooseSongFiles() }
                    MenuSeparator {}
                    Mode { removes: true; name: "Take Loaded Songs Off the Queue" }
                    Mode { removes: false; name: "Keep Loaded Songs in the Queue" }
                    MenuSeparator {}
                    MenuItem {
                        text: "Clear All Queues..."
                        enabled: operatorState.queue.length > 0
                        onTriggered: clearDialog.open()
                    }
                }
            }
        }
        ThemeText {
            Layout.fillWidth: true
            text: root.singerName
            visible: text !== ""
            color: operatorState.textPrimaryColor
            font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize - 2) }
            elide: Text.ElideRight
        }
        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            QueueList {
                id: queue

                anchors.fill: parent
                visible: root.tab === "queue"
                songs: songs
            }
            HistoryList {
                anchors.fill: parent
                visible: root.tab === "history"
                singerKey: root.singerKey
                noticeWhenEmpty: root.singerName === "" ? "No songs sung tonight" : root.singerName + " has not sung tonight"
            }
            ColumnLayout {
                anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter }
                visible: root.tab === "queue" && songs.count === 0
                spacing: 14

                Notice {
                    Layout.fillWidth: true
                    text: root.singerName === "" ? "Select a singer to see their songs" : "No songs queued for " + root.singerName
                }
                HeaderButton {
                    Layout.alignment: Qt.AlignHCenter
                    baseWidth: commandLabelMode === "icon" ? 41 : 0
                    visible: root.singerName !== ""
                    commandText: "Add Song"
                    commandIcon: "+"
                    commandLabelMode: operatorState.singerCommandLabelMode
                    onClicked: root.addSongRequested()
                }
                HeaderButton {
                    Layout.alignment: Qt.AlignHCenter
                    visible: root.singerName !== ""
                    text: "From Files..."
                    helpText: "Queue songs that are not in the library"
                    onClicked: root.chooseSongFiles()
                }
            }
        }
    }

    PathChooser {
        id: songFiles

        property string singerKey: ""
        readonly property string songPatterns: "*.mp3 *.mp4 *.m4v *.mkv *.mov *.webm" ///< A song finds its lyrics file itself.

        fileMode: PathChooser.OpenFiles
        nameFilters: ["Songs (" + songPatterns + ")", "All files (*)"]
        onAccepted: root.addSongFiles(Array.from(selectedFiles), singerKey)
    }
    OperatorConfirmationDialog {
        id: clearDialog

        title: "Clear all queues?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        acceptText: "Clear Queues"
        warning: true
        onAccepted: operatorState.clearQueue()

        contentItem: Notice {
            text: "This removes every queued song of every singer."
            color: operatorState.statusColors.warning
            font.pixelSize: operatorState.applicationFontSize
        }
    }
}
