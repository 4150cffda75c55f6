import QtQuick

/// One section of the guide. Only the selected one has a face; the others lie on the page.
Item {
    id: sectionCard

    required property var section
    required property bool selected
    required property int fontSize
    readonly property color selectedTextColor: operatorState.surfaceTextColor(operatorState.selectionColor)

    component Words: ThemeText {
        width: parent.width
        wrapMode: Text.Wrap
    }

    implicitHeight: sectionLayout.height + 16

    OperatorSurface {
        anchors.fill: parent
        visible: sectionCard.selected
        tone: "selection"
        selected: true
    }
    Column {
        id: sectionLayout

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: sectionCard.selected ? 8 : 0 }
        spacing: 5

        Words {
            text: sectionCard.section.heading
            color: sectionCard.selected ? sectionCard.selectedTextColor : operatorState.textPrimaryColor
            font { bold: true; pixelSize: sectionCard.fontSize + 2 }
        }
        Words {
            text: sectionCard.section.body
            color: sectionCard.selected ? sectionCard.selectedTextColor : operatorState.textSecondaryColor
            font.pixelSize: sectionCard.fontSize
            lineHeight: 1.16
        }
        OperatorSurface {
            width: parent.width
            height: exampleLayout.height + 14
            visible: example.text !== ""
            tone: "sunken"
            cornerRadius: 6
            drawTrim: true

            Column {
                id: exampleLayout

                anchors { left: parent.left; right: parent.right; top: parent.top; margins: 7 }
                spacing: 2

                Words {
                    text: "Good example"
                    color: operatorState.textPrimaryColor
                    font { bold: true; pixelSize: Math.max(12, sectionCard.fontSize - 2) }
                }
                Words {
                    id: example

                    text: sectionCard.section.example ?? ""
                    color: operatorState.textSecondaryColor
                    font.pixelSize: Math.max(12, sectionCard.fontSize - 1)
                    lineHeight: 1.12
                }
            }
        }
    }
}
