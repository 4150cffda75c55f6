import QtQuick
import QtQuick.Layouts

/// One profile in the chooser, in the colours of its own theme.
Item {
    id: profileRow

    required property var profile
    required property bool highlighted
    readonly property color accent: profile.themeAccent ?? operatorState.accentColor
    readonly property color cardColor: highlighted ? accent : "transparent"
    // The panel is faint, so a light theme's text would stand on the window's own dark ground.
    readonly property color cardTextColor: highlighted ? operatorState.surfaceTextColor(accent)
                                                       : operatorState.contrastColor(profile.themeText ?? operatorState.textPrimaryColor,
                                                                                     Qt.tint(operatorState.sunkenSurfaceColor, panel.color))

    signal clicked()
    signal doubleClicked()

    height: KestThemeLibrary.scaled(60)
    opacity: enabled ? 1 : 0.48
    Accessible.role: Accessible.ListItem
    Accessible.name: profile.name ?? ""

    Rectangle { anchors.fill: parent; radius: 7; color: profileRow.cardColor }
    Rectangle {
        id: panel

        anchors.fill: parent
        visible: !profileRow.highlighted
        radius: 7
        color: Qt.alpha(profileRow.profile.themeRaised ?? operatorState.raisedColor, 0.3)

        Rectangle { x: 8; y: 8; width: 4; height: parent.height - 16; radius: 2; color: profileRow.accent }
    }
    GridLayout {
        anchors { fill: parent; leftMargin: profileRow.highlighted ? 18 : 20; rightMargin: 12; topMargin: 8; bottomMargin: 8 }
        columns: 2
        rowSpacing: 1

        ReportLabel {
            Layout.fillWidth: true
            text: profileRow.profile.name ?? ""
            color: profileRow.cardTextColor
            font { pixelSize: KestThemeLibrary.scaled(15); bold: true }
        }
        ReportLabel {
            text: profileRow.profile.isProtected ? "Locked" : ""
            color: profileRow.cardTextColor
            opacity: 0.78
            font.pixelSize: KestThemeLibrary.scaled(11)
        }
        ReportLabel {
            Layout.fillWidth: true
            Layout.columnSpan: 2
            text: profileRow.profile.themeName ?? ""
            color: profileRow.cardTextColor
            opacity: 0.74
            font.pixelSize: KestThemeLibrary.scaled(12)
        }
    }
    Rectangle {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 18; rightMargin: 18 }
        height: profileRow.highlighted ? 3 : 0
        radius: 2
        color: profileRow.cardTextColor
    }
    MouseArea {
        anchors.fill: parent
        onClicked: profileRow.clicked()
        onDoubleClicked: profileRow.doubleClicked()
    }
}
