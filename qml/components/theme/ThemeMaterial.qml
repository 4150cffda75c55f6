pragma ComponentBehavior: Bound
import QtQuick

/// The physical finish of a themed surface: sheen, trim, bevel, highlight, wear and texture in a band along its edges.
Item {
    id: material

    property string materialLayer: "base"
    property string motionResponse: "responsive"
    property color liveTint: operatorState.accentColor
    property real cornerRadius: 6
    property real rail: Math.max(3, 2 * thickness)
    property real headerHeight: 0
    property bool pressed: false
    property bool drawTrim: true
    property bool cacheLayer: false
    readonly property real thickness: KestThemeLibrary.finish.thickness
    readonly property color trim: KestThemeLibrary.finish.trim
    readonly property bool explicitTrim: KestThemeLibrary.finish.explicitTrim
    readonly property real shading: KestThemeLibrary.finish.shading
    readonly property real light: KestThemeLibrary.finish.light
    readonly property real reflectivity: KestThemeLibrary.finish.reflectivity
    readonly property real roughness: KestThemeLibrary.finish.roughness
    readonly property real wear: KestThemeLibrary.finish.wear
    readonly property real highlight: KestThemeLibrary.finish.highlight
    readonly property real bevel: KestThemeLibrary.finish.bevel
    readonly property real highlightHeight: KestThemeLibrary.finish.highlightHeight
    readonly property real targetLayerDepth: materialLayer === "active" ? 1 : materialLayer === "raised" ? 0.52 : 0
    property real layerDepth: targetLayerDepth
    readonly property bool liveMotion: motionResponse === "live" && materialLayer === "active"
    property real liveAmplitude: liveMotion ? 1 : 0
    property real livePhase: 0
    readonly property real layerLift: 0.86 + (1.28 - 0.86) * layerDepth
    readonly property real layerTrimLift: 0.82 + (1.22 - 0.82) * layerDepth
    readonly property real layerHighlightLift: 0.76 + (1.35 - 0.76) * layerDepth
    readonly property real shine: Math.min(0.65, shading * light * (0.2 + reflectivity * (1 - roughness)) * layerLift)
    readonly property string resolvedTexture: finish.item ? finish.item.texture.resolvedTexture : "none"
    readonly property real textureStrength: finish.item ? finish.item.texture.strength : 0
    readonly property real textureContrast: finish.item ? finish.item.texture.contrast : 0

    readonly property real trimAlpha: !drawTrim ? 0 : explicitTrim ? 0.85 : Math.min(0.8, shading * 0.55 * layerTrimLift)
    readonly property real bevelAlpha: Math.min(0.65, highlight * light * layerHighlightLift)

    function repaint() { if (finish.item) finish.item.repaint() }

    // Without a graphics card a layer is drawn anew with every frame, which costs more than the two still pictures in it.
    layer.enabled: cacheLayer && visible && width > 0 && height > 0 && GraphicsInfo.api !== GraphicsInfo.Software
    layer.smooth: false

    Behavior on layerDepth {
        enabled: material.motionResponse !== "static"
        NumberAnimation { duration: 170; easing.type: Easing.OutCubic }
    }
    Behavior on liveAmplitude {
        enabled: material.motionResponse !== "static"
        NumberAnimation { duration: 220; easing.type: Easing.InOutSine }
    }
    // In steps of a timer: an animation has the whole window drawn at the screen's rate, for a light that is barely seen.
    Timer {
        id: liveSweep

        readonly property int cycle: 2600

        interval: 70
        repeat: true
        running: material.liveMotion && material.visible && material.width > 0 && material.height > 0
        onTriggered: material.livePhase = Date.now() % cycle / cycle
        onRunningChanged: material.livePhase = 0
    }

    // Painted once the surface has been in sight: a window with many panes opens with most of them hidden.
    Loader {
        id: finish

        property bool wanted: false

        function look() { wanted = wanted || material.visible }

        anchors.fill: parent
        active: wanted
        sourceComponent: MaterialFinish { owner: material }
        Component.onCompleted: Qt.callLater(look)
    }
    onVisibleChanged: finish.look()
}
