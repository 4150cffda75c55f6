pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "VenueSingerFilter.js" as VenueSingerFilter

/// The singers this venue knows, at hand for tonight's rotation.
Rectangle {
    id: drawer

    property bool open: false
    property real leadingOffset: 0
    readonly property int drawerWidth: 320
    readonly property var filteredRows: VenueSingerFilter.filtered(logins.rows, searchField.text, tagField.text, regularOnly.checked)

    signal closeRequested()
    signal addSingerRequested(string name)
    signal manageRequested()

    function remoteSingerIndexForKey(key: string): int { return logins.indexOf(key) }
    function setVenueRegular(key: string, regular: bool) {
        operatorState.setRemoteSingerVenueRegular(remoteSingerIndexForKey(key), regular)
    }

    objectName: "venueSingerDrawer"
    x: leadingOffset
    width: open ? drawerWidth : 0
    height: parent?.height ?? 0
    visible: width > 0.5
    clip: true
    color: operatorState.surfaceColor
    border { width: 1; color: operatorState.borderColor }

    Behavior on width { NumberAnimation { duration: 160; easing.type: Easing.OutCubic } }
    RemoteLogins { id: logins; shown: drawer.open }

    ColumnLayout {
        // As wide as when open, so that it slides and is not squeezed.
        anchors { top: parent.top; bottom: parent.bottom; right: parent.right; margins: 12 }
        width: drawer.drawerWidth - 24
        spacing: 10

        RowLayout {
            ThemeText {
                Layout.fillWidth: true
                text: "Venue Singers"
                color: operatorState.textPrimaryColor
                font { pixelSize: KestThemeLibrary.scaled(18); bold: true }
                elide: Text.ElideRight
            }
            VenueSingerButton {
                commandText: "Manage Singers"
                commandIcon: "⛶"
                onClicked: drawer.manageRequested()
            }
            VenueSingerButton {
                commandText: "Close"
                commandIcon: "x"
                onClicked: {
                    drawer.open = false
                    drawer.closeRequested()
                }
            }
        }
        OperatorTextField {
            id: searchField

            objectName: "venueSingerSearch"
            Layout.fillWidth: true
            placeholderText: "Search singers or tags"
            selectByMouse: true
        }
        RowLayout {
            spacing: 8

            OperatorSurface {
                id: regularOnly

                property bool checked: true
                readonly property color toggleTextColor: operatorState.surfaceTextColor(color)

                objectName: "venueSingerRegularsOnly"
                Layout.preferredWidth: KestThemeLibrary.scaled(96)
                Layout.preferredHeight: KestThemeLibrary.scaled(32)
                radius: 6
                selected: checked
                active: toggleMouse.containsMouse

                ThemeText {
                    anchors.centerIn: parent
                    text: regularOnly.checked ? "Regulars" : "All"
                    color: regularOnly.toggleTextColor
                    font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                }
                MouseArea {
                    id: toggleMouse

                    anchors.fill: parent
                    hoverEnabled: true
                    cursorShape: Qt.PointingHandCursor
                    onClicked: regularOnly.checked = !regularOnly.checked
                }
            }
            OperatorTextField {
                id: tagField

                objectName: "venueSingerTagFilter"
                Layout.fillWidth: true
                placeholderText: "Tag filter"
                selectByMouse: true
            }
        }
        ReportList {
            id: singerShelf

            objectName: "singerShelf"
            Layout.fillWidth: true
            Layout.fillHeight: true
            spacing: 5
            activeFocusOnTab: false
            rows: drawer.filteredRows
            keyOf: row => "login " + row.key // a bare key could be "constructor", which every object has
            delegate: VenueSingerRow {
                required property string rowKey

                width: ListView.view.width
                login: singerShelf.rowOf(rowKey)
                menuOpen: rowMenu.visible
                onAddRequested: drawer.addSingerRequested(login.name)
                onMenuRequested: point => {
                    rowMenu.login = login
                    rowMenu.popup(drawer, mapToItem(drawer, point))
                }
            }
        }
    }
    OperatorContextMenu {
        id: rowMenu

        property var login: ({})

        objectName: "venueSingerMenu"

        MenuItem {
            text: "Manage Singer"
            onTriggered: operatorState.showRemoteSingerManagementForSinger(rowMenu.login.name)
        }
        MenuSeparator {}
        MenuItem {
            text: rowMenu.login.venueRegular ? "Remove from Regulars" : "Add to Regulars"
            onTriggered: drawer.setVenueRegular(rowMenu.login.key, !rowMenu.login.venueRegular)
        }
    }
}
