import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import KestQtQuick

/// The window frame and whatever opens above a window.
Rectangle {
    id: scene

    width: 1280
    height: 820
    color: operatorState.canvasColor

    function showAll() {
        question.open()
        combo.popup.open()
        menu.popup(60, 440)
        menu.currentIndex = 1
        operatorState.toastMessage = "Ann was added to the rotation. <b>Next song</b>: Señorita"
        ++operatorState.toastSerial
    }

    ThemeFrame { id: frame; anchors { fill: parent; margins: 6 } }

    Item {
        anchors { fill: parent; margins: 12 }
        anchors { leftMargin: 12 + frame.railWidth; rightMargin: 12 + frame.rightInset }
        anchors { topMargin: 12 + frame.verticalInset; bottomMargin: 12 + frame.verticalInset }

        RowLayout {
            anchors.fill: parent
            spacing: 12

            Repeater {
                model: 3

                Rectangle {
                    id: panel

                    required property int index

                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    color: operatorState.surfaceColor
                    radius: 8

                    LunaPanel { anchors.fill: parent; headerHeight: panel.index === 2 ? 40 : 0 }
                    ThemeMaterial { anchors.fill: parent; cacheLayer: true; drawTrim: false; cornerRadius: 8; materialLayer: panel.index === 1 ? "active" : "base" }
                }
            }
        }
        OperatorComboBox { id: combo; x: 24; y: 250; width: 220; model: ["Karaoke first", "Alphabetical", "Newest", "Longest wait"]; currentIndex: 1 }
        KestIdentityPanel { x: 24; y: 20; width: 520; height: 200; appVersion: "1.0.0"; appReleaseDate: "2025-01-31"; showProgress: true; progress: 0.6; stage: "Reading the library" }
        KestIdentityPanel { x: 600; y: 20; width: 520; height: 200; appVersion: "1.0.0"; appReleaseDate: "2025-01-31"; versionInteractive: true; updateAvailable: true }
        ThemeTextureChits { x: 24; y: 640; width: 1080 }
        ToastCard { anchors { right: parent.right; top: parent.top; margins: 18; topMargin: 230 } }
    }
    OperatorContextMenu {
        id: menu

        closePolicy: Popup.NoAutoClose
        MenuItem { text: "Edit singer" }
        MenuItem { text: "Mark away" }
        MenuItem { text: "Move to top"; enabled: false }
        MenuItem { text: "Remove" }
    }
    OperatorConfirmationDialog {
        id: question

        title: "Delete Ann?"
        danger: true
        modal: false
        standardButtons: Dialog.Yes | Dialog.No

        ThemeText {
            width: question.availableWidth
            text: "Ann and her three songs leave the rotation. You can undo this."
            color: operatorState.textPrimaryColor
            wrapMode: Text.Wrap
        }
    }
}
