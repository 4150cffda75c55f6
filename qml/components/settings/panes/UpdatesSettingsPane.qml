import QtQuick
import QtQuick.Layouts

SettingsPane {
    id: pane

    readonly property bool privateChannel: updates.channel === "private"
    readonly property bool accessConfigured: updates.accessConfigured

    SettingsSectionHeader { text: "Software Updates"; gapAbove: 0 }
    SettingsOptionRow {
        label: "Check for Kest updates"
        checked: updates.enabled
        commitChecked: on => updates.enabled = on
    }
    SettingsChoiceRow {
        label: "Channel"
        boxWidth: 210
        options: [{ id: "stable", title: "Stable" }, { id: "private", title: "Private developer" }]
        currentId: updates.channel
        commitId: id => updates.channel = id
    }
    Column {
        width: parent.width
        spacing: 8
        visible: pane.privateChannel

        SettingsText {
            text: pane.accessConfigured ? "Private access is configured" : "Private access token"
            color: pane.accessConfigured ? KestThemeLibrary.themeTextColor("#8ad8c7") : operatorState.textPrimaryColor
        }
        RowLayout {
            width: parent.width
            spacing: 10

            OperatorTextField {
                id: updateAccessTokenField

                objectName: "updateAccessTokenField"
                Layout.fillWidth: true
                echoMode: TextInput.Password
                placeholderText: "Paste a developer token for this session"
                Accessible.name: "Private update access token"
            }
            SettingsButton {
                text: "Use Token"
                leastWidth: 104
                enabled: updateAccessTokenField.text.trim() !== ""
                onClicked: {
                    updates.setSessionAccessToken(updateAccessTokenField.text)
                    updateAccessTokenField.text = "" // unlike clear(), this leaves nothing to undo
                }
            }
            SettingsButton { text: "Clear"; leastWidth: 76; enabled: pane.accessConfigured; onClicked: updates.clearSessionAccessToken() }
        }
    }
    SettingsButtons {
        SettingsButton {
            text: "Check Now"
            leastWidth: 112
            enabled: !updates.busy && (!pane.privateChannel || pane.accessConfigured)
            onClicked: updates.checkForUpdates()
        }
        SettingsButton {
            text: "Download"
            leastWidth: 112
            enabled: updates.updateAvailable && !updates.busy
            onClicked: updates.downloadUpdate()
        }
    }
    SettingsNote { text: updates.status }
    SettingsProgressBar {
        value: updates.downloadProgress
        visible: value > 0 && value < 1
    }
}
