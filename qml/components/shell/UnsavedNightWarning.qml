import QtQuick
import QtQuick.Layouts

/// Stays in sight for as long as the night is not being saved, with the reason and the ways out.
Rectangle {
    id: warning

    readonly property bool hasWayOut: operatorState.recoveryProtected && operatorState.ownsEvent

    signal endShowRequested()

    objectName: "unsavedNightWarning"
    visible: operatorState.recoveryWarning !== ""
    implicitHeight: visible ? content.implicitHeight + 2 * layout.grid : 0
    color: operatorState.statusColors.warning

    RowLayout {
        id: content

        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding }
        spacing: 2 * layout.grid

        ThemeText {
            Layout.fillWidth: true
            text: "Tonight is not being saved. " + operatorState.recoveryWarning
            color: operatorState.surfaceTextColor(operatorState.statusColors.warning)
            font { pixelSize: Math.max(13, operatorState.applicationFontSize - 4); bold: true }
            wrapMode: Text.Wrap
            maximumLineCount: 3
            elide: Text.ElideRight
            Accessible.role: Accessible.AlertMessage
            Accessible.name: text
        }
        OperatorButton {
            objectName: "retryRestoreButton"
            visible: warning.hasWayOut
            enabled: !operatorState.library.indexing
            text: "Restore Saved Show"
            customFaceColor: operatorState.raisedColor
            onClicked: operatorState.restoreEventRecovery()
        }
        OperatorButton {
            objectName: "restoreWithoutMediaButton"
            visible: warning.hasWayOut && operatorState.recoveryNeedsMediaFolder
            enabled: !operatorState.library.indexing
            text: "Restore without it"
            customFaceColor: operatorState.raisedColor
            onClicked: operatorState.restoreWithoutMediaFolder()
        }
        OperatorButton {
            objectName: "endProtectedShowButton"
            visible: warning.hasWayOut
            text: "End Show"
            customFaceColor: operatorState.raisedColor
            onClicked: warning.endShowRequested()
        }
    }
}
