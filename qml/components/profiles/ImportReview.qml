import QtQuick
import QtQuick.Layouts

/// What the check of a profile file has found, and the ways to take it in.
Rectangle {
    id: review

    required property var verdict ///< the preflight's answer; empty while no file is staged
    required property bool dragging
    readonly property bool valid: verdict.valid === true
    readonly property string message: verdict.message ?? ""

    signal cancelRequested()
    signal createRequested()
    signal replaceRequested()

    visible: message !== "" || dragging
    implicitHeight: importReviewContent.implicitHeight + 24
    radius: 7
    color: dragging ? operatorState.selectionColor : operatorState.raisedColor
    border.width: valid || dragging ? 1 : 0
    border.color: valid ? operatorState.playbackGoColor : message ? operatorState.playbackNoGoColor : operatorState.borderColor

    ColumnLayout {
        id: importReviewContent

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 12 }
        spacing: 8

        ReportLabel { text: review.dragging ? "Drop profile file to preflight" : "Import profile"; font { pixelSize: KestThemeLibrary.scaled(15); bold: true } }
        ProfileSentence {
            text: review.message || "Choose or drop a .kest-profile.json file. Kest checks it before importing."
            color: review.valid ? operatorState.textPrimaryColor
                 : review.message ? operatorState.themeTextColor(operatorState.playbackNoGoColor) : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(13)
            maximumLineCount: 4
            elide: Text.ElideRight
        }
        ReportLabel {
            Layout.fillWidth: true
            visible: review.valid
            text: review.verdict.fileName + " -> " + review.verdict.name + " | " + review.verdict.venueCount + " venues"
                  + " | " + review.verdict.singerCount + " singers"
            color: KestThemeLibrary.fileItemColor
            font.pixelSize: KestThemeLibrary.scaled(12)
        }
        RowLayout {
            spacing: 8

            Item { Layout.fillWidth: true }
            ProfileButton { usualWidth: 112; text: "Cancel Import"; onClicked: review.cancelRequested() }
            ProfileButton {
                usualWidth: 112
                text: "Create New"
                selected: true
                enabled: review.verdict.canCreateNew === true
                onClicked: review.createRequested()
            }
            ProfileButton {
                usualWidth: 142
                text: "Replace Selected"
                enabled: review.verdict.canReplace === true
                onClicked: review.replaceRequested()
            }
        }
    }
}
