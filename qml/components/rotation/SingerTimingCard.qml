pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "SingerTimes.js" as SingerTimes

/// The times of the singer the pointer rests on, beside the panel so that the rows stay readable.
ToolTip {
    id: timingCard

    required property SingerRow row ///< the row under the pointer, or null
    required property int fontSize

    readonly property var singer: row?.row ?? null
    readonly property var lines: !singer ? [] : [
        { label: "Regular", value: singer.venueRegular === true ? "Yes" : "No" },
        { label: "Entered rotation", value: SingerTimes.hoverClockText(singer.enteredRotation) },
        { label: "Next", value: SingerTimes.hoverClockText(SingerTimes.minuteText(row?.nextMinute ?? -1)) },
        { label: "Status", value: singer.state }
    ]

    onRowChanged: {
        close()
        if (!row || row.selected) // beside the panel are the selected singer's songs
            return
        x = parent.width + 8
        y = row.mapToItem(parent, 0, 0).y
        open()
    }

    width: Math.min(440, (parent?.Window.width || 440) - 24)
    margins: 12
    padding: 14
    delay: 400
    timeout: -1
    closePolicy: Popup.NoAutoClose
    enter: null
    exit: null

    TextMetrics {
        id: widestLabel

        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: timingCard.fontSize + 3 }
        text: "Entered rotation"
    }
    background: Rectangle {
        readonly property color edge: operatorState.textSecondaryColor

        radius: 7
        color: operatorState.raisedColor
        border.color: Qt.rgba(edge.r, edge.g, edge.b, 0.55)
    }
    contentItem: RowLayout {
        spacing: 12

        Rectangle {
            Layout.preferredWidth: 5
            Layout.fillHeight: true
            radius: 2
            color: operatorState.playbackGoColor
        }
        ColumnLayout {
            Layout.fillWidth: true
            spacing: 8

            ThemeText {
                Layout.fillWidth: true
                text: timingCard.singer?.name ?? ""
                color: operatorState.textPrimaryColor
                font { bold: true; pixelSize: 2 * timingCard.fontSize }
                wrapMode: Text.Wrap
            }
            Rectangle {
                Layout.fillWidth: true
                Layout.preferredHeight: 1
                color: operatorState.textSecondaryColor
                opacity: 0.24
            }
            ColumnLayout {
                spacing: 6

                Repeater {
                    model: timingCard.lines

                    RowLayout {
                        id: line

                        required property var modelData

                        component Line: ThemeText {
                            font.pixelSize: timingCard.fontSize + 3
                            wrapMode: Text.Wrap
                        }

                        Layout.fillWidth: true
                        spacing: 18

                        Line {
                            Layout.preferredWidth: Math.max(136, widestLabel.advanceWidth + 4)
                            text: line.modelData.label
                            color: operatorState.textSecondaryColor
                            font.bold: true
                        }
                        Line { Layout.fillWidth: true; text: line.modelData.value; color: operatorState.textPrimaryColor }
                    }
                }
            }
        }
    }
}
