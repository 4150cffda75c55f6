pragma ComponentBehavior: Bound
import QtQuick
import "CardSnapping.js" as CardSnapping

/// The host's texts between songs, each on a card of its own. The operator drags them into place, or nudges the chosen one
/// with Shift and the keypad.
Item {
    id: messages

    property bool shown: true
    property int activeMessageDragIndex: -1
    property int selectedMessageIndex: -1

    /// Keeps the whole card in sight, whatever was stored for a larger window.
    function bounded(value, size, extent) {
        return Math.max(0, Math.min(value, extent - size))
    }
    function nudgeSelectedMessage(dx, dy) {
        const index = selectedMessageIndex
        const card = messageRepeater.itemAt(index)
        if (!card || !card.visible)
            return
        const left = bounded(operatorState.audienceTextFieldXPositions[index] + dx, card.width, width)
        const top = bounded(operatorState.audienceTextFieldYPositions[index] + dy, card.height, height)
        operatorState.setAudienceTextFieldPosition(index, left, top, true)
    }

    Keys.priority: Keys.BeforeItem
    Keys.onPressed: event => {
        const modifiers = event.modifiers & ~Qt.KeypadModifier
        if (selectedMessageIndex < 0)
            return
        if (event.key === Qt.Key_Escape && modifiers === Qt.NoModifier) {
            selectedMessageIndex = -1
            event.accepted = true
            return
        }
        const steps = {
            [Qt.Key_4]: [-10, 0], [Qt.Key_Left]: [-10, 0], [Qt.Key_6]: [10, 0], [Qt.Key_Right]: [10, 0],
            [Qt.Key_8]: [0, -10], [Qt.Key_Up]: [0, -10], [Qt.Key_2]: [0, 10], [Qt.Key_Down]: [0, 10]
        }
        if (!(event.key in steps) || !(event.modifiers & Qt.KeypadModifier) || modifiers !== Qt.ShiftModifier)
            return
        nudgeSelectedMessage(...steps[event.key])
        event.accepted = true
    }

    Item {
        id: guides

        objectName: "audienceMessageGuides"
        anchors.fill: parent
        visible: messages.activeMessageDragIndex >= 0

        Rectangle {
            anchors.fill: parent
            color: "transparent"
            border { width: 2; color: operatorState.accentColor }
            opacity: 0.42
        }
        Repeater {
            model: CardSnapping.messageGuideFractions

            Item {
                id: guide

                required property real modelData
                readonly property bool central: modelData === 0.5
                readonly property int thickness: central ? 3 : 2

                anchors.fill: parent
                opacity: central ? 0.55 : 0.34

                Rectangle {
                    x: Math.round(parent.width * guide.modelData) - width / 2
                    width: guide.thickness
                    height: parent.height
                    color: operatorState.accentColor
                }
                Rectangle {
                    y: Math.round(parent.height * guide.modelData) - height / 2
                    width: parent.width
                    height: guide.thickness
                    color: operatorState.accentColor
                }
            }
        }
    }
    Repeater {
        id: messageRepeater

        model: operatorState.audienceTextFields.length // a card lives on while its text or place changes

        Rectangle {
            id: card

            required property int index
            readonly property string message: operatorState.audienceTextFields[index] ?? ""
            readonly property int fontSize: operatorState.audienceTextFieldFontSizes[index] ?? 24
            readonly property real boundedX: messages.bounded(operatorState.audienceTextFieldXPositions[index] ?? 0, width, messages.width)
            readonly property real boundedY: messages.bounded(operatorState.audienceTextFieldYPositions[index] ?? 0, height, messages.height)
            readonly property bool dragged: messages.activeMessageDragIndex === index
            readonly property bool selected: messages.selectedMessageIndex === index

            function snap(persist) {
                x = CardSnapping.snappedTopLeft(x, width, messages.width)
                y = CardSnapping.snappedTopLeft(y, height, messages.height)
                operatorState.setAudienceTextFieldPosition(index, Math.round(x), Math.round(y), persist)
            }

            component Words: AudienceText {
                width: card.width - 32
                text: card.message
                font { pixelSize: card.fontSize; bold: card.index === 0 }
                wrapMode: Text.Wrap
            }

            objectName: "audienceMessageCard" + index
            z: 1 + index
            width: Math.min(Math.max(120, messages.width - 24), Math.max(260, 0.58 * message.length * fontSize + 52, metrics.advanceWidth + 52))
            height: idleText.implicitHeight + (index === 0 ? 32 : 20)
            visible: messages.shown && message.trim() !== ""
            radius: 8
            color: operatorState.audienceTextBackgroundColors[index] ?? "black"
            opacity: dragged ? 0.96 : 0.88
            border.width: dragged || selected ? 3 : 2
            border.color: selected ? operatorState.accentColor : operatorState.audienceTextBorderColors[index] ?? "white"

            // The mouse moves the card; whenever it does not, the card stands where the operator state has it.
            Binding on x { value: card.boundedX; when: !card.dragged; restoreMode: Binding.RestoreNone }
            Binding on y { value: card.boundedY; when: !card.dragged; restoreMode: Binding.RestoreNone }

            TextMetrics {
                id: metrics // scripts and fonts with wide letters need more than the usual room

                font: idleText.font
                text: card.message
            }
            Words {
                anchors { centerIn: parent; horizontalCenterOffset: 2; verticalCenterOffset: 3 }
                color: "black"
                opacity: operatorState.audienceTextShadowStrength
            }
            Words {
                id: idleText

                anchors.centerIn: parent
                color: operatorState.audienceTextColors[card.index] ?? "white"
            }
            MouseArea {
                anchors.fill: parent
                preventStealing: true
                cursorShape: drag.active ? Qt.ClosedHandCursor : Qt.OpenHandCursor
                drag {
                    target: card
                    minimumX: 0
                    minimumY: 0
                    maximumX: Math.max(0, messages.width - card.width)
                    maximumY: Math.max(0, messages.height - card.height)
                }
                onPressed: {
                    messages.activeMessageDragIndex = card.index
                    messages.selectedMessageIndex = card.index
                    messages.forceActiveFocus()
                }
                onPositionChanged: {
                    if (drag.active)
                        card.snap(false)
                }
                onReleased: {
                    card.snap(true)
                    messages.activeMessageDragIndex = -1
                }
                onCanceled: messages.activeMessageDragIndex = -1
            }
        }
    }
}
