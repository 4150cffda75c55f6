pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts

/// The library window: every song, page by page, and the folders they come from.
OperatorDialogWindow {
    id: libraryWindow

    property string activeTab: "search" ///< "search" or "tools"
    property bool shownOnce: false
    readonly property bool searching: activeTab === "search"
    readonly property LibraryTools tools: toolsTab.item as LibraryTools
    readonly property color libraryPanelColor: Qt.darker(operatorState.surfaceColor, 1.08)

    function showSearchTab() {
        activeTab = "search"
        searchBar.focusField()
    }
    function showToolsTab() {
        toolsTab.active = true
        activeTab = "tools"
        tools.focusField()
    }

    title: "Kest Library"
    height: 700
    minimumHeight: 520
    visible: operatorState.library.dialogVisible
    // A window manager keeps a transient window above its owner, whose questions could then never come forward.
    transientParent: null
    childDialogOpen: songMenu.visible || (tools?.choosing ?? false)

    onDismissRequested: operatorState.library.hideDialog()
    onVisibleChanged: {
        if (!visible)
            songMenu.closeResultMenu()
        else if (!shownOnce)
            searchBar.focusField()
        shownOnce = shownOnce || visible
    }

    component Tab: OperatorButton {
        required property int leastWidth

        tabStyle: true
        Layout.preferredWidth: Math.max(leastWidth, implicitWidth)
        Accessible.name: text + " tab"
    }

    LibrarySelection {
        id: selection

        rowCount: operatorState.library.rowModel.count
    }
    ColumnLayout {
        anchors { fill: parent; margins: libraryWindow.dialogMargin }
        spacing: 12
        palette.mid: operatorState.textSecondaryColor // of scroll bars

        DialogHeader {
            title: "Library"
            onCloseRequested: operatorState.library.hideDialog()
            actions: [
                Tab { objectName: "librarySearchTab"; text: "Search"; leastWidth: 96; selected: libraryWindow.searching; onClicked: libraryWindow.showSearchTab() },
                Tab { objectName: "libraryToolsTab"; text: "Tools"; leastWidth: 86; selected: !libraryWindow.searching; onClicked: libraryWindow.showToolsTab() }
            ]
        }
        LibrarySearchBar {
            id: searchBar

            visible: libraryWindow.searching
            onProviderChosen: libraryResults.clearSelection()
        }
        LibraryResults {
            id: libraryResults

            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: libraryWindow.searching
            filled: libraryWindow.shownOnce
            selection: selection
            panelColor: libraryWindow.libraryPanelColor
            onMenuRequested: index => songMenu.openFor(index)
        }
        LibraryPaging { visible: libraryWindow.searching }
        // Its browser lists the media folder, which takes seconds for a large one.
        Loader {
            id: toolsTab

            Layout.fillWidth: true
            Layout.fillHeight: true
            active: false
            visible: !libraryWindow.searching
            sourceComponent: LibraryTools { panelColor: libraryWindow.libraryPanelColor }
        }
    }
    LibrarySongMenu {
        id: songMenu

        anchors.fill: parent
        onQueueRequested: index => libraryResults.queueContextResult(index)
        onClosed: libraryResults.forceActiveFocus()
    }
}
