pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// Asks at the start whose night this is. It cannot be dismissed: its owner hides it once a profile is accepted.
Window {
    id: profileGate

    property var ownerWindow: null
    property bool createProfileVisible: false
    property string refusal: "" ///< why the last attempt failed; the operator's status line lies behind this window
    readonly property bool creating: createProfileVisible
    readonly property var shownRow: selectedRow()
    readonly property bool choosing: !creating && !shownRow?.isShut
    readonly property string lastName: operatorState.djProfileRows.find(row => row.isSelected)?.name ?? "Default"

    signal accepted()

    function activateGate() {
        raise()
        requestActivate()
        Qt.callLater(focusStart)
    }
    function focusStart() {
        gateContent.forceActiveFocus()
        const start = creating ? newNameField : choosing && shownRow?.isProtected ? passwordField : profileList
        start.forceActiveFocus()
    }
    function selectedRow(): var {
        return profileList.rows[profileList.currentIndex] ?? profileList.rows[0] ?? null
    }
    /// Whoever just presses Return goes on as the last run ended.
    function syncSelection() {
        profileList.currentIndex = Math.max(profileList.rows.findIndex(row => row.isSelected), Math.min(0, profileList.count - 1))
        passwordField.clear()
    }
    function moveSelection(delta: int) {
        const target = Math.max(0, Math.min(profileList.count - 1, Math.max(0, profileList.currentIndex) + delta))
        if (profileList.count === 0 || target === profileList.currentIndex)
            return
        profileList.currentIndex = target
        profileList.positionViewAtIndex(target, ListView.Contain)
        passwordField.clear()
    }
    /// A second Return may still arrive once the first has hidden the window.
    function chooseProfile() {
        if (!visible || shownRow?.isShut)
            return
        if (operatorState.loadDJProfile(profileList.currentIndex, passwordField.text)) {
            accepted()
            return
        }
        refusal = operatorState.status
        passwordField.selectAll()
        passwordField.forceActiveFocus()
    }
    function createProfile() {
        if (!visible)
            return
        const before = operatorState.djProfileRows.length
        operatorState.createDJProfile(newNameField.text, newPasswordField.text)
        if (operatorState.djProfileRows.length > before)
            accepted()
        else
            refusal = operatorState.status
    }
    function setCreating(wanted: bool) {
        createProfileVisible = wanted
        refusal = ""
        focusStart()
    }

    title: "Kest Profile Chooser"
    color: shell.baseColor // Without a compositor, transparent corners would be black.
    // On X11 only a dialog is kept above its owner; a plain window may start behind the one it blocks.
    flags: Qt.Dialog | Qt.FramelessWindowHint
    modality: Qt.ApplicationModal
    transientParent: ownerWindow
    width: ownerWindow ? Math.min(860, Math.max(680, ownerWindow.width * 0.56)) : 760
    height: ownerWindow ? Math.min(540, Math.max(470, ownerWindow.height * 0.58)) : 500
    minimumWidth: 640
    minimumHeight: 440
    x: ownerWindow ? ownerWindow.x + Math.round((ownerWindow.width - width) / 2) : 80
    y: ownerWindow ? ownerWindow.y + Math.round((ownerWindow.height - height) / 2) : 80

    onVisibleChanged: {
        if (!visible)
            return
        syncSelection()
        activateGate()
    }
    onClosing: close => {
        close.accepted = false
        activateGate()
    }

    component GateButton: ProfileButton {
        focusPolicy: Qt.TabFocus
        ignoresSecondClick: true
        Keys.onReturnPressed: click()
        Keys.onEnterPressed: click()
    }

    Shortcut {
        sequences: operatorState.shortcutSequences("Ctrl+Q").concat(["Escape"])
        context: Qt.ApplicationShortcut
        enabled: profileGate.visible
        onActivated: profileGate.activateGate()
    }
    Item {
        id: gateContent

        anchors.fill: parent
        focus: true

        Keys.onEscapePressed: profileGate.activateGate()
        Keys.onLeftPressed: profileList.forceActiveFocus()
        Keys.onUpPressed: profileGate.moveSelection(-1)
        Keys.onDownPressed: profileGate.moveSelection(1)
        Keys.onPressed: event => {
            if ((event.key === Qt.Key_Return || event.key === Qt.Key_Enter) && (activeFocus || profileList.activeFocus)) {
                event.accepted = true
                profileGate.chooseProfile()
            }
        }

        OperatorSurface {
            id: shell

            anchors.fill: parent
            tone: "raised"
            drawTrim: true
            cornerRadius: 8
        }
        GridLayout {
            anchors { fill: parent; margins: 22 }
            columns: 2
            rowSpacing: 18
            columnSpacing: 18

            ColumnLayout {
                Layout.columnSpan: 2
                Layout.preferredHeight: 64
                Layout.fillHeight: false
                spacing: 3

                ReportLabel { Layout.fillWidth: true; text: "Choose DJ Profile"; font { pixelSize: KestThemeLibrary.scaled(28); bold: true } }
                ReportLabel { Layout.fillWidth: true; text: "Choose a profile to continue. " + profileGate.lastName + " is preselected."; quiet: true; font.pixelSize: KestThemeLibrary.scaled(13) }
            }
            ColumnLayout {
                Layout.preferredWidth: Math.min(308, profileGate.width * 0.38)
                Layout.fillWidth: false
                spacing: 10

                ReportLabel { text: "Profiles"; font { pixelSize: KestThemeLibrary.scaled(16); bold: true } }
                Rectangle {
                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    radius: 8
                    color: operatorState.sunkenSurfaceColor

                    ListView {
                        id: profileList

                        readonly property var rows: operatorState.djProfileRows
                        readonly property Item firstField: profileGate.creating ? newNameField
                                                         : profileGate.choosing ? passwordField : createProfileToggleButton

                        anchors { fill: parent; margins: 8 }
                        spacing: 7
                        clip: true
                        activeFocusOnTab: true
                        keyNavigationEnabled: false
                        highlightMoveDuration: 0
                        boundsBehavior: Flickable.StopAtBounds
                        model: rows.length
                        Accessible.role: Accessible.List
                        Accessible.name: "Profiles"

                        onCurrentIndexChanged: profileGate.refusal = ""
                        onCountChanged: {
                            if (count > 0 && (currentIndex < 0 || currentIndex >= count))
                                profileGate.syncSelection()
                        }
                        Keys.onRightPressed: firstField.forceActiveFocus()
                        Keys.onPressed: event => AccessibleListKeys.handleNavigation(profileList, event, null)
                        KeyNavigation.tab: firstField
                        KeyNavigation.backtab: profileGate.creating ? cancelCreateProfileButton : createProfileToggleButton

                        delegate: ProfileCard {
                            required property int index

                            width: profileList.width
                            profile: profileList.rows[index] ?? ({})
                            highlighted: index === profileList.currentIndex
                            onClicked: {
                                profileList.currentIndex = index
                                profileList.forceActiveFocus()
                            }
                            onDoubleClicked: profileGate.chooseProfile()
                        }
                    }
                }
                GateButton {
                    id: createProfileToggleButton

                    Layout.fillWidth: true
                    text: profileGate.creating ? "Choose Existing" : "New Profile"
                    helpText: profileGate.creating ? "Return to profile selection." : "Create a DJ profile from the current setup."
                    onClicked: profileGate.setCreating(!profileGate.creating)
                    KeyNavigation.tab: profileGate.creating ? newNameField : profileList
                    KeyNavigation.backtab: profileGate.choosing ? chooseProfileButton : profileList
                }
            }
            ProfilePreviewPanel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                profile: profileGate.shownRow
                creating: profileGate.creating
                refusal: profileGate.refusal

                fields: [
                    PasswordField {
                        id: passwordField

                        Layout.fillWidth: true
                        visible: profileGate.choosing
                        placeholderText: profileGate.shownRow?.isProtected ? "Password" : "Password, if required"
                        onAccepted: profileGate.chooseProfile()
                        KeyNavigation.tab: chooseProfileButton
                        KeyNavigation.backtab: profileList
                    },
                    OperatorTextField {
                        id: newNameField

                        Layout.fillWidth: true
                        visible: profileGate.creating
                        placeholderText: "Profile name"
                        helpText: "Enter the name for the new profile."
                        maximumLength: 80
                        selectByMouse: true
                        onAccepted: profileGate.createProfile()
                        KeyNavigation.tab: newPasswordField
                        KeyNavigation.backtab: createProfileToggleButton
                    },
                    PasswordField {
                        id: newPasswordField

                        Layout.fillWidth: true
                        visible: profileGate.creating && !operatorState.profileSecurityLocked
                        placeholderText: "Optional password"
                        helpText: "Optionally protect this profile with a password."
                        onAccepted: profileGate.createProfile()
                        KeyNavigation.tab: createProfileDecisionButton
                        KeyNavigation.backtab: newNameField
                    }
                ]
                buttons: [
                    GateButton {
                        id: chooseProfileButton

                        usualWidth: 180
                        visible: profileGate.choosing
                        text: "Choose Profile"
                        helpText: "Continue with the selected profile."
                        prominent: true
                        onClicked: profileGate.chooseProfile()
                        KeyNavigation.tab: createProfileToggleButton
                        KeyNavigation.backtab: passwordField
                    },
                    GateButton {
                        id: createProfileDecisionButton

                        usualWidth: 160
                        visible: profileGate.creating
                        text: "Create Profile"
                        helpText: "Create the new profile and select it."
                        prominent: true
                        onClicked: profileGate.createProfile()
                        KeyNavigation.tab: cancelCreateProfileButton
                        KeyNavigation.backtab: newPasswordField
                    },
                    GateButton {
                        id: cancelCreateProfileButton

                        usualWidth: 100
                        visible: profileGate.creating
                        text: "Cancel"
                        helpText: "Return to choosing an existing profile."
                        onClicked: profileGate.setCreating(false)
                        KeyNavigation.tab: profileList
                        KeyNavigation.backtab: createProfileDecisionButton
                    }
                ]
            }
        }
    }
}
