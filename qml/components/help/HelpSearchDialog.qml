pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Finds a topic of the guide while it is typed. Showing the topic is left to whoever hears `resultActivated`.
OperatorDialogWindow {
    id: searchWindow

    property int highlightedIndex: 0
    readonly property var results: KestHelpLibrary.search(searchField.text, 12)

    signal resultActivated(int chapterIndex, int sectionIndex)

    function openWithQuery(query) {
        searchField.text = query || ""
        highlightedIndex = 0
        visible = true
        Qt.callLater(takeKeyboard)
    }
    function takeKeyboard() {
        raise()
        requestActivate()
        searchField.forceActiveFocus()
        searchField.selectAll()
    }
    function highlight(index: int) {
        highlightedIndex = Math.max(0, Math.min(index, results.length - 1))
    }
    function clampHighlight() { highlight(highlightedIndex) }
    function activateHighlighted() {
        clampHighlight()
        const result = results[highlightedIndex]
        if (!result)
            return
        resultActivated(result.chapterIndex, result.sectionIndex)
        visible = false
    }

    objectName: "helpSearchWindow"
    title: "Search Help"
    width: Math.min(620, Screen.desktopAvailableWidth - 80)
    height: Math.min(520, Screen.desktopAvailableHeight - 80)
    minimumWidth: 440
    minimumHeight: 360
    preserveInitialSize: true

    onDismissRequested: visible = false
    onResultsChanged: clampHighlight()
    onVisibleChanged: {
        if (!visible)
            return
        highlightedIndex = 0
        Qt.callLater(takeKeyboard)
    }

    ColumnLayout {
        anchors { fill: parent; margins: searchWindow.dialogMargin }
        spacing: 10

        DialogHeader {
            title: searchWindow.title
            onCloseRequested: searchWindow.dismissRequested()
        }
        OperatorTextField {
            id: searchField

            objectName: "helpSearchField"
            Layout.fillWidth: true
            placeholderText: "Search topics, features, shortcuts, tags..."
            helpText: "Search Kest Help topics and internal tags."
            onTextChanged: searchWindow.highlightedIndex = 0
            onAccepted: searchWindow.activateHighlighted()
            Keys.onDownPressed: searchWindow.highlight(searchWindow.highlightedIndex + 1)
            Keys.onUpPressed: searchWindow.highlight(searchWindow.highlightedIndex - 1)
            Keys.onEscapePressed: searchWindow.dismissRequested()
        }
        ThemeText {
            Layout.fillWidth: true
            text: searchField.text.trim() === "" ? "Featured help topics"
                : searchWindow.results.length + (searchWindow.results.length === 1 ? " result" : " results")
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(12)
            elide: Text.ElideRight
        }
        OperatorSurface {
            Layout.fillWidth: true
            Layout.fillHeight: true
            tone: "sunken"
            cornerRadius: 8
            drawTrim: true

            ListView {
                id: resultList

                anchors { fill: parent; margins: 8 }
                clip: true
                spacing: 5
                boundsBehavior: Flickable.StopAtBounds
                highlightMoveDuration: 0
                model: searchWindow.results
                currentIndex: searchWindow.highlightedIndex
                ScrollBar.vertical: ScrollBar {}

                delegate: HelpResultRow {
                    required property int index
                    required property var modelData

                    width: resultList.width
                    rowIndex: index
                    result: modelData
                    selected: index === searchWindow.highlightedIndex
                    onChosen: {
                        searchWindow.highlightedIndex = index
                        searchWindow.activateHighlighted()
                    }
                }
            }
            ThemeText {
                anchors.centerIn: parent
                width: resultList.width - 28
                visible: resultList.count === 0
                text: "No help topics match that search."
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(14)
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.WordWrap
            }
        }
    }
}
