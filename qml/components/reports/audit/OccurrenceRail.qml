pragma ComponentBehavior: Bound
import QtQuick
import "AuditTexts.js" as AuditTexts

/// The log's scroll bar, and a map of where the search matches.
Rectangle {
    id: rail

    required property color accent
    required property real offset
    required property real range ///< the largest offset
    required property int rowCount
    required property var matches
    required property int activeRow
    readonly property int band: 18
    readonly property int markerTravel: height - band

    signal scrollRequested(real y)
    signal jumpRequested(int row)

    objectName: "occurrenceRail"
    radius: 10
    color: operatorState.surfaceColor
    border.color: operatorState.borderColor
    Accessible.role: Accessible.ScrollBar
    Accessible.name: "Session report scrollbar"

    component Marker: Rectangle {
        required property int place

        x: 3
        y: place + (rail.band - height) / 2
        width: rail.width - 6
        radius: 5
    }

    Rectangle {
        id: logScrollThumb

        readonly property real thumbRatio: rail.range > 0 ? rail.height / (rail.height + rail.range) : 1
        readonly property real travel: Math.max(1, rail.height - height)

        x: 5
        y: rail.range > 0 ? Math.round((rail.height - height) * rail.offset / rail.range) : 0
        width: rail.width - 10
        height: Math.min(rail.height, Math.max(48, Math.round(rail.height * thumbRatio)))
        radius: 8
        color: operatorState.selectionColor
        opacity: rail.range > 0 ? 0.72 : 0.28
    }
    Repeater {
        model: AuditTexts.markerPlaces(rail.matches, rail.rowCount, rail.markerTravel)

        Marker {
            required property int modelData

            place: modelData
            height: 11
            color: rail.accent
            opacity: 0.88
        }
    }
    Marker {
        visible: rail.activeRow >= 0
        place: AuditTexts.markerY(rail.activeRow, rail.rowCount, rail.markerTravel)
        height: 14
        color: operatorState.textPrimaryColor
    }
    // One area for all three, so that the thumb can be dragged although markers lie on it.
    MouseArea {
        property real pressY: 0
        property real pressContentY: 0
        property bool holdsThumb: false
        property bool dragged: false
        readonly property bool overThumb: mouseY >= logScrollThumb.y && mouseY < logScrollThumb.y + logScrollThumb.height

        anchors.fill: parent
        hoverEnabled: true
        cursorShape: overThumb ? Qt.SizeVerCursor : Qt.PointingHandCursor
        onPressed: mouse => {
            pressY = mouse.y
            pressContentY = rail.offset
            holdsThumb = overThumb
            dragged = false
        }
        onPositionChanged: mouse => {
            dragged = pressed && holdsThumb && (dragged || Math.abs(mouse.y - pressY) > 2)
            if (dragged)
                rail.scrollRequested(pressContentY + (mouse.y - pressY) / logScrollThumb.travel * rail.range)
        }
        onClicked: mouse => {
            if (dragged)
                return
            const row = AuditTexts.matchAt(mouse.y - rail.band / 2, rail.band / 2, rail.matches, rail.rowCount, rail.markerTravel)
            if (row >= 0)
                rail.jumpRequested(row)
            else if (!holdsThumb)
                rail.scrollRequested(rail.range * mouse.y / Math.max(1, rail.height))
        }
    }
}
