import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Which version runs, which one is on offer, and the steps from one to the other. Nothing is fetched or installed
/// without a click here.
OperatorConfirmationDialog {
    id: review

    required property var controller ///< the update controller

    readonly property bool downloaded: controller.downloadedPath !== ""
    readonly property bool lacksAccess: controller.channel === "private" && !controller.accessConfigured

    component Words: ThemeText {
        Layout.fillWidth: true
        visible: text !== ""
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize
        wrapMode: Text.Wrap
    }
    component Step: DialogAnswerButton {
        Layout.preferredHeight: 40
    }

    objectName: "updateReview"
    title: "Software Updates"
    footer: null

    contentItem: ColumnLayout {
        spacing: 14

        Words { text: "This is version " + operatorState.appVersion + "." }
        Words {
            text: review.controller.updateAvailable ? "Version " + review.controller.availableVersion + " is available." : ""
            font.bold: true
        }
        Words { text: review.controller.status; color: operatorState.textSecondaryColor }
        ProgressBar {
            Layout.fillWidth: true
            visible: review.controller.busy && review.controller.updateAvailable
            value: review.controller.downloadProgress
            palette { dark: operatorState.accentColor; midlight: operatorState.borderColor }
        }
        Words {
            text: review.lacksAccess ? "The private channel needs an access token. Enter it in Settings, under Updates." : ""
            color: operatorState.themeTextColor(operatorState.statusColors.warning)
        }
        Words {
            objectName: "updateLocation"
            text: review.downloaded ? "Saved as " + review.controller.downloadedPath : ""
        }
        Words {
            text: review.downloaded && review.controller.installationBlockReason !== review.controller.status
                  ? review.controller.installationBlockReason : ""
            color: operatorState.themeTextColor(operatorState.statusColors.warning)
        }
        RowLayout {
            Layout.topMargin: 14
            Layout.alignment: Qt.AlignHCenter
            spacing: 16

            Step {
                objectName: "updateCheck"
                text: "Check Now"
                enabled: !review.controller.busy && !review.lacksAccess
                onClicked: review.controller.checkForUpdates()
            }
            Step {
                objectName: "updateDownload"
                text: "Download"
                visible: review.controller.updateAvailable && !review.downloaded
                enabled: !review.controller.busy
                onClicked: review.controller.downloadUpdate()
            }
            Step {
                objectName: "updateInstall"
                text: "Install and Restart"
                visible: review.downloaded && !review.controller.installing
                enabled: review.controller.installReady && !review.controller.installationBlockReason && !review.controller.manualUpdateTest
                prominent: enabled
                onClicked: review.controller.approveInstallAndRestart(review.controller.availableVersion)
            }
            Step {
                objectName: "updateCancel"
                text: "Cancel Installation"
                visible: review.controller.installing
                onClicked: review.controller.cancelInstallation()
            }
        }
    }

    Connections {
        target: review.controller
        function onReviewRequested() { review.open() }
    }
}
