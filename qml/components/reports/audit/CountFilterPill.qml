pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Steps a least count. Its owner holds the value.
Rectangle {
    id: pill

    required property AuditLook look
    property string label: ""
    property int value: 0
    property string presetText: "20+"

    signal decrease()
    signal increase()
    signal preset()

    implicitWidth: Math.max(270, column.implicitWidth + 20)
    implicitHeight: Math.max(62, column.implicitHeight + 14)
    radius: 8
    color: operatorState.surfaceColor
    border { width: value > 0 ? 1 : 0; color: operatorState.selectionColor }
    Accessible.role: Accessible.Grouping
    Accessible.name: label + " " + value

    component Step: AuditButton {
        Layout.fillHeight: true
        leastHeight: 0
        borderless: true
        font.pixelSize: pill.look.adminSmallFontSize
    }

    ColumnLayout {
        id: column

        anchors { fill: parent; leftMargin: 10; rightMargin: 10; topMargin: 6; bottomMargin: 8 }
        spacing: 4

        ReportLabel { Layout.fillWidth: true; text: pill.label; quiet: true; font { pixelSize: pill.look.adminTinyFontSize; bold: true } }
        RowLayout {
            spacing: 10

            Step { text: "-"; helpText: "Decrease " + pill.label; enabled: pill.value > 0; onClicked: pill.decrease() }
            ReportLabel {
                Layout.fillWidth: true
                text: pill.value
                font { pixelSize: pill.look.adminSmallFontSize; bold: true }
                horizontalAlignment: Text.AlignHCenter
            }
            Step { text: "+"; helpText: "Increase " + pill.label; onClicked: pill.increase() }
            Step {
                leastWidth: 66
                text: pill.presetText
                helpText: "Set " + pill.label + " to 20"
                selected: pill.value >= 20
                onClicked: pill.preset()
            }
        }
    }
}
