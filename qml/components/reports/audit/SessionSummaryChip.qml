import QtQuick
import QtQuick.Layouts

/// One figure of a session on a coloured tile.
Rectangle {
    id: chip

    required property AuditLook look
    property string label: ""
    property var value: "—"
    property string detail: ""
    property bool detailLarge: false ///< for a date above a time
    property var pattern: ({})
    readonly property color accent: pattern.accent ?? operatorState.selectionColor
    readonly property color fill: pattern.fill ?? operatorState.surfaceColor

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: detailLarge ? 3 : 2
    implicitHeight: figure.Layout.preferredHeight + 1.2 * (look.adminHeaderFontSize + 1) + 26
    radius: 8
    color: fill
    Accessible.role: Accessible.StaticText
    Accessible.name: label + " " + value

    Rectangle { width: 3; height: parent.height; radius: 2; color: chip.accent }
    ColumnLayout {
        anchors { fill: parent; leftMargin: 16; rightMargin: 12; topMargin: 12; bottomMargin: 10 }
        spacing: 4

        ReportLabel {
            id: figure

            Layout.fillWidth: true
            Layout.preferredHeight: 1.2 * (chip.look.adminHeadingFontSize + 12)
            text: chip.value
            font { pixelSize: chip.detailLarge ? chip.look.adminHeaderFontSize + 3 : chip.look.adminHeadingFontSize + 12; bold: true }
            fontSizeMode: Text.HorizontalFit
        }
        ReportLabel {
            Layout.fillWidth: true
            visible: chip.detail !== ""
            text: chip.detail
            quiet: true
            font { pixelSize: chip.detailLarge ? chip.look.adminHeaderFontSize + 1 : chip.look.adminBodyFontSize; bold: chip.detailLarge }
            fontSizeMode: Text.HorizontalFit
        }
    }
}
