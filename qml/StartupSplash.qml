import QtQuick
import QtQuick.Window

// Shown while the program starts. It has an engine of its own, so it uses nothing of the operator's window.
Window {
    id: splash

    property string stage: "Starting"
    property real progress: 0.08
    property string appVersion
    property string appReleaseDate
    property string animationMode: "subtle"
    readonly property int finishMilliseconds: holdMilliseconds + fadeMilliseconds + 40

    readonly property var _times: ({ off: [80, 0], quick: [420, 160], standard: [900, 320], long: [1250, 460] })
    readonly property int holdMilliseconds: (_times[animationMode] ?? [650, 230])[0]
    readonly property int fadeMilliseconds: (_times[animationMode] ?? [650, 230])[1]

    function finishSplash() {
        holdTimer.restart()
    }

    width: 520
    height: 260
    x: Screen.virtualX + (Screen.width - width) / 2
    y: Screen.virtualY + (Screen.height - height) / 2
    flags: Qt.SplashScreen | Qt.FramelessWindowHint | Qt.WindowStaysOnTopHint
    color: "transparent" // beyond the panel's round corners
    visible: true

    Timer {
        id: holdTimer
        interval: splash.holdMilliseconds
        onTriggered: {
            fade.start()
            hideTimer.start()
        }
    }

    Timer {
        id: hideTimer
        interval: Math.max(1, splash.fadeMilliseconds + 20)
        onTriggered: splash.visible = false
    }

    NumberAnimation {
        id: fade
        target: splash
        property: "opacity"
        to: 0
        duration: splash.fadeMilliseconds
        easing.type: Easing.OutCubic
    }

    KestIdentityPanel {
        anchors.fill: parent
        appVersion: splash.appVersion
        appReleaseDate: splash.appReleaseDate
        showProgress: true
        stage: splash.stage
        progress: splash.progress
    }
}
