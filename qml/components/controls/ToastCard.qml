import QtQuick

/// Shows every toast the operator state raises, a repeated text included, and fades it out.
Rectangle {
    id: card

    property int shownSerial: operatorState.toastSerial
    property string message: ""

    onShownSerialChanged: {
        if (!operatorState.toastMessage)
            return
        message = operatorState.toastMessage
        passing.restart()
    }

    width: Math.min(520, Math.max(280, (parent ? parent.width : 0) - 48))
    height: Math.max(68, label.implicitHeight + 28)
    radius: 8
    color: operatorState.surfaceColor
    border.color: operatorState.borderColor
    opacity: 0
    visible: opacity > 0

    Accessible.role: Accessible.AlertMessage
    Accessible.name: message

    KestMotion { id: motion }
    SequentialAnimation {
        id: passing

        NumberAnimation { target: card; property: "opacity"; to: 1; duration: motion.toastFadeDuration; easing.type: Easing.OutCubic }
        PauseAnimation { duration: motion.toastDisplayDuration }
        NumberAnimation { target: card; property: "opacity"; to: 0; duration: motion.toastFadeDuration; easing.type: Easing.OutCubic }
    }
    Rectangle {
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: 1 }
        width: 4
        radius: 2
        color: operatorState.accentColor
    }
    ThemeText {
        id: label

        anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; leftMargin: 20; rightMargin: 16 }
        text: card.message
        color: operatorState.textPrimaryColor
        font.bold: true
        font.pixelSize: Math.max(14, operatorState.applicationFontSize + 1)
        wrapMode: Text.Wrap
        maximumLineCount: 3
        elide: Text.ElideRight
    }
}
