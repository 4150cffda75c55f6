#pragma once
#include <QObject>

namespace kest::qtquick {

/// The fixed measures of the user interface: lengths in device-independent pixels, weights as relative shares.
class KestQtQuickLayoutModel : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PROPERTY(qreal standardDialogWindowScale MEMBER standardDialogWindowScale CONSTANT)
    Q_PROPERTY(int standardDialogMinWidth MEMBER standardDialogMinWidth CONSTANT)
    Q_PROPERTY(int standardDialogMinHeight MEMBER standardDialogMinHeight CONSTANT)
    Q_PROPERTY(qreal higMacDefaultTextPointSize MEMBER higMacDefaultTextPointSize CONSTANT)
    Q_PROPERTY(qreal higMacMinimumTextPointSize MEMBER higMacMinimumTextPointSize CONSTANT)
    Q_PROPERTY(qreal higMacDefaultControlSize MEMBER higMacDefaultControlSize CONSTANT)
    Q_PROPERTY(qreal higMacMinimumControlSize MEMBER higMacMinimumControlSize CONSTANT)
    Q_PROPERTY(qreal higFocusedTaskDialogTextEmWidth MEMBER higFocusedTaskDialogTextEmWidth CONSTANT)
    Q_PROPERTY(qreal higComfortableDialogTextEmWidth MEMBER higComfortableDialogTextEmWidth CONSTANT)
    Q_PROPERTY(qreal higDataDialogTextEmWidth MEMBER higDataDialogTextEmWidth CONSTANT)
    Q_PROPERTY(int operatorMinWidth MEMBER operatorMinWidth CONSTANT)
    Q_PROPERTY(int operatorMinHeight MEMBER operatorMinHeight CONSTANT)
    Q_PROPERTY(int defaultWidth MEMBER defaultWidth CONSTANT)
    Q_PROPERTY(int defaultHeight MEMBER defaultHeight CONSTANT)
    Q_PROPERTY(int audienceWindowMinWidth MEMBER audienceWindowMinWidth CONSTANT)
    Q_PROPERTY(int audienceWindowMinHeight MEMBER audienceWindowMinHeight CONSTANT)
    Q_PROPERTY(int audienceWindowedFallbackWidth MEMBER audienceWindowedFallbackWidth CONSTANT)
    Q_PROPERTY(int audienceWindowedFallbackHeight MEMBER audienceWindowedFallbackHeight CONSTANT)
    Q_PROPERTY(qreal grid MEMBER grid CONSTANT)
    Q_PROPERTY(qreal columnPadding MEMBER columnPadding CONSTANT)
    Q_PROPERTY(qreal compactPadding MEMBER compactPadding CONSTANT)
    Q_PROPERTY(qreal topTransportGapBefore MEMBER topTransportGapBefore CONSTANT)
    Q_PROPERTY(qreal topTransportCardHeight MEMBER topTransportCardHeight CONSTANT)
    Q_PROPERTY(qreal nativeMenuBarHeight MEMBER nativeMenuBarHeight CONSTANT)
    Q_PROPERTY(qreal workspaceGapBefore MEMBER workspaceGapBefore CONSTANT)
    Q_PROPERTY(qreal workspaceDividerThickness MEMBER workspaceDividerThickness CONSTANT)
    Q_PROPERTY(qreal bottomStatusStripHeight MEMBER bottomStatusStripHeight CONSTANT)
    Q_PROPERTY(qreal remoteFooterMinimumHeight MEMBER remoteFooterMinimumHeight CONSTANT)
    Q_PROPERTY(qreal audienceContentPadding MEMBER audienceContentPadding CONSTANT)
    Q_PROPERTY(qreal audienceTitleHeight MEMBER audienceTitleHeight CONSTANT)
    Q_PROPERTY(qreal audienceSongHeight MEMBER audienceSongHeight CONSTANT)
    Q_PROPERTY(qreal audienceUpNextHeight MEMBER audienceUpNextHeight CONSTANT)
    Q_PROPERTY(qreal audienceUpNextHorizontalPadding MEMBER audienceUpNextHorizontalPadding CONSTANT)
    Q_PROPERTY(qreal singerColumnMinWidth MEMBER singerColumnMinWidth CONSTANT)
    Q_PROPERTY(qreal singerColumnDefaultWidth MEMBER singerColumnDefaultWidth CONSTANT)
    Q_PROPERTY(qreal singerColumnMaxWidth MEMBER singerColumnMaxWidth CONSTANT)
    Q_PROPERTY(qreal queueColumnMinWidth MEMBER queueColumnMinWidth CONSTANT)
    Q_PROPERTY(qreal queueColumnWeight MEMBER queueColumnWeight CONSTANT)
    Q_PROPERTY(qreal playbackColumnMinWidth MEMBER playbackColumnMinWidth CONSTANT)
    Q_PROPERTY(qreal playbackColumnWeight MEMBER playbackColumnWeight CONSTANT)
    Q_PROPERTY(qreal playbackKaraokeWeight MEMBER playbackKaraokeWeight CONSTANT)
    Q_PROPERTY(qreal playbackFillerWeight MEMBER playbackFillerWeight CONSTANT)
    Q_PROPERTY(qreal playbackUtilityWeight MEMBER playbackUtilityWeight CONSTANT)
    Q_PROPERTY(qreal playbackPanelCollapsedHeight MEMBER playbackPanelCollapsedHeight CONSTANT)
    Q_PROPERTY(qreal playbackKaraokeMinHeight MEMBER playbackKaraokeMinHeight CONSTANT)
    Q_PROPERTY(qreal playbackFillerMinHeight MEMBER playbackFillerMinHeight CONSTANT)
    Q_PROPERTY(qreal playbackUtilityMinHeight MEMBER playbackUtilityMinHeight CONSTANT)
    Q_PROPERTY(qreal compactUtilitySwitcherWidth MEMBER compactUtilitySwitcherWidth CONSTANT)
    Q_PROPERTY(qreal fillerPanelTopPadding MEMBER fillerPanelTopPadding CONSTANT)
    Q_PROPERTY(qreal fillerPanelBottomPadding MEMBER fillerPanelBottomPadding CONSTANT)
    Q_PROPERTY(qreal fillerMiniDeckSpacing MEMBER fillerMiniDeckSpacing CONSTANT)
    Q_PROPERTY(qreal fillerTransportHeight MEMBER fillerTransportHeight CONSTANT)
    Q_PROPERTY(qreal fillerTransportLaneGap MEMBER fillerTransportLaneGap CONSTANT)
    Q_PROPERTY(qreal fillerDeckCardHorizontalPadding MEMBER fillerDeckCardHorizontalPadding CONSTANT)
    Q_PROPERTY(qreal fillerDeckCardVerticalPadding MEMBER fillerDeckCardVerticalPadding CONSTANT)
    Q_PROPERTY(qreal fillerDeckProgressHeight MEMBER fillerDeckProgressHeight CONSTANT)
    Q_PROPERTY(qreal fillerDeckMeterHeight MEMBER fillerDeckMeterHeight CONSTANT)
    Q_PROPERTY(qreal fillerRailCollapsedWidth MEMBER fillerRailCollapsedWidth CONSTANT)
    Q_PROPERTY(qreal fillerRailExpandedWidth MEMBER fillerRailExpandedWidth CONSTANT)
    Q_PROPERTY(qreal fillerRailPlaylistWidth MEMBER fillerRailPlaylistWidth CONSTANT)
    Q_PROPERTY(qreal fillerDialogMinWidth MEMBER fillerDialogMinWidth CONSTANT)
    Q_PROPERTY(qreal fillerDialogMinHeight MEMBER fillerDialogMinHeight CONSTANT)
    Q_PROPERTY(qreal fillerDialogRailCollapsedWidth MEMBER fillerDialogRailCollapsedWidth CONSTANT)
    Q_PROPERTY(qreal fillerDialogRailExpandedWidth MEMBER fillerDialogRailExpandedWidth CONSTANT)
    Q_PROPERTY(qreal fillerDialogRailPadding MEMBER fillerDialogRailPadding CONSTANT)
    Q_PROPERTY(qreal fillerDialogDeckSpacing MEMBER fillerDialogDeckSpacing CONSTANT)
    Q_PROPERTY(qreal fillerDialogDeckCardSpacing MEMBER fillerDialogDeckCardSpacing CONSTANT)
    Q_PROPERTY(qreal fillerDialogDeckProgressHeight MEMBER fillerDialogDeckProgressHeight CONSTANT)
    Q_PROPERTY(qreal fillerDialogPlaylistMinHeight MEMBER fillerDialogPlaylistMinHeight CONSTANT)
    Q_PROPERTY(qreal soundboardTileMinWidth MEMBER soundboardTileMinWidth CONSTANT)
    Q_PROPERTY(qreal soundboardTileMaxWidth MEMBER soundboardTileMaxWidth CONSTANT)
    Q_PROPERTY(qreal soundboardTileMinHeight MEMBER soundboardTileMinHeight CONSTANT)
    Q_PROPERTY(qreal soundboardTileIconHeight MEMBER soundboardTileIconHeight CONSTANT)
    Q_PROPERTY(qreal operatorMediaFrameCornerRadius MEMBER operatorMediaFrameCornerRadius CONSTANT)
    Q_PROPERTY(qreal equalizerCompactHeightThreshold MEMBER equalizerCompactHeightThreshold CONSTANT)
    Q_PROPERTY(qreal equalizerMeterSpacing MEMBER equalizerMeterSpacing CONSTANT)
    Q_PROPERTY(qreal equalizerMeterVerticalSpacing MEMBER equalizerMeterVerticalSpacing CONSTANT)
    Q_PROPERTY(qreal equalizerControlSpacing MEMBER equalizerControlSpacing CONSTANT)
    Q_PROPERTY(qreal equalizerCompactControlSpacing MEMBER equalizerCompactControlSpacing CONSTANT)
    Q_PROPERTY(qreal equalizerHeaderMinimumHeight MEMBER equalizerHeaderMinimumHeight CONSTANT)
    Q_PROPERTY(qreal equalizerCompactHeaderMinimumHeight MEMBER equalizerCompactHeaderMinimumHeight CONSTANT)
    Q_PROPERTY(qreal equalizerControlsMinimumHeight MEMBER equalizerControlsMinimumHeight CONSTANT)
    Q_PROPERTY(qreal equalizerCompactControlsMinimumHeight MEMBER equalizerCompactControlsMinimumHeight CONSTANT)
    Q_PROPERTY(qreal equalizerHeatmapPadding MEMBER equalizerHeatmapPadding CONSTANT)
    Q_PROPERTY(qreal equalizerHeatmapSpacing MEMBER equalizerHeatmapSpacing CONSTANT)
    Q_PROPERTY(qreal equalizerHeatmapCellAspectRatio MEMBER equalizerHeatmapCellAspectRatio CONSTANT)
    Q_PROPERTY(int equalizerHeatmapRows MEMBER equalizerHeatmapRows CONSTANT)
    Q_PROPERTY(qreal equalizerInactiveHeatmapOpacity MEMBER equalizerInactiveHeatmapOpacity CONSTANT)
    Q_PROPERTY(qreal equalizerActiveHeatmapOpacity MEMBER equalizerActiveHeatmapOpacity CONSTANT)
    // clang-format on

public:
    /// Lays a dialog window over the usable area of its screen, with a margin.
    Q_INVOKABLE void fitDialogToScreen(QObject *dialog) const;

