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
    color: "#14181f"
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

    Rectangle {
        anchors.fill: parent
        border.color: "#2b3442"
        gradient: Gradient {
            GradientStop { position: 0; color: "#1c2330" }
            GradientStop { position: 1; color: "#10141b" }
        }
    }

    Column {
        anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; margins: 40 }
        spacing: 10

        Text {
            text: "Kest Karaoke"
            color: "#f4f7fb"
            font { pixelSize: 38; weight: Font.DemiBold }
        }
        Text {
            text: qsTr("Version %1  ·  %2").arg(splash.appVersion).arg(splash.appReleaseDate)
            color: "#9fb0c6"
            font.pixelSize: 15
        }
        Item { width: 1; height: 18 }
        Rectangle {
            width: parent.width
            height: 6
            radius: 3
            color: "#2b3442"

            Rectangle {
                width: parent.width * Math.max(0, Math.min(1, splash.progress))
                height: parent.height
                radius: 3
                color: "#3f8cff"
                Behavior on width { NumberAnimation { duration: splash.animationMode === "off" ? 0 : 160 } }
            }
        }
        Text {
            width: parent.width
            text: splash.stage
            color: "#c9d5e5"
            elide: Text.ElideRight
            font.pixelSize: 14
        }
    }
}
