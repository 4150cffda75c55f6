import QtQuick
import QtQuick.Controls.Basic

/// The buttons of the shown set in reading order. A delegate stays at its place while names change or move, and reads
/// `names[index]`.
GridView {
    id: grid

    property list<string> names: []
    readonly property int columns: Math.max(1, Math.floor(width / layout.soundboardTileMinWidth))

    function follow() {
        const now = [...operatorState.soundboard.clips]
        if (now.length === names.length && now.every((name, at) => name === names[at]))
            return
        names = now
        if (places.count > now.length)
            places.remove(now.length, places.count - now.length)
        while (places.count < now.length)
            places.append({ place: places.count })
    }

    model: ListModel { id: places }
    currentIndex: -1
    cellWidth: Math.max(layout.soundboardTileMinWidth, Math.min(layout.soundboardTileMaxWidth, width / columns))
    cellHeight: layout.soundboardTileMinHeight + layout.grid
    cacheBuffer: Math.max(240, 2 * height)
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    ScrollBar.vertical: ScrollBar { policy: grid.contentHeight - layout.grid > grid.height ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }

    Component.onCompleted: follow()

    Connections {
        target: operatorState.soundboard
        function onChanged() { grid.follow() }
    }
}
