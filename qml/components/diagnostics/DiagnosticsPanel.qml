import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Why something is slow or silent: the state of program and machine, and how long their steps take.
OperatorDialogWindow {
    id: diagnosticsWindow

    component DiagnosticsTabButton: AdminTabButton {
        implicitHeight: Math.max(30, implicitContentHeight) // leaves the least window room for a timing
        padding: 0
        Accessible.name: "Show " + text + " diagnostics"
        ToolTip.text: Accessible.name + "."
    }

    objectName: "diagnosticsWindow"
    title: "Kest Diagnostics"
    height: 520
    minimumHeight: 380
    visible: operatorState.diagnosticsVisible

    onDismissRequested: operatorState.hideDiagnostics()

    ColumnLayout {
        anchors { fill: parent; margins: diagnosticsWindow.dialogMargin }
        spacing: 10

        DialogHeader {
            title: "Diagnostics"
            onCloseRequested: operatorState.hideDiagnostics()

            actions: [
                OperatorButton {
                    objectName: "diagnosticsDumpButton"
                    Layout.preferredWidth: Math.max(96, implicitWidth)
                    text: "Write Dump"
                    onClicked: operatorState.writeDiagnosticDump()
                },
                OperatorButton {
                    Layout.preferredWidth: Math.max(92, implicitWidth)
                    text: "Open Logs"
                    onClicked: operatorState.openDiagnosticsFolder()
                },
                OperatorButton {
                    objectName: "diagnosticsRefreshButton"
                    Layout.preferredWidth: Math.max(82, implicitWidth)
                    text: "Refresh"
                    onClicked: operatorState.refreshDiagnostics()
                }
            ]
        }
        TabBar {
            id: diagnosticsTabs

            objectName: "diagnosticsTabs"
            Layout.fillWidth: true
            background: null

            DiagnosticsTabButton { text: "Status" }
            DiagnosticsTabButton { text: "Timings" }
        }
        StackLayout {
            currentIndex: diagnosticsTabs.currentIndex

            DiagnosticsStatusList { active: diagnosticsWindow.visible && diagnosticsTabs.currentIndex === 0 }
            DiagnosticsTimings { active: diagnosticsWindow.visible && diagnosticsTabs.currentIndex === 1 }
        }
    }
}
