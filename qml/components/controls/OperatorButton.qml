pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "Icons.js" as Icons

/// The push button of every window: ordinary, main action, removing action, menu entry and tab header.
Button {
    id: control

    property bool borderless: tabStyle
    property bool prominent: false
    property bool destructive: false
    property bool contextMenuItem: false
    readonly property bool luna: KestThemeLibrary.luna
    readonly property var lunaColors: KestThemeLibrary.lunaColors
    readonly property bool aqua: operatorState.themeBasePreset === "macAqua"
    readonly property bool fifties: operatorState.themeBasePreset === "fifties"
    readonly property bool lcars: operatorState.themeBasePreset === "lcars"
    property real labelHeight: wrapText ? contentItem.contentHeight : 1.25 * font.pixelSize ///< on which no chrome may lie
    readonly property real bezel: fifties ? Math.max(4, KestThemeLibrary.finish.thickness + 2) : 0 ///< of chrome around the label
    readonly property var metrics: KestThemeLibrary.metricOverrides.JukeboxButton || {}
    readonly property real buttonRadius: Number(metrics.radius ?? KestThemeLibrary.activeJukeboxButton.radius ?? 5)
    readonly property color fiftiesSelectedColor: (operatorState.themePreset === "custom" ? operatorState.customSkinColors
                                                   : KestThemeLibrary.activeSkin).geometryCurve || operatorState.accentColor
    readonly property bool activeChrome: prominent || destructive || selected || down || hovered || activeFocus
    readonly property string materialLayer: activeChrome ? "active" : "raised"
    property color customFaceColor: "transparent"
    property color customTextColor: "transparent"
    readonly property bool customFaceColorEnabled: customFaceColor.a > 0
    readonly property bool customTextColorEnabled: customTextColor.a > 0
    readonly property color baseBorderColor: {
        if (luna)
            return lunaColors.buttonBorder || operatorState.borderColor
        if (aqua)
            return Qt.darker(operatorState.borderColor, 1.08)
        return operatorState.contrastColor(operatorState.borderColor, fifties ? "#DCE7E8" : faceColor, 3.05)
    }
    readonly property color quietBorderColor: Qt.rgba(baseBorderColor.r, baseBorderColor.g, baseBorderColor.b,
                                                      activeChrome || outlined ? baseBorderColor.a : 0)
    readonly property color faceColor: {
        if (customFaceColorEnabled)
            return customFaceColor
        if (contextMenuItem)
            return menuFace()
        if (prominent)
            return operatorState.accentColor
        if (fifties)
            return fiftiesFace()
        if (aqua)
            return aquaFace()
        if (lcars)
            return !enabled ? "#776677" : down ? "#DD9955" : selected ? "#FFCC99" : hovered ? "#CCCCFF" : "#CC99CC"
        if (selected)
            return operatorState.selectionColor
        return down ? Qt.darker(operatorState.raisedColor, 1.18)
             : hovered ? Qt.lighter(operatorState.raisedColor, 1.08) : operatorState.raisedColor
    }
    readonly property color faceTextColor: operatorState.surfaceTextColor(faceColor)
    property bool selected: false
    property string commandText: ""
    property string commandIcon: "" ///< A short sign; those with one meaning are drawn.
    property string commandLabelMode: "both"
    property string helpText: ""
    property bool allowTextElide: true
    property int elideMode: Text.ElideRight
    property bool outlined: false ///< Shows its edge at rest too, for a ground of its own colour.
    property bool fitText: false ///< Words that are too long shrink a little before they are cut.
    property bool wrapText: false ///< For a button with room for several lines.
    property bool ignoresSecondClick: false ///< of a double click: it belonged to the first, and would act once more.
    property bool tabStyle: false
    property bool bottomRuleOnly: false
    // A self-test's pictures name every command, except where only an icon has room.
    readonly property bool wordsAreCut: uiSmokeMode && commandText !== "" && implicitContentWidth > availableWidth + 1
    property bool tooNarrowForWords: false
    readonly property string effectiveCommandLabelMode: uiSmokeMode && commandText && !tooNarrowForWords ? "text" : commandLabelMode
    readonly property string displayedCommand: {
        if (effectiveCommandLabelMode === "icon")
            return commandIcon
        return effectiveCommandLabelMode === "text" || !commandIcon ? commandText : commandIcon + "  " + commandText
    }
    readonly property bool iconDrawn: commandText !== "" && effectiveCommandLabelMode !== "text" && commandIcon in Icons.icons
    readonly property string shownLabel: !commandText ? text : !iconDrawn ? displayedCommand
                                       : effectiveCommandLabelMode === "icon" ? "" : commandText

    function checkRoomForWords() {
        if (wordsAreCut)
            tooNarrowForWords = true
    }
    function menuFace() {
        if (!enabled)
            return operatorState.raisedColor
        return down ? Qt.darker(operatorState.accentColor, 1.12)
             : hovered || activeFocus ? operatorState.accentColor : operatorState.raisedColor
    }
    function fiftiesFace() {
        if (!enabled)
            return operatorState.raisedColor
        return selected ? fiftiesSelectedColor : hovered ? Qt.lighter(operatorState.accentColor, 1.08)
             : down ? Qt.darker(operatorState.accentColor, 1.16) : operatorState.accentColor
    }
    function aquaFace() {
        if (!enabled)
            return operatorState.raisedColor
        if (selected)
            return down ? Qt.darker(operatorState.accentColor, 1.18)
                 : hovered ? Qt.lighter(operatorState.accentColor, 1.12) : operatorState.accentColor
        return down ? Qt.darker(operatorState.raisedColor, 1.08) : hovered ? "#FFFFFF" : operatorState.raisedColor
    }

    // Room beside the label, so that no frame touches it; a narrower button gives it up first.
    implicitWidth: Math.ceil(implicitContentWidth) + leftPadding + rightPadding + (effectiveCommandLabelMode === "icon" ? 8 : 16)
    implicitHeight: 34
    leftPadding: effectiveCommandLabelMode === "icon" ? 4 : 6
    rightPadding: leftPadding
    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.buttonPixelSize

    Accessible.name: helpText || commandText || text
    ToolTip.delay: 700
    ToolTip.text: helpText || commandText || text
    ToolTip.visible: !contextMenuItem && hovered && ToolTip.text.length > 0

    onPressed: Qt.inputMethod.commit() // the last syllable of a name: not every button takes the focus, which would do it
    Component.onCompleted: if (ignoresSecondClick) doubleClicked.connect(() => {}) // who listens gets no second `clicked`
    onWordsAreCutChanged: Qt.callLater(checkRoomForWords) // once the layout has had its say

    contentItem: ThemeText {
        id: words

        readonly property real iconSize: Math.round(1.05 * control.font.pixelSize)

        leftPadding: control.iconDrawn ? iconSize + (text ? 7 : 0) : 0
        text: control.shownLabel
        color: control.customTextColorEnabled ? control.customTextColor
             : control.luna && control.destructive ? "#FFFFFF" : control.faceTextColor
        font.family: KestThemeLibrary.bodyFont
        font.pixelSize: control.font.pixelSize
        font.weight: control.font.weight
        font.italic: control.font.italic
        opacity: control.enabled ? 1 : 0.62
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        elide: control.allowTextElide ? control.elideMode : Text.ElideNone
        wrapMode: control.wrapText ? Text.WordWrap : Text.NoWrap
        fontSizeMode: control.wrapText ? Text.Fit : control.fitText ? Text.HorizontalFit : Text.FixedSize // a long word shrinks and stays whole
        minimumPixelSize: Math.round(0.7 * control.font.pixelSize)

        Loader {
            x: Math.max(0, (words.width - words.leftPadding - words.contentWidth) / 2)
            y: (words.height - height) / 2
            active: control.iconDrawn
            sourceComponent: DrawnIcon { sign: control.commandIcon; color: words.color; width: words.iconSize; height: width }
        }
    }
    background: OperatorButtonFace { button: control }
}
