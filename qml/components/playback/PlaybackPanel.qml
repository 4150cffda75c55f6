import QtQuick

/// The karaoke song: picture, sound and transport.
OperatorSurface {
    id: panel

    property var playbackPlayer: null
    readonly property bool revealed: !operatorState.karaokePanelCollapsed
    readonly property bool separateWindowVisible: false

    function showEqualizerWindow() { operatorState.showEqualizer() }
    function toggleEqualizerWindow() { showEqualizerWindow() }

    objectName: "playbackPanel"
    tone: "surface"
}
