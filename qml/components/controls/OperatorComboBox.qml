pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

ComboBox {
    id: control

    property string helpText: ""
    readonly property color inputSurfaceColor: KestThemeLibrary.luna ? operatorState.raisedColor : operatorState.sunkenSurfaceColor
    readonly property color inputTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, inputSurfaceColor)
    readonly property color inputIndicatorColor: operatorState.contrastColor(operatorState.textPrimaryColor, inputSurfaceColor, 3.05)

    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.labelPixelSize
    palette {
        text: inputTextColor
        buttonText: inputTextColor
        base: inputSurfaceColor
        button: inputSurfaceColor
        highlight: operatorState.selectionColor
        highlightedText: operatorState.textPrimaryColor
    }

    opacity: enabled ? 1 : 0.62
    Accessible.name: helpText || displayText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered && helpText.length > 0

    // Escape closes the open list, not the window around it.
    Keys.onShortcutOverride: event => event.accepted = popup.visible && event.key === Qt.Key_Escape

    indicator: ThemeText {
        x: control.width - width - 6
        y: (control.height - height) / 2
        width: 20
        height: 20
        text: "⌄"
        font.pixelSize: 20
        color: control.inputIndicatorColor
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    contentItem: ThemeText {
        leftPadding: 8
        rightPadding: control.indicator.width + control.spacing
        text: control.displayText
        font: control.font
        color: control.palette.text
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
    background: OperatorSurface {
        implicitWidth: 120
        implicitHeight: 34
        tone: KestThemeLibrary.luna ? "raised" : "sunken"
        active: control.hovered
        pressed: control.down
        focusRing: control.activeFocus
        cornerRadius: KestThemeLibrary.luna ? 2 : 5
        drawTrim: control.activeFocus || control.hovered || control.down
    }
    delegate: ItemDelegate {
        id: comboDelegate

        required property int index
        readonly property color delegateSurfaceColor: highlighted ? operatorState.selectionColor : control.inputSurfaceColor
        readonly property color delegateTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, delegateSurfaceColor)

        width: ListView.view ? ListView.view.width : control.width
        leftPadding: 7 // in line with the text of the box
        topPadding: 8
        bottomPadding: 8
        highlighted: control.highlightedIndex === index
        contentItem: ThemeText {
            text: control.textAt(comboDelegate.index)
            font: control.font
            color: comboDelegate.delegateTextColor
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        background: Rectangle {
            color: comboDelegate.delegateSurfaceColor
            border.width: comboDelegate.highlighted ? 1 : 0
            border.color: operatorState.accentColor
        }
    }
    popup: Popup {
        y: control.height
        width: control.width
        padding: 1
        contentItem: ListView {
            clip: true
            implicitHeight: Math.min(contentHeight, 320)
            model: control.popup.visible ? control.delegateModel : null
            currentIndex: control.highlightedIndex
            ScrollIndicator.vertical: ScrollIndicator {}
        }
        background: OperatorSurface {
            tone: KestThemeLibrary.luna ? "raised" : "sunken"
            cornerRadius: KestThemeLibrary.luna ? 2 : 5
            drawTrim: false
        }
    }
}
