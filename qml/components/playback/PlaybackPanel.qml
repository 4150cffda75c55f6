import QtQuick
import QtQuick.Layouts

/// The karaoke song in the operator's window: a strip of controls over the playback surface, and the window that shows the
/// same surface larger.
Rectangle {
    id: panel

    property var playbackPlayer: null

    readonly property bool revealed: !operatorState.karaokePanelCollapsed
    readonly property real collapsedHeight: Math.max(layout.playbackPanelCollapsedHeight, operatorState.interfaceControlHeight)
    readonly property bool separateWindowVisible: popout.visible
    readonly property bool spectralMeterVisible: operatorState.equalizerVisible && (visible && revealed || popout.visible)
    readonly property string activePanelTitle: operatorState.remoteRequestsVisible ? "Remote Requests"
                                             : operatorState.equalizerVisible ? "Equalizer" : "Preview"

    function showSeparateWindow() {
        if (!popout.visible || popout.visibility === Window.Minimized) // `show` would end full screen
            popout.show()
        popout.raise()
        popout.requestActivate()
        Qt.callLater(popout.focusContent)
    }
    function hideSeparateWindow() { popout.hide() }
    function toggleSeparateWindow() { popout.visible ? hideSeparateWindow() : showSeparateWindow() }
    function showEqualizerWindow() {
        operatorState.showEqualizer()
        showSeparateWindow()
    }
    function switchSpectralMeter() { operatorState.mainAudioPipeline.setSpectralMeterEnabled(spectralMeterVisible) }

    objectName: "playbackPanel"
    radius: KestThemeLibrary.panelRadius(8)
    color: operatorState.surfaceColor

    onSpectralMeterVisibleChanged: switchSpectralMeter()
    Component.onCompleted: switchSpectralMeter()

    Timer {
        interval: 300
        repeat: true
        running: operatorState.startupOpenWindowEnabled("equalizer")
        onTriggered: {
            if (operatorState.startupProfileSelectionRequired)
                return
            stop()
            panel.showEqualizerWindow()
        }
    }
    LunaPanel { anchors.fill: parent; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial {
        anchors.fill: parent
        cornerRadius: KestThemeLibrary.panelRadius(6)
        materialLayer: "base"
        drawTrim: false
        cacheLayer: true
    }
    PlaybackWindow {
        id: popout

        panel: panel
        onDismissRequested: panel.hideSeparateWindow()
    }
    ColumnLayout {
        anchors { fill: parent; leftMargin: 2 * layout.grid; rightMargin: 2 * layout.grid }
        anchors { topMargin: panel.revealed ? 2 * layout.grid : 0; bottomMargin: panel.revealed ? 2 * layout.grid : 0 }
        spacing: layout.grid

        RowLayout {
            Layout.fillWidth: true
            Layout.preferredHeight: operatorState.interfaceControlHeight
            Layout.maximumHeight: operatorState.interfaceControlHeight

            PlaybackHeaderButton {
                borderless: true
                commandText: panel.revealed ? "Collapse" : "Reveal"
                commandIcon: panel.revealed ? "v" : ">"
                commandLabelMode: "icon"
                helpText: KestHelpLibrary.tip(panel.revealed ? "panelCollapse" : "panelReveal")
                onClicked: operatorState.karaokePanelCollapsed = panel.revealed
            }
            PlaybackTabs {}
            Item { Layout.fillWidth: true }
            PlaybackHeaderButton {
                objectName: "remoteLiveButton"
                baseWidth: 88
                borderless: true
                commandText: "Live"
                commandIcon: operatorState.remoteQueueEnabled ? "●" : ""
                customTextColor: operatorState.remoteQueueReachesPhones ? operatorState.contrastColor("#63d471", faceColor)
                               : operatorState.remoteQueueEnabled ? operatorState.contrastColor(operatorState.statusColors.warning, faceColor)
                                                                  : "transparent"
                font.bold: operatorState.remoteQueueEnabled
                helpText: KestHelpLibrary.tip(operatorState.remoteQueueReachesPhones ? "liveToggleOn"
                                              : operatorState.remoteQueueEnabled ? "liveToggleLocal" : "liveToggleOff")
                onClicked: operatorState.remoteQueueEnabled ? operatorState.stopRemoteQueue() : operatorState.startRemoteQueue()
            }
            PlaybackHeaderButton {
                borderless: true
                selected: operatorState.audienceVisible
                commandText: "Audience"
                commandIcon: "A"
                commandLabelMode: "icon"
                helpText: KestHelpLibrary.tip(operatorState.audienceVisible ? "audienceToggleOn" : "audienceToggleOff")
                onClicked: operatorState.toggleAudience()
            }
            PlaybackHeaderButton {
                borderless: true
                commandText: "Open Window"
                commandIcon: "⌜⌟"
                commandLabelMode: "icon"
                helpText: KestHelpLibrary.tip("previewPopout")
                onClicked: panel.showSeparateWindow()
            }
        }
        PlaybackFocalSurface {
            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: panel.revealed
            playbackPlayer: panel.playbackPlayer
        }
    }
}
