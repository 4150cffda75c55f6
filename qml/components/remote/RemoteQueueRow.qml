import QtQuick
import QtQuick.Layouts

/// One request in the Remote Queue window. It is two lines high unless a long reason needs more.
HoverRow {
    id: row

    required property int index
    required property var request

    readonly property bool failed: request.state === "failed"
    readonly property RemoteRequestLook look: RemoteRequestLook { requestState: row.request.state ?? "" }

    signal menuRequested(Item button)

    objectName: "remoteRequestRow" + index
    height: Math.max(48, lines.implicitHeight + 8)
    rowIndex: index
    evenColor: operatorState.raisedColor
    oddColor: operatorState.surfaceColor

    RowLayout {
        anchors { fill: parent; leftMargin: 10; rightMargin: 12 }
        spacing: 10

        ColumnLayout {
            id: lines

            spacing: 1

            ThemeText {
                Layout.fillWidth: true
                text: [row.request.singer, row.request.title, row.request.artist].filter(part => part).join(" — ")
                color: operatorState.textPrimaryColor
                font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                elide: Text.ElideRight
            }
            ThemeText {
                Layout.fillWidth: true
                visible: text.length > 0
                text: row.request.message ?? ""
                color: row.failed ? row.look.textColor : operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
                wrapMode: Text.Wrap
            }
        }
        ThemeText {
            text: row.request.createdAt ?? ""
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(11)
        }
        ThemeText {
            Layout.preferredWidth: KestThemeLibrary.scaled(56)
            text: row.look.label
            color: row.look.textColor
            font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
            horizontalAlignment: Text.AlignRight
        }
        OperatorButton {
            id: actions

            objectName: "remoteRequestActions" + row.index
            Layout.preferredWidth: KestThemeLibrary.scaled(40)
            Layout.preferredHeight: KestThemeLibrary.scaled(32)
            text: "⋯"
            borderless: true
            helpText: "Request actions"
            onClicked: row.menuRequested(actions)
        }
    }
}
