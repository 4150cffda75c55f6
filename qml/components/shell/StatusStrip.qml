import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// What just happened, how the rotation stands, and the volume of the whole program.
OperatorSurface {
    id: strip

    required property var singers ///< the rows of the rotation
    readonly property int waiting: singers.filter(row => row.queueCount > 0 && row.state === "Ready").length

    height: layout.bottomStatusStripHeight
    cornerRadius: 0

    RowLayout {
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding }
        spacing: 2 * layout.grid

        ThemeText {
            objectName: "statusText"
            Layout.fillWidth: true
            text: operatorState.status
            color: operatorState.textPrimaryColor
            elide: Text.ElideRight
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 4)
            Accessible.role: Accessible.StatusBar
            Accessible.name: text
            ToolTip.delay: 700
            ToolTip.text: text
            ToolTip.visible: truncated && statusHover.hovered

            HoverHandler { id: statusHover }
        }
        ThemeText {
            objectName: "mediaFolderAttention"
            Layout.fillWidth: true
            Layout.maximumWidth: implicitWidth
            visible: text !== ""
            text: operatorState.mediaFolderAttentionText
            color: KestThemeLibrary.themeTextColor("#ffb86b")
            elide: Text.ElideRight
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 5)
            Accessible.role: Accessible.AlertMessage
            Accessible.name: text
        }
        ThemeText {
            text: [strip.singers.length + (strip.singers.length === 1 ? " singer" : " singers"), strip.waiting + " waiting",
                   operatorState.queueRows.length + " queued", operatorState.rotationQueueDurationText].join(" · ")
            color: operatorState.textSecondaryColor
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 5)
            ToolTip.delay: 700
            ToolTip.text: KestHelpLibrary.tip("rotationStatus")
            ToolTip.visible: rotationHover.hovered

            HoverHandler { id: rotationHover }
        }
        ThemeText {
            text: "Volume"
            color: operatorState.textSecondaryColor
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 5)
        }
        OperatorSlider {
            Layout.preferredWidth: KestThemeLibrary.scaled(140)
            Layout.fillHeight: true
            padding: 0
            from: 0
            to: 1
            stepSize: 0.01
            value: operatorState.appVolume
            helpText: KestHelpLibrary.tip("appMasterVolume")
            Accessible.name: "App volume"
            onMoved: {
                operatorState.appVolume = value
                value = Qt.binding(() => operatorState.appVolume)
            }
        }
        ThemeText {
            Layout.preferredWidth: KestThemeLibrary.scaled(44)
            text: Math.round(operatorState.appVolume * 100) + "%"
            color: operatorState.textPrimaryColor
            horizontalAlignment: Text.AlignRight
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 5)
        }
    }
}
