pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The search field over the list of panes.
OperatorSurface {
    id: rail

    required property int currentIndex
    readonly property bool nothingMatches: SettingsSearch.active && SettingsSearch.firstMatchingPane() < 0

    signal paneRequested(int tabIndex)
    signal searchRequested(string text)

    function focusSearch() {
        searchField.forceActiveFocus()
    }
    function revealCurrent() {
        scroller.reveal(buttons.itemAt(SettingsSearch.settingsNavigationOrder.indexOf(currentIndex)))
    }

    tone: "surface"
    cornerRadius: 8
    drawTrim: false
    onCurrentIndexChanged: Qt.callLater(revealCurrent)
    onHeightChanged: Qt.callLater(revealCurrent)

    ColumnLayout {
        anchors { fill: parent; margins: 12 }
        spacing: 10

        OperatorTextField {
            id: searchField

            objectName: "settingsSearchField"
            Layout.fillWidth: true
            Layout.preferredHeight: 38
            focus: true
            placeholderText: "Search settings"
            font.pixelSize: Math.min(21, KestThemeLibrary.labelPixelSize) // larger, the hint would be cut
            text: SettingsSearch.text
            onTextEdited: rail.searchRequested(text)
        }
        SettingsText {
            objectName: "settingsSearchHint"
            Layout.fillWidth: true
            text: rail.nothingMatches ? "No settings match." : SettingsSearch.active ? "Matches are highlighted live." : "Settings areas"
            color: rail.nothingMatches ? KestThemeLibrary.themeTextColor("#ffb86b") : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.captionPixelSize
            wrapMode: Text.WordWrap
        }
        OperatorScrollView {
            id: scroller

            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.rightMargin: -10 // the scroll bar runs beside the buttons
            rightPadding: 10
            contentHeight: column.height

            Column {
                id: column

                width: scroller.availableWidth
                spacing: 4

                Repeater {
                    id: buttons

                    model: SettingsSearch.settingsNavigationOrder

                    SettingsNavigationButton {
                        id: navButton

                        required property int index
                        required property int modelData

                        width: column.width
                        tabIndex: modelData
                        title: SettingsSearch.panes[tabIndex].title
                        tags: SettingsSearch.panes[tabIndex].tags
                        matchCount: SettingsSearch.paneMatchCount(tabIndex)
                        checked: tabIndex === rail.currentIndex
                        highlighted: matchCount > 0
                        onClicked: rail.paneRequested(tabIndex)
                        onActiveFocusChanged: if (visualFocus) scroller.reveal(navButton)
                        Keys.onUpPressed: buttons.itemAt(index - 1)?.choose()
                        Keys.onDownPressed: buttons.itemAt(index + 1)?.choose()
                    }
                }
            }
        }
    }
}
