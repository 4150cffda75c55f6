pragma ComponentBehavior: Bound
import QtQuick
import "MusicRules.js" as Rules

/// A title that scrolls when it does not fit: it rests, moves left until its end is well in sight, and jumps back.
Item {
    id: viewport

    required property string title
    required property int pixelSize
    property bool scrolls: true ///< Else it shrinks to fit, and the window has nothing to draw.

    readonly property bool marqueeNeeded: visible && titleText.width > width
    readonly property real distance: titleText.width - width + 60
    property int elapsed: 0 ///< In milliseconds, since the title or its room last changed.

    clip: true
    onTitleChanged: elapsed = 0
    onDistanceChanged: elapsed = 0
    onMarqueeNeededChanged: elapsed = 0

    ThemeText {
        id: titleText

        x: viewport.marqueeNeeded ? -Rules.titleOffset(viewport.elapsed, viewport.distance) : 0
        width: viewport.scrolls ? undefined : viewport.width
        height: viewport.height
        fontSizeMode: viewport.scrolls ? Text.FixedSize : Text.HorizontalFit
        minimumPixelSize: 10
        text: viewport.title
        color: operatorState.textPrimaryColor
        font { bold: true; pixelSize: viewport.pixelSize }
        verticalAlignment: Text.AlignVCenter
    }
    // A pixel a step: an animation has the whole window drawn at the screen's rate, for a title that moves this slowly.
    Timer {
        interval: 45
        repeat: true
        running: viewport.marqueeNeeded
        onTriggered: viewport.elapsed += interval
    }
}
