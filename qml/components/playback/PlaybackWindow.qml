pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The playback surface in a window of its own, larger and with the equalizer's tools.
OperatorDialogWindow {
    id: popout

    required property Item panel ///< The PlaybackPanel that opens it.

    readonly property bool fullScreen: visibility === Window.FullScreen
    property bool opened: false ///< Most nights never open it, so its content is made with the first showing.

    function focusContent() { popoutContent.forceActiveFocus() }

    height: 560
    minimumHeight: 420
    title: "Kest " + panel.activePanelTitle
    onVisibleChanged: opened = opened || visible

    Loader {
        id: popoutContent

        anchors { fill: parent; margins: popout.dialogMargin }
        active: popout.opened
        focus: true
        Keys.priority: Keys.BeforeItem
        Keys.onPressed: event => {
            const command = event.modifiers & Qt.ControlModifier || Qt.platform.os === "osx" && event.modifiers & Qt.MetaModifier
            if (event.key !== Qt.Key_E || !(event.modifiers & Qt.ShiftModifier) || !command)
                return
            event.accepted = true
            popout.dismissRequested()
        }

        sourceComponent: ColumnLayout {
            spacing: 8

            DialogHeader {
                Layout.fillWidth: true
                title: popout.panel.activePanelTitle
                onCloseRequested: popout.dismissRequested()
                actions: PlaybackHeaderButton {
                    borderless: true
                    helpText: KestHelpLibrary.tip(popout.fullScreen ? "fullScreenExit" : "fullScreenEnter")
                    onClicked: popout.fullScreen ? popout.showNormal() : popout.showFullScreen()

                    FullscreenChevron {
                        anchors.centerIn: parent
                        width: Math.round(18 * operatorState.interfaceControlWidthScale)
                        height: width
                        exitFullscreen: popout.fullScreen
                        color: parent.faceTextColor
                    }
                }
            }
            RowLayout {
                Layout.maximumHeight: operatorState.interfaceControlHeight

                PlaybackTabs {
                    namePrefix: "previewPopout"
                    spacing: layout.grid
                }
                Item { Layout.fillWidth: true }
            }
            PlaybackFocalSurface {
                id: surface

                Layout.fillWidth: true
                Layout.fillHeight: true
                // A hidden window's items still count as visible, and a visible surface decodes the song's video.
                visible: popout.visible
                expanded: true
                playbackPlayer: popout.panel.playbackPlayer

                Binding { target: popout; property: "childDialogOpen"; value: surface.menuOpen }
            }
        }
    }
}
