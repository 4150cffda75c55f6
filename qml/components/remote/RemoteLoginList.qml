pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The logins to choose from.
Rectangle {
    id: pane

    required property var rows
    required property int selectedIndex

    signal selectRequested(int index)

    function reveal(index: int) {
        singerList.forceLayout()
        singerList.positionViewAtIndex(index, ListView.Contain)
    }

    radius: 7
    color: operatorState.surfaceColor

    onRowsChanged: keyed.show(rows)

    // A bare key could be "constructor", which every object has.
    KeyedRows { id: keyed; keyOf: row => "login " + row.key }
    ColumnLayout {
        anchors { fill: parent; margins: 10 }
        spacing: 8

        RowLayout {
            ThemeText {
                Layout.fillWidth: true
                text: "SINGER LOGINS"
                color: operatorState.textPrimaryColor
                font { pixelSize: 13; bold: true }
            }
            ThemeText {
                text: String(pane.rows.length)
                color: operatorState.textSecondaryColor
                font.pixelSize: 12
            }
        }
        ListView {
            id: singerList

            objectName: "remoteSingerList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            spacing: 4
            activeFocusOnTab: true
            highlightFollowsCurrentItem: false
            boundsBehavior: Flickable.StopAtBounds
            model: keyed.model
            ScrollBar.vertical: ScrollBar {}
            Keys.onPressed: event => {
                currentIndex = pane.selectedIndex
                AccessibleListKeys.handleNavigation(singerList, event, { select: pane.selectRequested, extend: pane.selectRequested })
            }
            delegate: HoverRow {
                id: loginRow

                required property int index
                required property string rowKey
                readonly property var login: keyed.byKey[rowKey] ?? {}

                objectName: "remoteSingerRow" + index
                width: ListView.view.width
                height: 54
                rowIndex: index
                selected: index === pane.selectedIndex
                current: selected
                evenColor: operatorState.raisedColor
                oddColor: operatorState.surfaceColor

                ColumnLayout {
                    anchors { fill: parent; leftMargin: 10; rightMargin: 10; topMargin: 7; bottomMargin: 6 }
                    spacing: 2

                    ThemeText {
                        Layout.fillWidth: true
                        text: loginRow.login.name ?? ""
                        color: operatorState.textPrimaryColor
                        font.bold: loginRow.current
                        elide: Text.ElideRight
                    }
                    ThemeText {
                        Layout.fillWidth: true
                        text: loginRow.login.hasCode ? "Code set" : "Code not set"
                        color: operatorState.textSecondaryColor
                        font.pixelSize: 11
                        elide: Text.ElideRight
                    }
                }
                TapHandler {
                    onTapped: {
                        singerList.forceActiveFocus()
                        pane.selectRequested(loginRow.index)
                    }
                }
            }
        }
    }
}
