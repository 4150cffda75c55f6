pragma ComponentBehavior: Bound
import QtQuick

/// The Session History: every night, behind the owner's password. Closing it locks it.
OperatorDialogWindow {
    id: auditWindow

    property alias adminFontOffset: auditLook.adminFontOffset
    property bool exportDialogVisible: false
    property string exportFileName: ""
    property string exportFolderPath: ""
    property string exportFormat: "csv"
    property bool opened: false ///< Most nights it never is, so the start does not pay for its content.

    function openExportDialog() {
        exportFileName = operatorState.auditExportDefaultName()
        exportFolderPath = operatorState.auditExportDefaultFolder()
        exportFormat = "csv"
        exportDialogVisible = true
    }
    function submitExportDialog() {
        replaceQuestion.replacedName = operatorState.fileReplacedByAuditExport(exportFolderPath, exportFileName, exportFormat)
        if (replaceQuestion.replacedName)
            replaceQuestion.open()
        else
            writeReport()
    }
    function writeReport() {
        operatorState.exportSelectedAuditSessionReport(exportFolderPath, exportFileName, exportFormat)
        exportDialogVisible = false
    }

    objectName: "auditAdminPanel"
    title: "Session History"
    height: 640
    minimumHeight: 500
    visible: operatorState.auditAdminVisible
    childDialogOpen: exportDialogVisible

    onDismissRequested: operatorState.hideAuditAdmin()
    onVisibleChanged: {
        opened = opened || visible
        maximizeOnOpen.running = visible
    }

    AuditLook { id: auditLook }
    Timer {
        id: maximizeOnOpen

        interval: 0
        onTriggered: auditWindow.showMaximized()
    }
    Loader {
        anchors { fill: parent; margins: auditWindow.dialogMargin }
        active: auditWindow.opened

        sourceComponent: AuditTabs {
            look: auditLook
            shown: auditWindow.visible
            enabled: !auditWindow.exportDialogVisible
            onExportRequested: auditWindow.openExportDialog()
        }
    }
    Loader {
        anchors.fill: parent
        z: 100
        active: auditWindow.opened

        sourceComponent: AuditExportOverlay {
            visible: auditWindow.exportDialogVisible
            look: auditLook
            fileName: auditWindow.exportFileName
            folderPath: auditWindow.exportFolderPath
            format: auditWindow.exportFormat
            onFileNameEdited: name => auditWindow.exportFileName = name
            onFolderEdited: path => auditWindow.exportFolderPath = path
            onFormatChosen: value => auditWindow.exportFormat = value
            onSubmitRequested: auditWindow.submitExportDialog()
            onCloseRequested: auditWindow.exportDialogVisible = false
        }
    }
    ReplaceFileQuestion {
        id: replaceQuestion

        onAccepted: auditWindow.writeReport()
    }
    ToastCard {
        id: auditToast

        anchors { top: parent.top; right: parent.right; margins: 18 }
        z: 220
    }
}
