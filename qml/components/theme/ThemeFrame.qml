pragma ComponentBehavior: Bound
import QtQuick

/// The decorative frame around the operator window under four themes, and how far the content stays clear of it.
Item {
    id: frame

    readonly property bool fifties: operatorState.themeBasePreset === "fifties"
    readonly property bool lcars: operatorState.themeBasePreset === "lcars"
    readonly property bool knightRider: operatorState.themeBasePreset === "knightRider"
                                        || operatorState.themeBasePreset === "knightRiderSteel"
    readonly property var geometry: KestThemeLibrary.definition.geometry || {}
    readonly property var metrics: KestThemeLibrary.metricOverrides.ThemeFrame || {}
    readonly property var frameColors: operatorState.themePreset === "custom" ? operatorState.customSkinColors : KestThemeLibrary.activeSkin
    readonly property real railWidth: lcars ? bounded("railWidth", 30, 16, 48)
                                    : fifties ? bounded("railWidth", 18, 12, 28)
                                    : knightRider ? bounded("railWidth", 34, 18, 44) : 0
    readonly property real rightInset: fifties || knightRider ? railWidth : 0
    readonly property real verticalInset: fifties ? railWidth : lcars ? 14 : knightRider ? Math.max(10, 0.58 * railWidth) : 0
    readonly property real animationSpeed: lcars || knightRider ? bounded("animationSpeed", knightRider ? 0.22 : 0.12, 0, 1.5) : 0
    property real animationPhase: 0
    readonly property real scannerSweepPosition: animationSpeed <= 0 ? 0.5
                                               : animationPhase <= 0.5 ? 2 * animationPhase : 2 - 2 * animationPhase

    function metric(key, fallback) { return KestThemeLibrary.frameMetric(key, fallback) }
    function bounded(key, fallback, least, most) { return Math.max(least, Math.min(most, metric(key, fallback))) }

    visible: lcars || fifties || knightRider

    NumberAnimation {
        id: frameMotion

        target: frame
        property: "animationPhase"
        from: 0
        to: 1
        duration: Math.max(9000, 7200 / Math.max(0.08, frame.animationSpeed))
        loops: Animation.Infinite
        running: (frame.knightRider || frame.lcars) && frame.visible && frame.animationSpeed > 0 && frame.width > 0 && frame.height > 0
        onDurationChanged: if (running) restart() // or a new speed would wait for the end of the cycle
        onStopped: frame.animationPhase = 0
    }

    // The picture stands still; what moves are small items above it, so no window-sized canvas is painted in every frame.
    Loader {
        anchors.fill: parent
        active: frame.visible && frame.width >= 100 && frame.height >= 100
        sourceComponent: frame.fifties ? fiftiesGlass : frame.knightRider ? scannerGlass : lcarsGlass
    }
    ThemeMaterial {
        anchors.fill: parent
        materialLayer: "base"
        rail: frame.railWidth
        cornerRadius: frame.fifties || frame.knightRider ? frame.metric("elbowRadius", 30) : 0
        cacheLayer: true
    }

    Component { id: fiftiesGlass; FiftiesBezel { owner: frame } }
    Component { id: scannerGlass; ScannerBands { owner: frame } }
    Component { id: lcarsGlass; LcarsElbows { owner: frame } }
}
