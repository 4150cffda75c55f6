import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The times of the singer the pointer rests on, beside the panel so that the rows stay readable.
ToolTip {
    id: timingCard

    required property Item panel
    property Item row: null ///< the row under the pointer

    readonly property Item wanted: panel.timingTooltipsEnabled && !panel.singerContextVisible && row && !row.dragActive ? row : null
    readonly property var singer: row ? panel.singerProjection[row.index] ?? null : null

    onWantedChanged: {
        close()
        if (!wanted)
            return
        x = panel.width + 8
        y = wanted.mapToItem(panel, 0, 0).y
        open()
    }

    parent: panel
    width: Math.min(440, (panel.Window.width || 440) - 24)
    margins: 12
    padding: 14
    delay: 400
    timeout: -1
    closePolicy: Popup.NoAutoClose
    enter: null
    exit: null

    TextMetrics {
        id: widestLabel

        font { family: KestThemeLibrary.bodyFont; bold: true; pixelSize: timingCard.panel.timingFontSize + 3 }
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
            spacing: 6

            ThemeText {
                Layout.fillWidth: true
                text: timingCard.singer?.name ?? ""
                color: operatorState.textPrimaryColor
                font { bold: true; pixelSize: 2 * timingCard.panel.timingFontSize }
                wrapMode: Text.Wrap
            }
            Rectangle {
                Layout.fillWidth: true
                Layout.preferredHeight: 1
                color: operatorState.textSecondaryColor
                opacity: 0.24
            }
            Repeater {
                model: timingCard.singer ? timingCard.panel.singerHoverRows(timingCard.singer) : []

                RowLayout {
                    required property var modelData

                    component Line: ThemeText {
                        font.pixelSize: timingCard.panel.timingFontSize + 3
                        wrapMode: Text.Wrap
                    }

                    Layout.fillWidth: true
                    spacing: 18

                    Line {
                        Layout.preferredWidth: Math.max(136, widestLabel.advanceWidth + 4)
                        text: parent.modelData.label
                        color: operatorState.textSecondaryColor
                        font.bold: true
                    }
                    Line { Layout.fillWidth: true; text: parent.modelData.value; color: operatorState.textPrimaryColor }
                }
            }
        }
    }
}
