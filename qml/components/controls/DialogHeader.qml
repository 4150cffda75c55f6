import QtQuick
import QtQuick.Layouts

/// The title bar inside a tool window or a question: title, action buttons, close button.
Rectangle {
    id: header

    property string title: ""
    property string subtitle: ""
    property bool centerActions: false
    property int horizontalPadding: KestThemeLibrary.luna ? 5 : 0
    property int verticalPadding: KestThemeLibrary.luna ? 5 : 0
    property int titlePixelSize: Math.max(22, KestThemeLibrary.titlePixelSize + 1)
    property alias actions: actionRow.data
    property alias closeFocusPolicy: closeButton.focusPolicy

    signal closeRequested()

    Layout.fillWidth: true
    implicitHeight: Math.max(subtitle ? 48 : KestThemeLibrary.luna ? 44 : 34, texts.implicitHeight + 2 * verticalPadding)
    color: "transparent"

    LunaPanel {
        anchors.fill: parent
        headerHeight: height
    }
    RowLayout {
        anchors { fill: parent; leftMargin: header.horizontalPadding; rightMargin: header.horizontalPadding }
        anchors { topMargin: header.verticalPadding; bottomMargin: header.verticalPadding }
        spacing: 10

        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.minimumWidth: 0
            Layout.preferredWidth: header.centerActions ? 96 : -1

            Column {
                id: texts

                width: parent.width
                anchors.verticalCenter: parent.verticalCenter

                ThemeText {
                    width: parent.width
                    text: header.title
                    color: KestThemeLibrary.luna ? "#FFFFFF" : operatorState.textPrimaryColor
                    font.family: KestThemeLibrary.titleFont
                    font.pixelSize: header.titlePixelSize
                    font.bold: true
                    elide: Text.ElideRight
                }
                ThemeText {
                    width: parent.width
                    visible: header.subtitle.length > 0
                    text: header.subtitle
                    color: KestThemeLibrary.luna ? "#FFFFFF" : operatorState.textSecondaryColor
                    font.pixelSize: KestThemeLibrary.smallPixelSize
                    elide: Text.ElideRight
                }
            }
        }
        RowLayout {
            id: actionRow

            Layout.fillWidth: false
            spacing: 8
        }
        Item {
            Layout.fillWidth: header.centerActions
            Layout.fillHeight: true
            Layout.preferredWidth: 96
            Layout.minimumWidth: closeButton.width

            DialogAnswerButton {
                id: closeButton

                objectName: "dialogCloseButton"
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: Math.max(96, implicitWidth)
                height: 34
                text: "× Close"
                destructive: KestThemeLibrary.luna
                onClicked: header.closeRequested()
            }
        }
    }
}
