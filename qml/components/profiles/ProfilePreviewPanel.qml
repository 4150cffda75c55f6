import QtQuick
import QtQuick.Layouts

/// The chooser's right side, painted in the selected profile's theme. The chooser puts its fields and buttons in.
Rectangle {
    id: preview

    required property var profile ///< its row, or null
    required property bool creating
    required property string refusal
    property alias fields: fieldColumn.data
    property alias buttons: buttonRow.data

    radius: 8
    color: profile?.themeSurface ?? operatorState.surfaceColor

    ThemeMaterial { anchors.fill: parent; cornerRadius: preview.radius; rail: 6; drawTrim: false; cacheLayer: true }
    ColumnLayout {
        anchors { fill: parent; margins: 20 }
        spacing: 13

        ReportLabel {
            Layout.fillWidth: true
            text: preview.creating ? "New Profile" : preview.profile?.name ?? "Default"
            color: preview.profile?.themeText ?? operatorState.textPrimaryColor
            font { pixelSize: KestThemeLibrary.scaled(28); bold: true }
        }
        ProfileSentence {
            visible: !preview.creating && !preview.profile?.isShut
            text: preview.profile?.isProtected ? "Enter this profile's password to continue." : "Continue with this show profile."
            color: preview.profile?.themeText ?? operatorState.textSecondaryColor
            opacity: 0.72
            font.pixelSize: KestThemeLibrary.scaled(13)
        }
        ColumnLayout { id: fieldColumn; spacing: 13 }
        ProfileSentence {
            visible: preview.refusal !== ""
            text: preview.refusal
            color: operatorState.contrastColor(operatorState.playbackNoGoColor, preview.color)
            font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
        }
        Rectangle {
            Layout.fillWidth: true
            Layout.preferredHeight: Math.max(114, notice.implicitHeight + 28)
            visible: operatorState.profileSecurityStatus !== ""
            radius: 8
            color: operatorState.raisedColor

            ColumnLayout {
                id: notice

                anchors { left: parent.left; right: parent.right; top: parent.top; margins: 14 }
                spacing: 8

                ReportLabel { Layout.fillWidth: true; text: "Profile security required"; font { pixelSize: KestThemeLibrary.scaled(17); bold: true } }
                ProfileSentence { text: operatorState.profileSecurityStatus; font.pixelSize: KestThemeLibrary.scaled(13) }
            }
        }
        Item { Layout.fillHeight: true }
        RowLayout { id: buttonRow; Layout.alignment: Qt.AlignRight; spacing: 10 }
    }
}
