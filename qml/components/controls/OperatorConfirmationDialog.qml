pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Templates as T

/// The base of every question. The cautious answer holds the focus when it opens.
/// It does without the style's own dialog, whose unseen title would read a name as markup and load the pictures it asks for.
T.Dialog {
    id: confirmation

    property bool danger: false
    property bool warning: false
    property string acceptText: "" ///< Names the action on the button that would say "OK".
    property Item initialFocusItem: null
    readonly property color dangerGlowColor: operatorState.statusColors.danger || "#D33F3F"
    readonly property color warningGlowColor: operatorState.statusColors.warning || "#D29922"
    readonly property bool attention: danger || warning
    readonly property color attentionGlowColor: danger ? dangerGlowColor : warningGlowColor

    function focusCautiousAnswer() {
        const cautious = [Dialog.No, Dialog.Cancel, Dialog.Close, Dialog.Ok, Dialog.Yes]
        const item = initialFocusItem || cautious.map(role => standardButton(role)).find(button => button)
        if (item)
            item.forceActiveFocus(Qt.TabFocusReason)
        else
            forceActiveFocus()
    }

    parent: Overlay.overlay
    anchors.centerIn: parent
    width: Math.round(Math.min(660, (parent ? parent.width : Screen.width) - 96))
    implicitHeight: implicitHeaderHeight + contentHeight + topPadding + bottomPadding + implicitFooterHeight
    modal: true
    focus: true
    padding: 40
    closePolicy: Popup.CloseOnEscape
    onAboutToShow: {
        if (acceptText !== "")
            standardButton(Dialog.Ok).text = acceptText
    }
    onOpened: Qt.callLater(focusCautiousAnswer)

    T.Overlay.modal: Rectangle { color: "#8028282a" }
    header: DialogHeader {
        width: confirmation.width
        implicitHeight: 76
        horizontalPadding: 34
        verticalPadding: 16
        titlePixelSize: 25
        title: confirmation.title
        onCloseRequested: confirmation.reject()
    }
    background: Rectangle {
        radius: 8
        color: operatorState.surfaceColor
        border.color: confirmation.attention ? confirmation.attentionGlowColor : operatorState.chromeTrimColor

        Canvas {
            anchors.fill: parent
            visible: confirmation.attention
            opacity: visible ? 0.045 : 0

            readonly property color stripes: confirmation.attentionGlowColor

            onStripesChanged: requestPaint()
            onWidthChanged: requestPaint()
            onHeightChanged: requestPaint()
            onPaint: {
                const ctx = getContext("2d")
                ctx.reset()
                ctx.strokeStyle = stripes
                ctx.lineWidth = 8
                for (let x = -height; x < width + height; x += 48) {
                    ctx.beginPath()
                    ctx.moveTo(x, height)
                    ctx.lineTo(x + height, 0)
                    ctx.stroke()
                }
            }
        }
    }
    footer: DialogButtonBox {
        padding: 36
        spacing: 20
        alignment: Qt.AlignHCenter
        background: Rectangle { color: "transparent" }
        delegate: DialogAnswerButton {
            implicitWidth: Math.max(120, implicitContentWidth + 40)
            implicitHeight: 40
            prominent: !confirmation.attention && (DialogButtonBox.buttonRole === DialogButtonBox.AcceptRole
                                                   || DialogButtonBox.buttonRole === DialogButtonBox.YesRole)
        }
    }
}
