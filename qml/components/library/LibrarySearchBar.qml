import QtQuick
import QtQuick.Layouts

/// The library's search field and its filters.
ColumnLayout {
    id: bar

    signal providerChosen()

    function focusField() {
        librarySearch.forceActiveFocus()
    }

    component LibrarySearchFilterPill: OperatorPillButton {
        required property string label
        required property int leastWidth

        signal rotated()

        implicitWidth: Math.max(leastWidth, implicitContentWidth + leftPadding + rightPadding)
        leftPadding: 13
        rightPadding: 13
        font.pixelSize: KestThemeLibrary.scaled(12)
        text: label
        helpText: "Change library search filter: " + label
        checkable: false
        checked: down
        onClicked: rotated()
    }

    spacing: 12

    Timer {
        id: searchDelay

        interval: operatorState.library.searchDebounceMilliseconds
        onTriggered: {
            // A click on a row only completes the syllable that was being composed.
            if (librarySearch.displayText.trim() !== operatorState.library.pageQuery)
                librarySearch.searchNow()
        }
    }
    OperatorTextField {
        id: librarySearch

        function searchNow() {
            searchDelay.stop()
            operatorState.library.searchPage(displayText, true)
        }

        objectName: "librarySearchField"
        Layout.fillWidth: true
        Layout.minimumWidth: 180
        Layout.preferredHeight: Math.max(40, implicitHeight)
        rightPadding: 42
        placeholderText: "Search songs, artists, providers, or filenames..."
        Accessible.name: "Library search"
        onTextChanged: searchDelay.restart()
        onPreeditTextChanged: searchDelay.restart()
        onAccepted: searchNow()

        OperatorButton {
            objectName: "librarySearchClear"
            anchors { right: parent.right; rightMargin: 4; verticalCenter: parent.verticalCenter }
            width: 30
            height: 30
            visible: librarySearch.text.length > 0
            text: "×"
            allowTextElide: false
            helpText: "Clear library search"
            onClicked: {
                librarySearch.text = ""
                librarySearch.searchNow()
                librarySearch.forceActiveFocus()
            }
        }
    }
    Flow {
        Layout.fillWidth: true
        spacing: 8

        OperatorComboBox {
            id: providerChoice

            readonly property string chosenCode: operatorState.library.providerFilter
            readonly property int chosenIndex: count > 0 ? Math.max(0, indexOfValue(chosenCode)) : 0

            objectName: "libraryProviderFilter"
            width: Math.max(260, 17 * font.pixelSize)
            height: 36
            model: operatorState.library.providerOptions
            textRole: "label"
            valueRole: "code"
            currentIndex: chosenIndex
            displayText: "Provider: " + currentText
            helpText: "Choose a karaoke provider"
            Accessible.name: "Karaoke provider filter"
            onActivated: index => {
                operatorState.library.setProviderFilter(valueAt(index), librarySearch.displayText)
                currentIndex = Qt.binding(() => chosenIndex)
                bar.providerChosen()
            }
            background: Rectangle {
                radius: 3
                color: providerChoice.inputSurfaceColor
                border.width: providerChoice.activeFocus ? 2 : 1
                border.color: operatorState.contrastColor(providerChoice.activeFocus ? operatorState.accentColor : operatorState.borderColor, color, 3.05)

                Rectangle {
                    x: parent.width - 30
                    y: 7
                    width: 1
                    height: parent.height - 14
                    color: operatorState.borderColor
                }
            }
        }
        Row {
            topPadding: 3 // level with the box beside them
            spacing: 8

            LibrarySearchFilterPill {
                objectName: "libraryFieldFilter"
                leastWidth: 104
                label: operatorState.library.fieldFilter
                onRotated: operatorState.library.cycleFieldFilter(librarySearch.displayText)
            }
            LibrarySearchFilterPill {
                leastWidth: 126
                label: operatorState.library.wordFilter
                onRotated: operatorState.library.cycleWordFilter(librarySearch.displayText)
            }
            LibrarySearchFilterPill {
                objectName: "libraryRecentFilter"
                leastWidth: 138
                label: operatorState.library.recentFilter === "Recently Hide" ? "Hide recent" : "Show recent"
                onRotated: operatorState.library.cycleRecentFilter(librarySearch.displayText)
            }
        }
    }
}
