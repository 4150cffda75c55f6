import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Which version runs, which one is on offer, and the steps from one to the other. Nothing is fetched or installed
/// without a click here.
OperatorConfirmationDialog {
    id: review

    required property var controller ///< the update controller

    readonly property bool idle: controller.busy === false // a controller that cannot fetch does not say
    readonly property bool downloaded: Boolean(controller.downloadedPath)
    readonly property bool downloading: controller.busy === true && controller.updateAvailable && !downloaded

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
            visible: review.downloading
            value: review.controller.downloadProgress ?? 0
            palette { dark: operatorState.accentColor; midlight: operatorState.borderColor }
        }
        Words {
            text: review.downloaded && review.controller.installationBlockReason !== review.controller.status
                  ? review.controller.installationBlockReason : ""
            color: operatorState.statusColors.warning
        }
        RowLayout {
            Layout.topMargin: 14
            Layout.alignment: Qt.AlignHCenter
            spacing: 16

            Step {
                objectName: "updateCheck"
                text: "Check Now"
                enabled: review.idle && review.controller.enabled
                onClicked: review.controller.checkForUpdates()
            }
            Step {
                objectName: "updateDownload"
                text: "Download"
                visible: review.controller.updateAvailable && !review.downloaded
                enabled: review.idle
                onClicked: review.controller.downloadUpdate()
            }
            Step {
                objectName: "updateInstall"
                text: "Install and Restart"
                visible: review.downloaded && !review.controller.installing
                enabled: review.controller.installReady === true && !review.controller.installationBlockReason && !review.controller.manualUpdateTest
                prominent: enabled
                onClicked: review.controller.approveInstallAndRestart(review.controller.availableVersion)
            }
            Step {
                objectName: "updateCancel"
                text: "Cancel Installation"
                visible: review.controller.installing === true
                onClicked: review.controller.cancelInstallation()
            }
        }
    }

    Connections {
        target: review.controller
        function onReviewRequested() { review.open() }
    }
}
