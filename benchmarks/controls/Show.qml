import QtQuick
import KestQtQuick

/// The operator's window while a song plays: the animated frame, live surfaces and a moving level.
Window {
    id: show

    property bool moving: true

    width: 1280
    height: 820
    color: operatorState.canvasColor

    ThemeFrame { anchors { fill: parent; margins: 6 } }
    Grid {
        anchors.centerIn: parent
        columns: 4
        spacing: 12

        Repeater {
            model: 16
            OperatorPillButton { required property int index; text: "Choice " + index; width: 200; checked: index % 4 === 0 }
        }
        VolumeMeter { id: meter; width: 36; height: 300; active: true }
    }
    Timer {
        interval: 50
        repeat: true
        running: show.moving
        onTriggered: meter.signalPeak = Math.random()
    }
}
