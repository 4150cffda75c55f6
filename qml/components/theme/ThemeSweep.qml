import QtQuick

/// The light that crosses a live surface, seen in the band along its edges. Only these few items move; the finish
/// beneath stays as painted.
Item {
    id: sweep

    required property Item owner
    readonly property real position: owner.livePhase * (width + height + 80) - 40
    readonly property real strength: owner.liveAmplitude * Math.min(0.22, 0.08 + 0.14 * owner.light)
    readonly property real corner: Math.max(1, Math.min(owner.cornerRadius, width / 2, height / 2))
    readonly property real headEnd: Math.max(owner.rail, owner.headerHeight)

    Edge { light: sweep; x: sweep.corner; width: sweep.width - 2 * x; height: Math.min(sweep.headEnd, sweep.height) }
    Edge { light: sweep; x: sweep.corner; y: sweep.height - height; width: sweep.width - 2 * x; height: Math.min(sweep.owner.rail, sweep.height) }
    Edge { light: sweep; y: Math.max(sweep.headEnd, sweep.corner); width: sweep.owner.rail; height: sweep.height - sweep.corner - y }
    Edge { light: sweep; x: sweep.width - width; y: Math.max(sweep.headEnd, sweep.corner); width: sweep.owner.rail; height: sweep.height - sweep.corner - y }

    component Edge: Item {
        id: edge

        required property Item light

        clip: true
        visible: width > 0 && height > 0

        Beam {
            light: edge.light
            color: edge.light.owner.liveTint
            opacity: edge.light.strength
            width: Math.max(2, 1.6 * edge.light.owner.thickness)
        }
        Beam {
            light: edge.light
            offset: 9
            opacity: 0.7 * edge.light.strength
            width: Math.max(1, 0.75 * edge.light.owner.thickness)
        }
    }

    // One slanted line from the top of the surface to its bottom, in the coordinates of the edge that shows it.
    component Beam: Rectangle {
        required property Item light
        property real offset: 0

        x: light.position + offset - 0.21 * light.height - parent.x - width / 2
        y: light.height / 2 - parent.y - height / 2
        height: light.height * 1.085
        rotation: 22.782
        antialiasing: true
    }
}
