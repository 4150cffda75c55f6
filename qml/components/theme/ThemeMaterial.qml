import QtQuick
import "KestCanvasPaths.js" as KestCanvasPaths
import "ThemePatterns.js" as ThemePatterns

/// The physical finish of a themed surface: sheen, trim, bevel, highlight, wear and texture in a band along its edges.
Item {
    id: material

    property string materialLayer: "base"
    property string motionResponse: "responsive"
    property color liveTint: operatorState.accentColor
    property real cornerRadius: 6
    property real rail: Math.max(3, 2 * operatorState.chromeThickness)
    property real headerHeight: 0
    property bool pressed: false
    property bool drawTrim: true
    property bool cacheLayer: false
    readonly property real thickness: operatorState.chromeThickness
    readonly property color trim: operatorState.chromeTrimColor
    readonly property bool explicitTrim: operatorState.chromeTrim !== "automatic"
    readonly property real shading: operatorState.chromeShading
    readonly property real light: unitEffect("light", "intensity", 0.32)
    readonly property real reflectivity: unitEffect("material", "reflectivity", 0)
    readonly property real roughness: unitEffect("material", "roughness", 1)
    readonly property real wear: unitEffect("material", "edgeWear", 0)
    readonly property real highlight: unitEffect("highlight", "opacity", 0)
    readonly property real bevel: KestThemeLibrary.effect("bevel", "outer", 0)
    readonly property real highlightHeight: KestThemeLibrary.effect("highlight", "height", 4)
    readonly property real targetLayerDepth: materialLayer === "active" ? 1 : materialLayer === "raised" ? 0.52 : 0
    property real layerDepth: targetLayerDepth
    readonly property bool liveMotion: motionResponse === "live" && materialLayer === "active"
    property real liveAmplitude: liveMotion ? 1 : 0
    property real livePhase: 0
    readonly property real layerLift: 0.86 + (1.28 - 0.86) * layerDepth
    readonly property real layerTrimLift: 0.82 + (1.22 - 0.82) * layerDepth
    readonly property real layerHighlightLift: 0.76 + (1.35 - 0.76) * layerDepth
    readonly property real shine: Math.min(0.65, shading * light * (0.2 + reflectivity * (1 - roughness)) * layerLift)
    readonly property alias resolvedTexture: textureFinish.resolvedTexture
    readonly property alias textureStrength: textureFinish.strength
    readonly property alias textureContrast: textureFinish.contrast

    readonly property real trimAlpha: !drawTrim ? 0 : explicitTrim ? 0.85 : Math.min(0.8, shading * 0.55 * layerTrimLift)
    readonly property real bevelAlpha: Math.min(0.65, highlight * light * layerHighlightLift)

    function unitEffect(group, key, fallback) {
        return Math.max(0, Math.min(1, KestThemeLibrary.effect(group, key, fallback)))
    }
    function repaint() { finish.requestPaint() }

    // What the still picture depends on; the moving light lies above it as items of its own.
    onCornerRadiusChanged: repaint()
    onRailChanged: repaint()
    onHeaderHeightChanged: repaint()
    onPressedChanged: repaint()
    onThicknessChanged: repaint()
    onTrimChanged: repaint()
    onTrimAlphaChanged: repaint()
    onShineChanged: repaint()
    onRoughnessChanged: repaint()
    onWearChanged: repaint()
    onHighlightChanged: repaint()
    onBevelAlphaChanged: repaint()
    onBevelChanged: repaint()
    onHighlightHeightChanged: repaint()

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
    NumberAnimation {
        id: liveSweep

        target: material
        property: "livePhase"
        from: 0
        to: 1
        duration: 2600
        loops: Animation.Infinite
        running: material.liveMotion && material.visible && material.width > 0 && material.height > 0
        onStopped: material.livePhase = 0
    }

    Canvas {
        id: finish

        anchors.fill: parent
        visible: material.shine > 0 || material.trimAlpha > 0 || material.bevelAlpha > 0 || material.wear > 0
        onWidthChanged: requestPaint()
        onHeightChanged: requestPaint()
        onVisibleChanged: if (visible) requestPaint()

        onPaint: {
            const ctx = getContext("2d")
            ctx.reset()
            if (width <= 0 || height <= 0)
                return
            paintSheen(ctx)
            paintEdges(ctx)
            if (material.wear > 0)
                paintWear(ctx)
            ThemePatterns.trim(ctx, width, height, material.cornerRadius, material.rail, material.headerHeight)
        }

        function outline(ctx, inset) {
            KestCanvasPaths.roundedRectPath(ctx, inset, inset, Math.max(0, width - 2 * inset), Math.max(0, height - 2 * inset),
                                            material.cornerRadius - inset)
        }
        function paintSheen(ctx) {
            const sheen = ctx.createLinearGradient(0, 0, 0, Math.max(1, height))
            sheen.addColorStop(0, material.pressed ? "#000000" : "#FFFFFF")
            sheen.addColorStop(0.4 + 0.2 * material.roughness, "#808080")
            sheen.addColorStop(1, material.pressed ? "#FFFFFF" : "#000000")
            ctx.globalAlpha = material.shine
            ctx.fillStyle = sheen
            ctx.fillRect(0, 0, width, height)
        }
        function paintEdges(ctx) {
            if (material.trimAlpha > 0) {
                ctx.globalAlpha = material.trimAlpha
                ctx.strokeStyle = material.trim
                ctx.lineWidth = material.thickness
                outline(ctx, material.thickness / 2)
                ctx.stroke()
            }
            ctx.globalAlpha = material.bevelAlpha
            ctx.strokeStyle = material.pressed ? "#000000" : "#FFFFFF"
            ctx.lineWidth = Math.max(1, Math.min(material.thickness, material.bevel))
            outline(ctx, material.thickness + 1)
            ctx.stroke()
            ctx.globalAlpha = material.shine * material.highlight
            ctx.fillStyle = "#FFFFFF"
            ctx.fillRect(2, 2, width - 4, material.highlightHeight)
        }
        function paintWear(ctx) {
            ctx.globalAlpha = Math.min(0.7, material.wear)
            for (let x = 7; x < width; x += 19) {
                ctx.fillStyle = x % 3 !== 0 ? "#FFFFFF" : "#000000"
                ctx.fillRect(x, 1 + x % 5, 3 + x % 7, 1)
                ctx.fillRect(width - x, height - 3 - x % 3, 4, 1)
            }
        }
    }

    ThemeTexture {
        id: textureFinish

        anchors.fill: parent
        cornerRadius: material.cornerRadius
        rail: material.rail
        headerHeight: material.headerHeight
        strengthMultiplier: material.layerLift
        contrastMultiplier: material.materialLayer === "active" ? 1.18 : material.materialLayer === "raised" ? 1.05 : 0.9
    }

    Loader {
        anchors.fill: parent
        active: material.liveAmplitude > 0
        sourceComponent: ThemeSweep { owner: material }
    }
}
