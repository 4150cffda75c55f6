pragma ComponentBehavior: Bound
import QtQuick

/// The columns of the workspace: singers and queue with the utility panel below them, playback at the right. Widths follow
/// the stored fractions and never fall below what a column needs; a drag of a splitter is kept when it is let go.
Item {
    id: columns

    property alias singers: singersSlot.data
    property alias queue: queueSlot.data
    property alias playback: playbackSlot.data
    property alias utility: utilitySlot.data
    property real wantedUtilityHeight: 0
    property real leastUtilityHeight: 0
    property real roomyUtilityHeight: 0
    property bool utilityComesFirst: false ///< It holds controls that are of no use when cut off.
    property bool utilityInFront: false ///< It catches clicks above its upper edge.
    property real wantedSingersHeight: 0
    property real singersHeaderWidth: 0
    property real queueHeaderWidth: 0

    readonly property real gap: 10
    readonly property real squeezedPlayback: 460
    /// In a narrow window it gives way, so that the names and times of the rotation stand.
    readonly property real leastPlayback: bounded(0.4 * width, squeezedPlayback, layout.playbackColumnMinWidth)
    readonly property real leastWidth: layout.singerColumnMinWidth + layout.queueColumnMinWidth + squeezedPlayback + 2 * gap
    readonly property real leastSingers: Math.max(layout.singerColumnMinWidth, singersHeaderWidth)
    readonly property real leastQueue: Math.max(layout.queueColumnMinWidth, queueHeaderWidth)
    /// With the headers as wide as their text makes them.
    readonly property real neededWidth: leastSingers + leastQueue + squeezedPlayback + 2 * gap
    readonly property real room: width - 2 * gap - leastPlayback
    readonly property real queueWidth: bounded(operatorState.mainQueueColumnFraction * width, leastQueue, room - leastSingers)
    readonly property real singersWidth: bounded(operatorState.mainSingerColumnFraction * width, leastSingers, room - queueWidth)
    readonly property real spareHeight: height - wantedSingersHeight - layout.grid
    /// The panel takes what its content needs, and no more than its weight gives it or than the rotation can spare.
    readonly property real utilityHeight: operatorState.utilityPanelCollapsed
        ? Math.max(layout.playbackPanelCollapsedHeight, operatorState.interfaceControlHeight)
        : utilityComesFirst ? Math.round(Math.min(wantedUtilityHeight, height / 2))
        : Math.round(spareHeight < roomyUtilityHeight ? leastUtilityHeight
                   : Math.min(wantedUtilityHeight, layout.playbackUtilityWeight * height, spareHeight))

    function bounded(value, least, most) {
        return Math.round(Math.max(least, Math.min(value, most)))
    }

    component Splitter: Rectangle {
        id: splitter

        signal movedBy(real distance)

        width: columns.gap
        color: "transparent"

        Rectangle {
            anchors.centerIn: parent
            width: 2
            height: 48
            radius: 1
            color: drag.containsMouse || drag.pressed ? operatorState.accentColor : operatorState.borderColor
        }
        MouseArea {
            id: drag

            property real start

            anchors.fill: parent
            hoverEnabled: true
            cursorShape: Qt.SplitHCursor
            onPressed: mouse => start = mouse.x
            onPositionChanged: mouse => {
                if (pressed)
                    splitter.movedBy(mouse.x - start)
            }
            onReleased: operatorState.persistShellLayout()
        }
    }

    // Above its neighbours: a singer's menu can be taller than the panel.
    Item { id: singersSlot; z: 1; width: columns.singersWidth; height: columns.height - columns.utilityHeight - layout.grid }
    Splitter {
        id: first

        x: columns.singersWidth
        height: singersSlot.height
        onMovedBy: distance => operatorState.mainSingerColumnFraction = (columns.singersWidth + distance) / columns.width
    }
    Item { id: queueSlot; x: first.x + first.width; width: columns.queueWidth; height: singersSlot.height }
    Item {
        id: utilitySlot

        z: columns.utilityInFront ? 2 : 0
        y: columns.height - columns.utilityHeight
        width: queueSlot.x + queueSlot.width
        height: columns.utilityHeight
    }
    Splitter {
        id: second

        x: queueSlot.x + queueSlot.width
        height: columns.height
        onMovedBy: distance => operatorState.mainQueueColumnFraction = (columns.queueWidth + distance) / columns.width
    }
    Item { id: playbackSlot; x: second.x + second.width; width: columns.width - x; height: columns.height }
}
