pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../library/FolderUrls.js" as FolderUrls
import "AccessibleListKeys.js" as AccessibleListKeys

/// The inside of a PathChooser: places, one folder's entries, and a field that takes a name or a whole path.
ColumnLayout {
    id: browser

    required property string folderUrl
    required property list<string> nameFilters
    required property bool choosesFolder
    required property bool choosesSeveral
    required property bool writes
    required property string offeredName

    readonly property Item pathField: typed
    readonly property string folderPath: FolderUrls.mediaBrowserDisplayPath(folderUrl)
    property var marked: [] ///< the names of the entries that were clicked
    property int anchorRow: 0
    property string complaint: ""

    signal folderRequested(string url)
    signal chosen(var urls)
    signal cancelled()

    function nameAt(row: int): string { return entries.model.entryAt(row).name }
    function isFolder(row: int): bool { return entries.model.entryAt(row).isFolder }
    function mark(row: int, modifiers: int) {
        const name = nameAt(row), several = choosesSeveral && !isFolder(row)
        list.currentIndex = row
        if (several && modifiers & Qt.ShiftModifier) {
            marked = AccessibleListKeys.range(anchorRow, row).filter(at => !isFolder(at)).map(nameAt)
        } else {
            anchorRow = row
            marked = !(several && modifiers & Qt.ControlModifier) ? [name]
                   : marked.includes(name) ? marked.filter(other => other !== name) : marked.concat(name)
        }
        if (!writes || !isFolder(row))
            typed.text = marked.length === 1 ? marked[0] : ""
    }
    /// Takes Ctrl+A where several files may be chosen, unless it is meant for a text that was typed.
    function markAllOn(event: var) {
        event.accepted = choosesSeveral && event.matches(StandardKey.SelectAll) && (list.activeFocus || typed.text === "")
        if (!event.accepted)
            return
        marked = Array.from({ length: list.count }, (_, row) => row).filter(row => !isFolder(row)).map(nameAt)
        typed.text = marked.length === 1 ? marked[0] : ""
    }
    function activate(row: int) {
        if (isFolder(row) && marked.includes(nameAt(row)))
            folderRequested(FolderUrls.childUrl(folderUrl, nameAt(row)))
        else
            confirm()
    }
    function confirm() {
        const text = typed.text.replace(/^~(?=\/|$)/, () => operatorState.chooserPlaces().find(place => place.home).path)
        if (text === "")
            return chooseMarked()
        const url = /^(\/|[A-Za-z]:[\\/]|file:)/.test(text) ? FolderUrls.pathToFolderUrl(text) : FolderUrls.childUrl(folderUrl, text)
        const kind = operatorState.pathKind(FolderUrls.mediaBrowserDisplayPath(url))
        if (kind === "folder" && !choosesFolder)
            folderRequested(url)
        else if (choosesFolder ? kind === "folder" : kind === "file" || writes && kind === "new")
            chosen([url])
        else
            complaint = choosesFolder || writes ? "There is no such folder" : "There is no such file"
    }
    function chooseMarked() {
        const folders = new Set(Array.from({ length: list.count }, (_, row) => row).filter(isFolder).map(nameAt))
        const files = marked.filter(name => !folders.has(name)).map(name => FolderUrls.childUrl(folderUrl, name))
        if (choosesFolder || files.length > 0)
            chosen(choosesFolder ? [folderUrl] : files)
    }

    component Words: ThemeText {
        color: operatorState.textPrimaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideMiddle
    }

    spacing: 10
    Keys.onPressed: event => markAllOn(event)
    onFolderUrlChanged: {
        marked = []
        list.currentIndex = -1
        if (!writes || typed.text.includes("/"))
            typed.text = offeredName
    }

    FolderEntries {
        id: entries

        folderUrl: browser.folderUrl
        patterns: browser.choosesFolder ? []
                : (/\((.*)\)/.exec(browser.nameFilters[Math.max(0, filter.currentIndex)] ?? "")?.[1] ?? "*").split(" ")
        foldersFirst: true
    }

    RowLayout {
        spacing: 10

        OperatorButton {
            text: "↑ Up"
            helpText: "Show the folder above"
            enabled: FolderUrls.parentUrl(browser.folderUrl) !== ""
            onClicked: browser.folderRequested(FolderUrls.parentUrl(browser.folderUrl))
        }
        Words { Layout.fillWidth: true; text: browser.folderPath; font.bold: true }
    }
    RowLayout {
        spacing: 10

        ListView {
            Layout.preferredWidth: 170
            Layout.fillHeight: true
            clip: true
            spacing: 4
            model: operatorState.chooserPlaces()
            delegate: OperatorButton {
                required property var modelData

                width: ListView.view.width
                text: modelData.name
                helpText: modelData.path
                selected: modelData.path === browser.folderPath
                onClicked: browser.folderRequested(FolderUrls.pathToFolderUrl(modelData.path))
            }
        }
        ListView {
            id: list

            objectName: "chooserEntries"
            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            reuseItems: true
            activeFocusOnTab: true
            keyNavigationEnabled: false
            boundsBehavior: Flickable.StopAtBounds
            highlightMoveDuration: 0
            currentIndex: -1
            model: entries.model
            ScrollBar.vertical: ScrollBar {}
            Keys.onReturnPressed: currentIndex >= 0 ? browser.activate(currentIndex) : browser.confirm()
            Keys.onPressed: event => AccessibleListKeys.handleNavigation(list, event, {
                select: row => browser.mark(row, Qt.NoModifier),
                extend: row => browser.mark(row, Qt.ShiftModifier)
            })

            delegate: HoverRow {
                id: entryRow

                required property int index
                required property var entry
                readonly property string fileName: entry.name

                width: list.width - 12
                height: KestThemeLibrary.labelPixelSize + 16
                rowIndex: index
                selected: browser.marked.includes(fileName)
                Accessible.role: Accessible.ListItem
                Accessible.name: fileName

                RowLayout {
                    anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                    spacing: 16

                    Words {
                        Layout.fillWidth: true
                        text: entryRow.fileName + (entryRow.entry.isFolder ? "/" : "")
                        color: operatorState.surfaceTextColor(entryRow.faceColor)
                        font.bold: entryRow.entry.isFolder
                    }
                    Words {
                        text: entryRow.entry.isFolder ? "" : Qt.locale().formattedDataSize(entryRow.entry.size, 1)
                        color: operatorState.surfaceTextColor(entryRow.faceColor)
                    }
                }
                MouseArea {
                    property bool wasClicked: false ///< else the first click was for the button that opened the chooser

                    anchors.fill: parent
                    onPressed: mouse => {
                        list.forceActiveFocus()
                        browser.mark(entryRow.index, mouse.modifiers)
                    }
                    onClicked: wasClicked = true
                    onDoubleClicked: if (wasClicked) browser.activate(entryRow.index)
                }
            }

            Words {
                anchors.centerIn: parent
                visible: entries.empty
                text: browser.choosesFolder ? "No folders in here" : "No such files in here"
                color: operatorState.textSecondaryColor
            }
        }
    }
    OperatorTextField {
        id: typed

        objectName: "chooserPath"
        Layout.fillWidth: true
        text: browser.offeredName
        placeholderText: browser.marked.length > 1 ? browser.marked.length + " files"
                       : browser.choosesFolder ? "The folder shown, or type a path" : "Name or path"
        selectByMouse: true
        Accessible.name: "Name or path"
        Keys.onPressed: event => browser.markAllOn(event)
        onTextChanged: browser.complaint = ""
        onAccepted: browser.confirm()
        Component.onCompleted: selectAll()
    }
    RowLayout {
        spacing: 12

        OperatorComboBox {
            id: filter

            Layout.preferredWidth: 240
            visible: browser.nameFilters.length > 1
            model: browser.nameFilters.map(text => text.replace(/\s*\(.*/, ""))
            Accessible.name: "Kind of files"
        }
        Words {
            Layout.fillWidth: true
            text: browser.complaint
            color: operatorState.contrastColor(operatorState.statusColors.warning, operatorState.surfaceColor)
        }
        DialogAnswerButton { text: "Cancel"; onClicked: browser.cancelled() }
        DialogAnswerButton {
            objectName: "chooserAccept"
            text: browser.choosesFolder ? "Choose Folder" : browser.writes ? "Save" : "Open"
            prominent: true
            enabled: browser.choosesFolder || typed.text !== "" || browser.marked.length > 0
            onClicked: browser.confirm()
        }
    }
}
