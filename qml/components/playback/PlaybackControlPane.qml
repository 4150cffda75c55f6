pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The song's commands: record, start and stop, tempo, key and lyric timing, and the time that is left.
Rectangle {
    id: controlPane

    required property Item surface ///< The PlaybackFocalSurface this belongs to.

    readonly property bool ready: surface.playbackReady
    readonly property bool lyricsReady: ready && surface.displayCdgPath !== ""
    readonly property bool low: height < 240 ///< Shared with the Music: the commands come before the time.
    readonly property bool narrow: width < 230 ///< Beside a picture that needs its room, too.
    readonly property real rowGap: surface.expanded ? 10 : low ? 3 : 7
    readonly property real labelControlGap: narrow ? 0 : Math.max(4, 0.02 * width)
    readonly property int controlFontSize: surface.expanded ? 26 : 20
    readonly property int labelFontSize: surface.expanded ? 20 : narrow ? 16 : 18
    readonly property int valueFontSize: surface.expanded ? 20 : 18

    function setTempo(tempo) {
        operatorState.playbackTempo = Math.round(100 * tempo) / 100
    }
    function signed(value, decimals) {
        return (value > 0 ? "+" : "") + value.toFixed(decimals)
    }

    /// A value between a minus and a plus button; a double click on it resets it.
    component AdjustmentRow: RowLayout {
        id: row

        required property string label
        required property string value
        required property string valueName
        property string buttonName: ""
        property bool adjustable: controlPane.ready
        property bool canLower
        property bool canRaise
        property string lowerHelp
        property string raiseHelp
        property string resetHelp

        signal stepped(int direction)
        signal resetAsked()

        Layout.preferredHeight: controlPane.surface.expanded ? 44 : 38
        Layout.maximumHeight: Layout.preferredHeight
        spacing: controlPane.narrow ? 2 : 5

        HoverHandler { id: rowHover }
        ToolTip.delay: 700
        ToolTip.text: resetHelp
        ToolTip.visible: controlPane.ready && rowHover.hovered && !minus.hovered && !plus.hovered

        ThemeText {
            Layout.preferredWidth: Math.max(48, 0.2 * controlPane.width, implicitWidth)
            text: row.label
            color: operatorState.textSecondaryColor
            font { pixelSize: controlPane.labelFontSize; bold: true }
            horizontalAlignment: Text.AlignLeft
            verticalAlignment: Text.AlignVCenter
        }
        Item { Layout.preferredWidth: controlPane.labelControlGap }
        OperatorButton {
            id: minus

            objectName: row.buttonName && row.buttonName + "Minus"
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.preferredWidth: 1
            Layout.minimumWidth: controlPane.narrow ? 30 : 41
            focusPolicy: Qt.TabFocus
            tabStyle: true
            text: "-"
            font.pixelSize: controlPane.controlFontSize
            enabled: row.adjustable && row.canLower
            helpText: row.lowerHelp
            onClicked: row.stepped(-1)
        }
        ThemeText {
            objectName: row.valueName
            Layout.preferredWidth: Math.max(52, 0.22 * controlPane.width)
            Layout.fillHeight: true
            text: row.value
            color: operatorState.textPrimaryColor
            font { pixelSize: controlPane.valueFontSize; weight: Font.Light }
            fontSizeMode: Text.Fit
            minimumPixelSize: 10
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            Accessible.role: Accessible.StaticText
            Accessible.name: row.label + " " + row.value

            MouseArea {
                anchors.fill: parent
                enabled: row.adjustable
                hoverEnabled: enabled
                cursorShape: enabled ? Qt.PointingHandCursor : Qt.ArrowCursor
                onDoubleClicked: row.resetAsked()
            }
        }
        OperatorButton {
            id: plus

            objectName: row.buttonName && row.buttonName + "Plus"
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.preferredWidth: 1
            Layout.minimumWidth: controlPane.narrow ? 30 : 41
            focusPolicy: Qt.TabFocus
            tabStyle: true
            text: "+"
            font.pixelSize: controlPane.controlFontSize
            enabled: row.adjustable && row.canRaise
            helpText: row.raiseHelp
            onClicked: row.stepped(1)
        }
    }

    color: operatorState.raisedColor
    radius: 7

    ColumnLayout {
        anchors { fill: parent; leftMargin: controlPane.narrow ? 6 : 12; rightMargin: anchors.leftMargin; topMargin: controlPane.low ? 6 : 12; bottomMargin: anchors.topMargin }
        spacing: controlPane.rowGap

        Item { Layout.preferredHeight: 1; visible: !controlPane.low }
        RowLayout {
            Layout.preferredHeight: controlPane.surface.expanded ? 96 : 86
            Layout.maximumHeight: Layout.preferredHeight
            Layout.minimumHeight: controlPane.low ? 40 : controlPane.surface.expanded ? 82 : 72
            spacing: 8

            RecordTransportButton {
                objectName: "karaokeRecordButton"
                Layout.preferredWidth: 58
                Layout.minimumWidth: 58
                Layout.fillHeight: true
                Layout.preferredHeight: 58
                Layout.maximumHeight: 58
                Layout.alignment: Qt.AlignVCenter
                playbackHot: controlPane.surface.playbackHot
            }
            OperatorButton {
                objectName: "karaokePrimaryPlaybackButton"
                focusPolicy: Qt.TabFocus
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.minimumWidth: 54
                enabled: controlPane.ready
                prominent: true
                borderless: true
                customFaceColor: controlPane.surface.playbackSignalColor
                customTextColor: controlPane.surface.playbackSignalTextColor
                commandText: controlPane.surface.displayTitle === "" ? "LOAD NEXT SONG"
                           : (controlPane.surface.playbackHot ? "STOP: " : "START: ") + controlPane.surface.displayTitle
                commandIcon: controlPane.surface.playbackHot ? "■" : "▶"
                commandLabelMode: "text"
                wrapText: true
                font { pixelSize: controlPane.narrow ? controlPane.controlFontSize - 2 : controlPane.controlFontSize + 4; bold: true }
                ToolTip.text: KestHelpLibrary.startStopTip(commandText)
                onClicked: operatorState.activatePrimaryPlaybackControl()
                // Where one click is enough, the second one of a double click would end the song that the first has started.
                onDoubleClicked: if (operatorState.primaryPlaybackArmed) operatorState.activatePrimaryPlaybackControl()
            }
        }
        AdjustmentRow {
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
        AdjustmentRow {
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
        AdjustmentRow {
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
            Layout.minimumHeight: controlPane.low ? 32 : controlPane.surface.expanded ? 80 : 50
            visible: controlPane.height >= 170
            text: controlPane.surface.displayRemainingLabel
            color: controlPane.surface.playbackHot ? controlPane.surface.playbackSignalColor : operatorState.textPrimaryColor
            font { family: KestThemeLibrary.monospaceFont; pixelSize: controlPane.surface.expanded ? 64 : 48; bold: true }
            fontSizeMode: Text.Fit
            minimumPixelSize: 24
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            Accessible.role: Accessible.StaticText
            Accessible.name: "Time left " + (controlPane.surface.displayDurationKnown ? text : "unknown")
        }
    }
}
