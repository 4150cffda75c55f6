import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "RecordRows.js" as RecordRows

/// The DJs' profiles: create, save, load, delete, and carry them to and from other computers.
OperatorDialogWindow {
    id: profilesWindow

    property var profileRows: []
    property var pendingImport: ({}) ///< the preflight's answer about the staged file
    property string pendingImportSuggestedName: ""

    function syncSelection() {
        profileRows = RecordRows.copyOf(operatorState.djProfileRows)
        profileList.highlightedId = operatorState.selectedDJProfileId
        editor.syncDrafts()
    }
    /// A profile brings its default venue.
    function loadProfile(id: string, password: string) {
        const venue = operatorState.djVenueRows(profileList.indexOfId(id)).find(row => row.isDefault)
        const load = () => {
            operatorState.loadDJProfile(profileList.indexOfId(id), password)
            syncSelection()
        }
        if (venue)
            nightQuestion.ask(venue.name, load)
        else
            load()
    }
    function requestLoadProfile(index: int) {
        const row = profileRows[index]
        if (!row)
            return
        if (!row.isProtected || row.isShut || row.isSelected) {
            loadProfile(row.id, editor.currentPassword)
            return
        }
        profilePasswordDialog.profileId = row.id
        profilePasswordDialog.field.clear()
        profilePasswordDialog.open()
    }
    function stageProfileImport(path: string) {
        pendingImport = operatorState.preflightDJProfileImport(path)
        pendingImportSuggestedName = pendingImport.valid ? operatorState.suggestedDJProfileImportName(pendingImport.name) : ""
        Qt.callLater(editorScroll.showEnd)
    }
    function clearProfileImport() {
        pendingImport = {}
        pendingImportSuggestedName = ""
    }
    function importStaged(asNew: bool, name: string) {
        const take = () => {
            if (pendingImport.valid && operatorState.importDJProfile(pendingImport.path, asNew, name))
                clearProfileImport()
            syncSelection()
        }
        if (pendingImport.defaultVenue)
            nightQuestion.ask(pendingImport.defaultVenue, take)
        else
            take()
    }
    function takeShow() {
        if (!visible)
            return
        syncSelection()
        profileList.takeKeyboard()
    }

    title: "Kest Profiles"
    height: 560
    minimumHeight: 460
    maximumAutoWidth: higComfortableDialogWidth(240 + 46)
    maximumAutoHeight: 720
    visible: operatorState.profilesDialogVisible
    childDialogOpen: deleteConfirmation.visible || profilePasswordDialog.visible || importNameDialog.visible
                     || importDialog.visible || exportDialog.asking || nightQuestion.visible
    onDismissRequested: operatorState.hideProfilesDialog()
    onVisibleChanged: takeShow()
    Component.onCompleted: takeShow()

    Connections {
        target: operatorState
        enabled: profilesWindow.visible
        // What the DJ has typed or highlighted survives everything that is not about the profiles.
        function onChanged() {
            if (RecordRows.differ(operatorState.djProfileRows, profilesWindow.profileRows))
                profilesWindow.syncSelection()
        }
    }
    FileDropArea {
        id: profileDropArea

        anchors.fill: parent
        onEntered: drag => drag.accepted = drag.hasUrls
        onDropped: drop => {
            if (drop.hasUrls)
                profilesWindow.stageProfileImport(drop.urls[0])
        }
    }
    ColumnLayout {
        anchors { fill: parent; margins: profilesWindow.dialogMargin }
        spacing: 12

        DialogHeader {
            title: "Profiles"
            onCloseRequested: operatorState.hideProfilesDialog()

            actions: [
                ProfileButton {
                    usualWidth: 112
                    text: "New Profile"
                    onClicked: operatorState.createDJProfile("", "")
                    ignoresSecondClick: true
                },
                ProfileButton { usualWidth: 92; text: "Import..."; onClicked: importDialog.open() }
            ]
        }
        RowLayout {
            spacing: 14

            RecordListPane {
                id: profileList

                Layout.preferredWidth: Math.min(240, 0.3 * profilesWindow.width)
                Layout.fillHeight: true
                heading: "PROFILES"
                rows: profilesWindow.profileRows
                rowSpacing: 4
                tagOf: row => row.isProtected ? "Locked" : ""
                onPicked: editor.syncDrafts()
                onActivated: index => profilesWindow.requestLoadProfile(index)
            }
            Rectangle {
                Layout.fillWidth: true
                Layout.fillHeight: true
                radius: 7
                color: operatorState.surfaceColor

                ScrollView {
                    id: editorScroll

                    function showEnd() {
                        ScrollBar.vertical.position = 1 - ScrollBar.vertical.size
                    }

                    anchors { fill: parent; margins: 16 }
                    clip: true
                    contentWidth: availableWidth

                    ColumnLayout {
                        width: editorScroll.availableWidth
                        height: Math.max(implicitHeight, editorScroll.availableHeight)
                        spacing: 12

                        ProfileEditor {
                            id: editor

                            Layout.fillHeight: false
                            profile: profileList.highlighted
                            onSaveRequested: (name, newPassword) => {
                                operatorState.saveDJProfile(profileList.highlightedIndex, name, newPassword, currentPassword)
                                profilesWindow.syncSelection()
                            }
                            onLoadRequested: profilesWindow.requestLoadProfile(profileList.highlightedIndex)
                            onExportRequested: {
                                exportDialog.profileId = profile.id
                                exportDialog.open()
                            }
                            onDeleteRequested: {
                                deleteConfirmation.profileId = profile.id
                                deleteConfirmation.password = currentPassword
                                deleteConfirmation.open()
                            }
                        }
                        ImportReview {
                            Layout.fillWidth: true
                            verdict: profilesWindow.pendingImport
                            dragging: profileDropArea.containsDrag
                            onCancelRequested: profilesWindow.clearProfileImport()
                            onReplaceRequested: profilesWindow.importStaged(false, "")
                            onCreateRequested: {
                                importNameDialog.field.text = profilesWindow.pendingImportSuggestedName
                                importNameDialog.open()
                            }
                        }
                        StatusFoot {}
                    }
                }
            }
        }
    }

    NightQuestion { id: nightQuestion }
    PathChooser {
        id: importDialog

        title: "Import Kest Profile"
        nameFilters: ["Kest profiles (*.kest-profile.json *.json)", "JSON files (*.json)"]
        onAccepted: profilesWindow.stageProfileImport(selectedFile)
    }
    SaveChooser {
        id: exportDialog

        property string profileId: ""

        title: "Export Kest Profile"
        suffix: "kest-profile.json"
        nameFilters: ["Kest profiles (*.kest-profile.json)", "JSON files (*.json)"]
        onChosen: file => operatorState.exportDJProfile(profileList.indexOfId(profileId), file)
    }
    OperatorConfirmationDialog {
        id: deleteConfirmation

        property string profileId: ""
        property string password: ""

        title: "Delete Profile?"
        standardButtons: Dialog.Yes | Dialog.No
        onAccepted: {
            operatorState.deleteDJProfile(profileList.indexOfId(profileId), password)
            profilesWindow.syncSelection()
        }

        contentItem: ProfileSentence {
            text: "Delete the selected profile? This does not change the currently loaded settings."
            color: operatorState.textPrimaryColor
        }
    }
    FieldQuestion {
        id: importNameDialog

        title: "Create Imported Profile"
        prompt: "Name the new local profile."
        answerText: "Create"
        answerable: field.text.trim() !== ""
        note: profilesWindow.pendingImport.fileName + " -> " + (field.text || profilesWindow.pendingImportSuggestedName)
        field { placeholderText: "Profile name"; maximumLength: 80 }
        onAccepted: profilesWindow.importStaged(true, field.text)
    }
    FieldQuestion {
        id: profilePasswordDialog

        property string profileId: ""

        title: "Enter Password"
        prompt: "Enter the password for this profile."
        answerText: "Load Profile"
        field { placeholderText: "Profile password"; echoMode: TextInput.Password }
        onAccepted: profilesWindow.loadProfile(profileId, field.text)
    }
}
