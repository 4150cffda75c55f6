import QtQuick
import QtQuick.Controls.Basic

// The operator's window.
ApplicationWindow {
    id: root

    property bool quitApproved: false

    signal quitAccepted()

    function requestQuit() {
        if (operatorState.quitProtectionEnabled && !quitApproved) {
            show()
            raise()
            requestActivate()
            quitConfirmation.open()
            return
        }
        quitAccepted()
    }

    function bringKestForward() {
        if (!visible)
            show()
        raise()
        requestActivate()
    }

    visible: true
    width: layout.defaultWidth
    height: layout.defaultHeight
    minimumWidth: layout.operatorMinWidth
    minimumHeight: layout.operatorMinHeight
    title: operatorState.sessionDisplayName ? "Kest - " + operatorState.sessionDisplayName : "Kest"
    color: operatorState.canvasColor || "#10141b"

    onClosing: close => {
        close.accepted = false
        requestQuit()
    }

    Dialog {
        id: quitConfirmation
        objectName: "quitConfirmation"
        anchors.centerIn: parent
        modal: true
        title: "Quit Kest?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        onAccepted: {
            root.quitApproved = true
            root.quitAccepted()
        }
    }
}
