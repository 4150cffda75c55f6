pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The song's commands: record, tempo, key and lyric timing, in one row under the picture. In a window of its own, which may
/// cover the transport bar, they stand beside the picture with Start and Stop and the time that is left.
Rectangle {
    id: controlPane

    required property Item surface ///< The PlaybackFocalSurface this belongs to.

    readonly property bool expanded: surface.expanded
    readonly property bool ready: surface.playbackReady
    readonly property bool lyricsReady: ready && surface.displayCdgPath !== ""

    function setTempo(tempo) {
        operatorState.playbackTempo = Math.round(100 * tempo) / 100
    }
    function signed(value, decimals) {
        return (value > 0 ? "+" : "") + value.toFixed(decimals)
    }

    component Adjustment: PlaybackAdjustment {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.preferredHeight: controlPane.expanded ? 44 : -1
        Layout.maximumHeight: controlPane.expanded ? 44 : Infinity
        stacked: !controlPane.expanded
        ready: controlPane.ready
        textSize: KestThemeLibrary.labelPixelSize + (controlPane.expanded ? 2 : -2)
    }

    implicitHeight: content.implicitHeight + content.anchors.topMargin + content.anchors.bottomMargin
    color: expanded ? operatorState.raisedColor : "transparent"
    radius: 7

    GridLayout {
        id: content

        anchors { fill: parent; leftMargin: controlPane.expanded ? 12 : 0; rightMargin: anchors.leftMargin }
        anchors { topMargin: anchors.leftMargin; bottomMargin: anchors.leftMargin }
        columns: controlPane.expanded ? 1 : 4
        columnSpacing: controlPane.expanded ? 12 : 6
        rowSpacing: 10

        RowLayout {
            Layout.fillWidth: controlPane.expanded
            Layout.preferredHeight: controlPane.expanded ? 96 : -1
            Layout.maximumHeight: controlPane.expanded ? 96 : Infinity
            spacing: 8

            RecordTransportButton {
                readonly property int size: controlPane.expanded ? 58 : 40

                objectName: "karaokeRecordButton"
                Layout.preferredWidth: size
                Layout.minimumWidth: size
                Layout.preferredHeight: size
                Layout.maximumHeight: size
                playbackHot: controlPane.surface.playbackHot
            }
            OperatorButton {
                objectName: "karaokePrimaryPlaybackButton"
                focusPolicy: Qt.TabFocus
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.minimumWidth: 54
                visible: controlPane.expanded
                prominent: true
                borderless: true
                customFaceColor: controlPane.surface.playbackHot ? operatorState.playbackHotColor : operatorState.playbackGoColor
                commandText: operatorState.primaryPlaybackButtonTitle
                wrapText: true
                font { pixelSize: KestThemeLibrary.titlePixelSize; bold: true }
                ToolTip.text: KestHelpLibrary.startStopTip(commandText)
                onClicked: operatorState.activatePrimaryPlaybackControl()
                // Where one click is enough, the second one of a double click would end the song that the first has started.
                onDoubleClicked: if (operatorState.primaryPlaybackArmed) operatorState.activatePrimaryPlaybackControl()
            }
        }
        Adjustment {
            label: "Tempo"
            value: operatorState.playbackTempo.toFixed(2) + "x"
            valueName: "tempoResetValue"
            canLower: operatorState.playbackTempo > 0.5
            canRaise: operatorState.playbackTempo < 1.5
            lowerHelp: KestHelpLibrary.tip("tempoDown")
            raiseHelp: KestHelpLibrary.tip("tempoUp")
            resetHelp: "Double-click to reset tempo"
            onStepped: direction => controlPane.setTempo(operatorState.playbackTempo + 0.05 * direction)
            onResetAsked: operatorState.playbackTempo = 1
        }
        Adjustment {
            label: "Key"
            value: controlPane.signed(operatorState.playbackKeySemitones, 0)
            valueName: "keyResetValue"
            canLower: operatorState.playbackKeySemitones > -6
            canRaise: operatorState.playbackKeySemitones < 6
            lowerHelp: KestHelpLibrary.tip("keyDown")
            raiseHelp: KestHelpLibrary.tip("keyUp")
            resetHelp: "Double-click to reset key"
            onStepped: direction => operatorState.playbackKeySemitones += direction
            onResetAsked: operatorState.playbackKeySemitones = 0
        }
        Adjustment {
            label: "Sync"
            value: controlPane.signed(operatorState.lyricsSyncMilliseconds / 1000, 2) + "s"
            valueName: "syncResetValue"
            buttonName: "lyricsSync"
            adjustable: controlPane.lyricsReady
            canLower: operatorState.lyricsSyncMilliseconds > -operatorState.lyricsSyncLimit
            canRaise: operatorState.lyricsSyncMilliseconds < operatorState.lyricsSyncLimit
            lowerHelp: KestHelpLibrary.tip("syncLater")
            raiseHelp: KestHelpLibrary.tip("syncEarlier")
            resetHelp: "Double-click to reset lyric sync"
            onStepped: direction => operatorState.lyricsSyncMilliseconds += operatorState.lyricsSyncStep * direction
            onResetAsked: operatorState.lyricsSyncMilliseconds = 0
        }
        ThemeText {
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.minimumHeight: 80
            visible: controlPane.expanded
            text: controlPane.surface.displayRemainingLabel
            color: controlPane.surface.playbackHot ? controlPane.surface.playbackSignalColor : operatorState.textPrimaryColor
            font { family: KestThemeLibrary.monospaceFont; pixelSize: 64; bold: true }
            fontSizeMode: Text.Fit
            minimumPixelSize: 24
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            Accessible.role: Accessible.StaticText
            Accessible.name: "Time left " + (controlPane.surface.displayDurationKnown ? text : "unknown")
        }
    }
}
