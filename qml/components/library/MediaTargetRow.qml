import QtQuick
import QtQuick.Layouts

/// One media folder: switched on or off, or removed.
HoverRow {
    id: mediaSourceRow

    required property int index
    required property var target
    readonly property bool activeSource: target.active

    rowIndex: index
    selected: target.primary
    height: KestThemeLibrary.scaled(58)
    radius: 6
    evenColor: operatorState.raisedColor
    oddColor: operatorState.raisedColor
    hoverColor: operatorState.surfaceColor

    RowLayout {
        anchors { fill: parent; leftMargin: 10; rightMargin: 8 }
        spacing: 8

        OperatorCheckBox {
            objectName: "mediaSourceActive" + mediaSourceRow.index
            Layout.preferredWidth: KestThemeLibrary.scaled(28)
            Layout.preferredHeight: KestThemeLibrary.scaled(30)
            checked: mediaSourceRow.activeSource
            helpText: mediaSourceRow.activeSource ? "Active media target" : "Inactive media target"
            onToggled: {
                operatorState.library.setMediaFolderSourceActive(mediaSourceRow.index, checked)
                checked = Qt.binding(() => mediaSourceRow.activeSource) // the library does not listen while it loads
            }
        }
        Column {
            Layout.fillWidth: true
            spacing: 1

            ThemeText {
                width: parent.width
                text: mediaSourceRow.target.name
                color: operatorState.contrastColor(operatorState.textPrimaryColor, mediaSourceRow.faceColor)
                font.bold: true
                elide: Text.ElideRight
            }
            ThemeText {
                width: parent.width
                text: mediaSourceRow.target.path
                color: operatorState.contrastColor(KestThemeLibrary.fileItemColor, mediaSourceRow.faceColor)
                font.family: KestThemeLibrary.monospaceFont
                font.pixelSize: KestThemeLibrary.scaled(12)
                elide: Text.ElideMiddle
            }
        }
        RowIconButton {
            commandText: "Remove"
            commandIcon: "−"
            helpText: "Remove media target"
            enabled: !operatorState.library.indexing
            onClicked: operatorState.library.removeMediaFolderSource(mediaSourceRow.index)
        }
    }
}