    static constexpr qreal standardDialogWindowScale = 0.82;
    static constexpr int standardDialogMinWidth = 960;
    static constexpr int standardDialogMinHeight = 560;
    static constexpr qreal higMacDefaultTextPointSize = 13;
    static constexpr qreal higMacMinimumTextPointSize = 10;
    static constexpr qreal higMacDefaultControlSize = 28;
    static constexpr qreal higMacMinimumControlSize = 20;
    static constexpr qreal higFocusedTaskDialogTextEmWidth = 44;
    static constexpr qreal higComfortableDialogTextEmWidth = 52;
    static constexpr qreal higDataDialogTextEmWidth = 64;
    static constexpr int operatorMinWidth = 1180;
    static constexpr int operatorMinHeight = 720;
    static constexpr int defaultWidth = 1280;
    static constexpr int defaultHeight = 820;
    static constexpr int audienceWindowMinWidth = 320;
    static constexpr int audienceWindowMinHeight = 180;
    static constexpr int audienceWindowedFallbackWidth = 900;
    static constexpr int audienceWindowedFallbackHeight = 600;
    static constexpr qreal grid = 8;
    static constexpr qreal columnPadding = 10;
    static constexpr qreal compactPadding = 6;
    static constexpr qreal topTransportGapBefore = 6;
    static constexpr qreal topTransportCardHeight = 58;
    static constexpr qreal nativeMenuBarHeight = 26;
    static constexpr qreal workspaceGapBefore = 3;
    static constexpr qreal workspaceDividerThickness = 2;
    static constexpr qreal bottomStatusStripHeight = 37;
    static constexpr qreal remoteFooterMinimumHeight = 44;
    static constexpr qreal audienceContentPadding = 48;
    static constexpr qreal audienceTitleHeight = 96;
    static constexpr qreal audienceSongHeight = 72;
    static constexpr qreal audienceUpNextHeight = 72;
    static constexpr qreal audienceUpNextHorizontalPadding = 32;
    static constexpr qreal singerColumnMinWidth = 230;
    static constexpr qreal singerColumnDefaultWidth = 280;
    static constexpr qreal singerColumnMaxWidth = 360;
    static constexpr qreal queueColumnMinWidth = 200;
    static constexpr qreal queueColumnWeight = 250;
    static constexpr qreal playbackColumnMinWidth = 620;
    static constexpr qreal playbackColumnWeight = 550;
    static constexpr qreal playbackKaraokeWeight = 0.38;
    static constexpr qreal playbackFillerWeight = 0.24;
    static constexpr qreal playbackUtilityWeight = 0.38;
    static constexpr qreal playbackPanelCollapsedHeight = 38;
    static constexpr qreal playbackKaraokeMinHeight = 190;
    static constexpr qreal playbackFillerMinHeight = 138;
    static constexpr qreal playbackUtilityMinHeight = 150;
    static constexpr qreal compactUtilitySwitcherWidth = 190;
    static constexpr qreal fillerPanelTopPadding = 8;
    static constexpr qreal fillerPanelBottomPadding = 8;
    static constexpr qreal fillerMiniDeckSpacing = 8;
    static constexpr qreal fillerTransportHeight = 36;
    static constexpr qreal fillerTransportLaneGap = 8;
    static constexpr qreal fillerDeckCardHorizontalPadding = 8;
    static constexpr qreal fillerDeckCardVerticalPadding = 7;
    static constexpr qreal fillerDeckProgressHeight = 6;
    static constexpr qreal fillerDeckMeterHeight = 28;
    static constexpr qreal fillerRailCollapsedWidth = 34;
    static constexpr qreal fillerRailExpandedWidth = 172;
    static constexpr qreal fillerRailPlaylistWidth = 150;
    static constexpr qreal fillerDialogMinWidth = 960;
    static constexpr qreal fillerDialogMinHeight = 560;
    static constexpr qreal fillerDialogRailCollapsedWidth = 40;
    static constexpr qreal fillerDialogRailExpandedWidth = 240;
    static constexpr qreal fillerDialogRailPadding = 10;
    static constexpr qreal fillerDialogDeckSpacing = 12;
    static constexpr qreal fillerDialogDeckCardSpacing = 6;
    static constexpr qreal fillerDialogDeckProgressHeight = 6;
    static constexpr qreal fillerDialogPlaylistMinHeight = 170;
    static constexpr qreal soundboardTileMinWidth = 104;
    static constexpr qreal soundboardTileMaxWidth = 150;
    static constexpr qreal soundboardTileMinHeight = 58;
    static constexpr qreal soundboardTileIconHeight = 22;
    static constexpr qreal operatorMediaFrameCornerRadius = 10;
    static constexpr qreal equalizerCompactHeightThreshold = 220;
    static constexpr qreal equalizerMeterSpacing = 2;
    static constexpr qreal equalizerMeterVerticalSpacing = 5;
    static constexpr qreal equalizerControlSpacing = 10;
    static constexpr qreal equalizerCompactControlSpacing = 6;
    static constexpr qreal equalizerHeaderMinimumHeight = 24;
    static constexpr qreal equalizerCompactHeaderMinimumHeight = 20;
    static constexpr qreal equalizerControlsMinimumHeight = 52;
    static constexpr qreal equalizerCompactControlsMinimumHeight = 42;
    static constexpr qreal equalizerHeatmapPadding = 10;
    static constexpr qreal equalizerHeatmapSpacing = 2;
    static constexpr qreal equalizerHeatmapCellAspectRatio = 1.1;
    static constexpr int equalizerHeatmapRows = 8;
    static constexpr qreal equalizerInactiveHeatmapOpacity = 0.32;
    static constexpr qreal equalizerActiveHeatmapOpacity = 0.55;
};

} // namespace kest::qtquick
