pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts

/// What is wrong with one song, and the way to its folder.
HoverRow {
    id: row

    required property int index
    required property var entry

    signal picked()

    component Line: ThemeText {
        required property color wantedColor

        width: parent.width
        color: operatorState.contrastColor(wantedColor, row.faceColor)
        elide: Text.ElideRight
        maximumLineCount: 1
    }

    rowIndex: index
    selected: current
    height: KestThemeLibrary.scaled(76)
    radius: 6

    TapHandler { onTapped: row.picked() }
    RowLayout {
        anchors { fill: parent; margins: 9; rightMargin: 14 }
        spacing: 10

        Rectangle {
            Layout.fillHeight: true
            implicitWidth: 7
            radius: 3
            color: "#e76f51"
        }
        Column {
            Layout.fillWidth: true
            spacing: 2

            Line {
                text: row.entry.issue
                wantedColor: KestThemeLibrary.themeTextColor("#ffb4a2")
                font.pixelSize: KestThemeLibrary.scaled(13)
                font.bold: true
            }
            Line {
                text: (row.entry.title || "Untitled") + (row.entry.artist ? " - " + row.entry.artist : "")
                wantedColor: operatorState.textPrimaryColor
                font.pixelSize: KestThemeLibrary.smallPixelSize
            }
            Line {
                text: row.entry.issue.includes("CDG") ? row.entry.cdgPath : row.entry.mediaPath
                wantedColor: KestThemeLibrary.fileItemColor
                font.family: KestThemeLibrary.monospaceFont
                font.pixelSize: KestThemeLibrary.scaled(11)
                elide: Text.ElideMiddle
            }
        }
        OperatorButton {
            Layout.minimumWidth: 104
            text: "Open Folder"
            outlined: true
            focusPolicy: Qt.NoFocus // Return in the list does the same
            onClicked: operatorState.library.revealPreflightIssue(row.index)
        }
    }
}
