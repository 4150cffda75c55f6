pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Controls and texts as the operator's window and the room would show them. None of them changes anything.
ColumnLayout {
    id: samples

    function audienceSampleText(): string {
        return String(operatorState.audienceTextFields[0] ?? "").split("\n").map(line => line.trim()).find(line => line) ?? "Welcome singers"
    }

    component Heading: SampleText { font { pixelSize: KestThemeLibrary.sectionTitlePixelSize; bold: true } }
    component Caption: SampleText { quiet: true; font.pixelSize: KestThemeLibrary.captionPixelSize }
    component SampleButton: OperatorButton {
        property real leastWidth: 0

        Layout.preferredWidth: Math.max(leastWidth, implicitWidth)
        Layout.preferredHeight: operatorState.interfaceControlHeight
    }

    spacing: 18

    SampleFrame {
        leastHeight: 168

        RowLayout {
            spacing: 24

            ColumnLayout {
                Layout.preferredWidth: 1
                spacing: 8

                SampleText { text: "Tonight's Rotation"; font { pixelSize: KestThemeLibrary.titlePixelSize; bold: true } }
                SampleText {
                    text: "Operator headings, helper copy, and dense row labels use the active theme typography."
                    quiet: true
                    font.pixelSize: KestThemeLibrary.bodyPixelSize
                    wrapMode: Text.Wrap
                }
                RowLayout {
                    spacing: 10

                    SampleButton { leastWidth: 104; text: "Start"; prominent: true }
                    SampleButton { leastWidth: 104; text: "Hold" }
                    SampleButton { leastWidth: 118; commandText: "Next"; commandIcon: ">|"; commandLabelMode: operatorState.commandLabelMode }
                    Item { Layout.fillWidth: true }
                }
            }
            SampleFrame {
                Layout.preferredWidth: 1
                Layout.fillHeight: true
                margins: 12
                spacing: 8
                radius: 6
                color: operatorState.raisedColor

                SampleText { text: "Panel Header"; font { pixelSize: operatorState.interfacePanelControlFontSize; bold: true } }
                RowLayout {
                    spacing: 8

                    OperatorComboBox {
                        Layout.fillWidth: true
                        Layout.preferredHeight: operatorState.interfaceControlHeight
                        model: ["Ready", "Away", "Done"]
                    }
                    SampleButton { leastWidth: 82; text: "Add"; prominent: true }
                }
                SampleText {
                    text: "Compact controls preview at " + operatorState.interfaceCompactControlFontSize + " px."
                    quiet: true
                    font.pixelSize: operatorState.interfaceCompactControlFontSize
                }
            }
        }
    }
    SampleFrame {
        leastHeight: 224

        RowLayout {
            spacing: 12

            Heading { text: "Singer Table" }
            Caption { Layout.fillWidth: false; text: "Dense row sample" }
        }
        GridLayout {
            columns: 4
            columnSpacing: 0
            rowSpacing: 0

            Repeater {
                model: ["Singer", "Length", "Last", "Entered", "Nadia", "03:42", "9:14 PM", "9:22 PM",
                        "Mary Jo", "04:05", "8:51 PM", "9:28 PM", "Felix", "02:58", "New", "9:35 PM"]

                Rectangle {
                    id: cell

                    required property string modelData
                    required property int index
                    readonly property int row: Math.floor(index / 4)
                    readonly property bool first: index % 4 === 0

                    Layout.fillWidth: true
                    Layout.preferredWidth: first ? 2 : 1
                    Layout.preferredHeight: row === 0 ? 34 : Math.max(42, operatorState.applicationFontSize + 20)
                    color: row === 0 ? operatorState.raisedColor : row % 2 === 0 ? operatorState.sunkenSurfaceColor : operatorState.surfaceColor
                    border.color: operatorState.borderColor

                    SampleText {
                        anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                        text: cell.modelData
                        horizontalAlignment: cell.first ? Text.AlignLeft : Text.AlignHCenter
                        font.bold: cell.row === 0
                        font.pixelSize: cell.row === 0 ? operatorState.interfaceCompactControlFontSize : Math.max(12, operatorState.applicationFontSize)
                    }
                }
            }
        }
    }
    SampleFrame {
        leastHeight: 250
        spacing: 12

        Heading { text: "Control States" }
        RowLayout {
            spacing: 18

            ColumnLayout {
                spacing: 10

                OperatorTextField {
                    Layout.fillWidth: true
                    Layout.preferredHeight: operatorState.interfaceControlHeight
                    text: "Search singer or song"
                    readOnly: true
                }
                RowLayout {
                    spacing: 10

                    OperatorCheckBox { Layout.minimumWidth: Math.max(160, implicitWidth); text: "Show labels"; checked: operatorState.showAreaLabels }
                    OperatorSpinBox {
                        Layout.preferredWidth: 112
                        Layout.preferredHeight: operatorState.interfaceControlHeight
                        from: 14
                        to: 26
                        value: operatorState.applicationFontSize
                        enabled: false
                    }
                }
                Caption { text: "Disabled fields show muted contrast."; wrapMode: Text.Wrap }
                RowLayout {
                    spacing: 10

                    SampleText { Layout.fillWidth: false; Layout.minimumWidth: 80; text: "Volume" }
                    OperatorSlider { Layout.fillWidth: true; to: 100; value: 68; enabled: false }
                    SampleText { Layout.fillWidth: false; Layout.minimumWidth: 48; text: "68%"; quiet: true; horizontalAlignment: Text.AlignRight }
                }
            }
            ColumnLayout {
                Layout.fillWidth: false
                Layout.preferredWidth: 360
                spacing: 10

                RowLayout {
                    spacing: 8

                    SampleButton { Layout.fillWidth: true; text: "Save"; prominent: true }
                    SampleButton { Layout.fillWidth: true; text: "Delete"; destructive: true }
                    SampleButton { Layout.fillWidth: true; text: "Disabled"; enabled: false }
                }
                RowLayout {
                    spacing: 8

                    Repeater {
                        model: [{ label: "Ready", color: operatorState.statusColors.ready || "#2E9F65" },
                                { label: "Warning", color: operatorState.statusColors.warning || "#D29922" },
                                { label: "Danger", color: operatorState.statusColors.danger || "#D33F3F" }]

                        Rectangle {
                            id: chip

                            required property var modelData

                            Layout.fillWidth: true
                            Layout.preferredHeight: 34
                            radius: 6
                            color: modelData.color
                            border.color: operatorState.contrastColor(operatorState.borderColor, color, 2.1)

                            Caption {
                                anchors { fill: parent; leftMargin: 6; rightMargin: 6 }
                                text: chip.modelData.label
                                color: operatorState.surfaceTextColor(chip.color)
                                font.bold: true
                                horizontalAlignment: Text.AlignHCenter
                            }
                        }
                    }
                }
                SampleFrame {
                    leastHeight: 70
                    margins: 10
                    color: operatorState.raisedColor

                    RowLayout {
                        spacing: 8

                        SampleText { Layout.fillWidth: false; Layout.minimumWidth: 56; text: "Toast"; color: operatorState.accentColor; font.bold: true }
                        SampleText { text: "Settings saved and applied to the live preview."; wrapMode: Text.Wrap }
                    }
                }
            }
        }
    }
    SampleFrame {
        leastHeight: 176
        color: "#101522"
        border.color: operatorState.accentColor

        RowLayout {
            spacing: 18

            ColumnLayout {
                Layout.fillWidth: false
                Layout.preferredWidth: 250
                spacing: 8

                Heading { text: "Audience Message"; color: "#FFFFFF" }
                SampleText { text: "Uses independent presentation sizing."; color: "#B9C2D1"; wrapMode: Text.Wrap }
            }
            Rectangle {
                Layout.fillWidth: true
                Layout.fillHeight: true
                radius: 8
                color: operatorState.audienceTextBackgroundColors[0]
                border { width: 2; color: operatorState.audienceTextBorderColors[0] }

                Text {
                    anchors { fill: parent; leftMargin: 17; rightMargin: 17; topMargin: 12; bottomMargin: 12 }
                    text: samples.audienceSampleText()
                    textFormat: Text.PlainText
                    color: operatorState.audienceTextColors[0]
                    font { pixelSize: Math.min(operatorState.audienceTextFieldFontSizes[0], 42); bold: true }
                    fontSizeMode: Text.Fit
                    minimumPixelSize: 18
                    elide: Text.ElideRight
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }
    }
}
