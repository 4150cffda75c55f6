import QtQuick

HoverRow {
    id: resultRow

    required property var result
    // A row without a face of its own lies on the sunken surface.
    readonly property color textColor: operatorState.surfaceTextColor(faceColor.a > 0 ? faceColor : operatorState.sunkenSurfaceColor)

    signal chosen()

    height: Math.max(78, resultTitle.implicitHeight + resultBody.implicitHeight + 28)
    transparentOddRows: true
    evenColor: "transparent"
    Accessible.role: Accessible.ListItem
    Accessible.name: result.breadcrumb

    Column {
        anchors { fill: parent; margins: 10 }
        spacing: 3

        ThemeText {
            id: resultTitle

            width: parent.width
            text: resultRow.result.breadcrumb
            color: resultRow.textColor
            font { bold: true; pixelSize: KestThemeLibrary.scaled(15) }
            elide: Text.ElideRight
        }
        ThemeText {
            id: resultBody

            width: parent.width
            text: resultRow.result.body
            color: resultRow.textColor
            opacity: 0.82
            font.pixelSize: KestThemeLibrary.scaled(13)
            wrapMode: Text.WordWrap
            maximumLineCount: 2
            elide: Text.ElideRight
        }
    }
    MouseArea {
        anchors.fill: parent
        cursorShape: Qt.PointingHandCursor
        onClicked: resultRow.chosen()
    }
}
