pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The theme's fonts, and samples of the controls at the present sizes.
OperatorDialogWindow {
    id: previewWindow

    objectName: "typographyPreviewWindow"
    title: "Kest Typography Preview"
    minimumWidth: 780
    minimumHeight: 560
    onDismissRequested: visible = false
    onVisibleChanged: content.active = true

    // The window is made with the program; its content waits until somebody looks.
    Loader {
        id: content

        anchors { fill: parent; margins: 24 }
        active: false
        sourceComponent: ColumnLayout {
            spacing: 18

            DialogHeader { title: "Typography Preview"; onCloseRequested: previewWindow.visible = false }
            RowLayout {
                spacing: 14

                SampleText { text: "Body: " + KestThemeLibrary.bodyFont; quiet: true }
                SampleText { text: "Title: " + KestThemeLibrary.titleFont; quiet: true }
                SampleText {
                    Layout.fillWidth: false
                    Layout.minimumWidth: 72
                    text: operatorState.applicationFontSize + " px"
                    font.bold: true
                    horizontalAlignment: Text.AlignRight
                }
            }
            RowLayout {
                spacing: 18

                FontRail { Layout.fillWidth: false; Layout.preferredWidth: 270; Layout.fillHeight: true }
                Rectangle { Layout.preferredWidth: 3; Layout.fillHeight: true; radius: 2; color: operatorState.accentColor; opacity: 0.78 }
                OperatorScrollView {
                    id: previewScroll

                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    Layout.rightMargin: -12 // the scroll bar runs beside the samples
                    rightPadding: 12

                    TypographySamples { width: Math.max(720, previewScroll.availableWidth) }
                }
            }
        }
    }
}
