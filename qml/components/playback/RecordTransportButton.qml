import QtQuick
import QtQuick.Controls.Basic

/// Starts and stops the recorder, and shows whether it runs and whether it has a song to record.
Button {
    id: recordButton

    property bool playbackHot: false
    readonly property var recorder: operatorState.recording
    readonly property bool armed: Boolean(recorder?.armed)
    readonly property bool activeRecording: armed && playbackHot
    readonly property color faceColor: activeRecording ? operatorState.playbackHotColor
                                     : armed ? operatorState.playbackGoColor : "#8f1f1f"
    readonly property color readableTextColor: activeRecording ? "#FFFFFF" : operatorState.surfaceTextColor(faceColor)

    hoverEnabled: true
    focusPolicy: Qt.TabFocus // after a click, a stray Space would end the take
    padding: 0
    text: activeRecording ? "REC" : armed ? "ARM" : "●"
    onClicked: armed ? recorder.stop() : recorder.start()

    Accessible.name: activeRecording ? "Recording active" : armed ? "Recording armed" : "Arm recording"
    ToolTip.delay: 700
    ToolTip.text: activeRecording ? "Stop recording" : armed ? "Recording armed for karaoke" : "Arm recording"
    ToolTip.visible: hovered && ToolTip.text !== "" // asks again with each text: a click changes it before it shows

    contentItem: ThemeText {
        text: recordButton.text
        color: recordButton.readableTextColor
        font.family: KestThemeLibrary.bodyFont
        font.bold: true
        font.pixelSize: recordButton.armed ? Math.max(10, Math.min(17, 0.28 * recordButton.height))
                                           : Math.max(18, 0.42 * recordButton.height)
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    background: Item {
        Rectangle {
            id: recordChrome

            anchors.centerIn: parent
            width: Math.min(parent.width, parent.height)
            height: width
            radius: width / 2
            color: recordButton.down ? Qt.darker(recordButton.faceColor, 1.22) : recordButton.faceColor
            border.width: recordButton.visualFocus ? 4 : 2
            border.color: recordButton.visualFocus ? KestThemeLibrary.focusColor
                        : recordButton.activeRecording ? Qt.lighter(operatorState.playbackHotColor, 1.25)
                                                       : Qt.darker(recordButton.faceColor, 1.35)

            Rectangle {
                id: pulseHalo

                property real phase: 0 ///< Of a pulse of 2.9 seconds.
                readonly property real swell: 0.5 - 0.5 * Math.cos(2 * Math.PI * phase)

                anchors.fill: parent
                visible: recordButton.activeRecording
                scale: 0.96 + 0.26 * swell
                opacity: 0.34 - 0.32 * swell
                radius: width / 2
                color: "transparent"
                border.width: 3
                border.color: Qt.lighter(operatorState.playbackHotColor, 1.35)

                // In steps of a timer: an animation has the whole window drawn at the screen's rate, while a singer sings.
                Timer {
                    interval: 70
                    repeat: true
                    running: pulseHalo.visible
                    onTriggered: pulseHalo.phase = (pulseHalo.phase + interval / 2900) % 1
                }
            }
            Rectangle {
                anchors { fill: parent; margins: Math.max(3, 0.11 * recordChrome.width) }
                radius: width / 2
                color: "transparent"
                border.color: "#55FFFFFF"
            }
            Rectangle {
                anchors { left: parent.left; right: parent.right; top: parent.top; margins: Math.max(6, 0.16 * recordChrome.width) }
                height: Math.max(7, 0.22 * recordChrome.height)
                radius: height / 2
                color: "#44FFFFFF"
            }
        }
    }
}
