pragma ComponentBehavior: Bound
import QtQuick

/// A title that scrolls when it does not fit: it rests, moves left until its end is well in sight, and jumps back.
Item {
    id: viewport

    required property string title
    required property int pixelSize
    property bool scrolls: true ///< Else it shrinks to fit, and the window has nothing to draw.

    readonly property bool marqueeNeeded: visible && titleText.width > width
    readonly property real distance: titleText.width - width + 60

    function restartMarquee() {
        marquee.stop()
        titleText.x = 0
        if (marqueeNeeded)
            marquee.start()
    }

    clip: true
    onTitleChanged: Qt.callLater(restartMarquee)
    onDistanceChanged: Qt.callLater(restartMarquee)
    onMarqueeNeededChanged: Qt.callLater(restartMarquee)

    ThemeText {
        id: titleText

        width: viewport.scrolls ? undefined : viewport.width
        height: viewport.height
        fontSizeMode: viewport.scrolls ? Text.FixedSize : Text.HorizontalFit
        minimumPixelSize: 10
        text: viewport.title
        color: operatorState.textPrimaryColor
        font { bold: true; pixelSize: viewport.pixelSize }
        verticalAlignment: Text.AlignVCenter
    }
    SequentialAnimation {
        id: marquee

        loops: Animation.Infinite

        PropertyAction { target: titleText; property: "x"; value: 0 }
        PauseAnimation { duration: 1200 }
        NumberAnimation {
            target: titleText
            property: "x"
            from: 0
            to: -viewport.distance
            duration: Math.max(5000, 45 * viewport.distance)
        }
        PauseAnimation { duration: 500 }
    }
}
