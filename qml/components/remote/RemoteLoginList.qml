pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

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

    onSelectedIndexChanged: singerList.currentIndex = selectedIndex

    ColumnLayout {
        anchors { fill: parent; margins: 10 }
        spacing: 8

        RowLayout {
            ThemeText {
                Layout.fillWidth: true
                text: "SINGER LOGINS"
                color: operatorState.textPrimaryColor
                font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
            }
            ThemeText {
                text: String(pane.rows.length)
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
            }
        }
        ReportList {
            id: singerList

            objectName: "remoteSingerList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            spacing: 4
            rows: pane.rows
            keyOf: row => "login " + row.key // a bare key could be "constructor", which every object has
            onRowsShown: currentIndex = pane.selectedIndex
            onNavigated: row => pane.selectRequested(row)
            delegate: HoverRow {
                id: loginRow

                required property int index
                required property string rowKey
                readonly property var login: singerList.rowOf(rowKey)

                objectName: "remoteSingerRow" + index
                width: ListView.view.width
                height: KestThemeLibrary.scaled(54)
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
                        font { pixelSize: KestThemeLibrary.labelPixelSize; bold: loginRow.current }
                        elide: Text.ElideRight
                    }
                    ThemeText {
                        Layout.fillWidth: true
                        text: loginRow.login.hasCode ? "Code set" : "Code not set"
                        color: operatorState.textSecondaryColor
                        font.pixelSize: KestThemeLibrary.scaled(11)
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
