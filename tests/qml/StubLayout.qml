import QtQuick

QtObject {
    readonly property int standardDialogMinWidth: 960
    readonly property real higFocusedTaskDialogTextEmWidth: 44
    readonly property real higComfortableDialogTextEmWidth: 52
    readonly property real higDataDialogTextEmWidth: 64
    readonly property real grid: 8
    readonly property real playbackPanelCollapsedHeight: 38
    readonly property real operatorMediaFrameCornerRadius: 10
    readonly property real equalizerCompactHeightThreshold: 220
    readonly property real equalizerMeterSpacing: 2
    readonly property real equalizerMeterVerticalSpacing: 5
    readonly property real equalizerHeaderMinimumHeight: 24
    readonly property real equalizerCompactHeaderMinimumHeight: 20
    readonly property real equalizerHeatmapPadding: 10
    readonly property int audienceWindowedFallbackWidth: 900
    readonly property int audienceWindowedFallbackHeight: 600
    readonly property int audienceWindowMinWidth: 320
    readonly property int audienceWindowMinHeight: 180
    readonly property real audienceContentPadding: 48
    readonly property real audienceUpNextHeight: 72
    readonly property real audienceUpNextHorizontalPadding: 32
}
