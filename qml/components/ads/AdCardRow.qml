import QtQuick
import QtQuick.Layouts
import "AdCardRules.js" as Rules

/// One stored card in the ad editor's list.
AdPanel {
    id: row

    required property var card
    property bool selected: false
    property bool editable: true
    readonly property bool isText: card.mediaType === "text"

    signal editRequested()

    margins: 14
    color: selected ? operatorState.selectionColor : operatorState.raisedColor
    border.color: selected ? operatorState.accentColor : operatorState.borderColor

    RowLayout {
        spacing: 14

        Rectangle {
            Layout.preferredWidth: Math.max(72, 4 * KestThemeLibrary.smallPixelSize)
            Layout.preferredHeight: KestThemeLibrary.scaled(54)
            radius: 6
            color: operatorState.canvasColor

            AdText { anchors.centerIn: parent; text: row.card.mediaType.toUpperCase(); font.pixelSize: KestThemeLibrary.smallPixelSize }
        }
        ColumnLayout {
            spacing: 4

            AdText { text: row.card.title || "Untitled ad"; strong: true; wrapMode: Text.NoWrap; elide: Text.ElideRight }
            AdText {
                text: Rules.summary(row.card, operatorState.scheduledAudienceAdDurationSeconds)
                font.pixelSize: KestThemeLibrary.smallPixelSize
            }
            AdText {
                text: row.isText ? row.card.text : row.card.mediaPath
                // Of a path the end tells most, and only a single line can be shortened in its middle.
                maximumLineCount: row.isText ? 2 : 1
                wrapMode: row.isText ? Text.Wrap : Text.NoWrap
                elide: row.isText ? Text.ElideRight : Text.ElideMiddle
            }
        }
        OperatorButton {
            text: "Edit"
            enabled: row.editable
            outlined: true
            Accessible.name: "Edit " + row.card.title
            onClicked: row.editRequested()
        }
    }
}
