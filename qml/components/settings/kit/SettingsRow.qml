import QtQuick
import QtQuick.Layouts
import "../SettingsValues.js" as SettingsValues

/// A label and its controls in a SettingsGrid. Widths are least widths: a row that does not fit one cell takes both.
Item {
    id: row

    default property alias controls: controlRow.data
    required property string label
    property string searchTags: ""
    readonly property bool searchMatched: SettingsSearch.textMatchesSearch(label, searchTags)
    readonly property color labelColor: searchMatched ? KestThemeLibrary.themeTextColor(operatorState.chromeTrimColor)
                                                      : operatorState.textPrimaryColor

    property bool wide: false       ///< Takes both cells even where one would do.
    property bool stretches: false  ///< The controls take all the room beside the label.
    property bool labelShown: true
    property bool labelWraps: false ///< The label gives way to the controls.
    property bool labelDimmed: !enabled
    property real labelWidth: Math.max(160, 8.8 * KestThemeLibrary.labelPixelSize)
    /// The controls of rows that span start on one line, as far as their labels allow.
    property real spanningLabelWidth: 14 * KestThemeLibrary.labelPixelSize

    readonly property SettingsGrid grid: parent as SettingsGrid
    readonly property real cellWidth: grid?.cellWidth ?? 0
    readonly property real gap: labelShown ? 12 : 0
    readonly property real leastLabelWidth: labelShown ? Math.max(labelWidth, Math.ceil(boldLabel.advanceWidth)) : 0
    readonly property bool spans: wide || !labelWraps && leastLabelWidth + gap + controlRow.implicitWidth > cellWidth
    readonly property real innerWidth: spans ? width : cellWidth

    objectName: SettingsValues.anchorName(label)
    width: !grid ? 0 : spans ? grid.width : Math.floor((grid.width - grid.spacing) / 2)
    height: Math.max(36, caption.height, controlRow.implicitHeight)

    Accessible.role: Accessible.Grouping
    Accessible.name: label
    Accessible.description: searchTags

    // Measured bold, so that a search moves nothing.
    TextMetrics {
        id: boldLabel

        text: row.label
        font { family: KestThemeLibrary.bodyFont; pixelSize: KestThemeLibrary.labelPixelSize; bold: true }
    }
    SettingsText {
        id: caption

        readonly property real room: row.innerWidth - row.gap - controlRow.implicitWidth

        x: row.x > 0 ? row.width - row.innerWidth : 0
        anchors.verticalCenter: parent.verticalCenter
        width: !row.labelShown ? 0 : Math.max(0, Math.min(room, Math.max(row.leastLabelWidth, row.spans ? row.spanningLabelWidth : 0)))
        text: row.labelShown ? row.label : ""
        color: row.labelDimmed ? operatorState.textSecondaryColor : row.labelColor
        font { family: KestThemeLibrary.bodyFont; bold: row.searchMatched }
        wrapMode: Text.WordWrap
    }
    RowLayout {
        id: controlRow

        x: caption.x + caption.width + row.gap
        anchors.verticalCenter: parent.verticalCenter
        width: row.stretches ? Math.max(0, row.innerWidth - caption.width - row.gap) : implicitWidth
        spacing: 12
    }
}
