import QtQuick
import QtQuick.Layouts

/// The product's name, version and start-up progress. It also serves before any theme exists: all it shows is given.
Rectangle {
    id: panel

    property string appVersion: ""
    property string appReleaseDate: ""
    property bool showProgress: false
    property string stage: ""
    property real progress: 0
    property real panelRadius: 8
    property bool showRail: true
    property color backgroundColor: "#111318"
    property color textPrimaryColor: "#F4F5F7"
    property color textSecondaryColor: "#AEB5BF"
    property color railColor: "#2FB463"
    property color trackColor: "#303641"
    property color fillColor: "#4F9BFF"
    property bool versionInteractive: false
    property bool updateAvailable: false

    signal versionRequested()

    radius: panelRadius
    color: backgroundColor
    border.width: 0
    clip: true

    component Line: Text {
        Layout.fillWidth: true
        textFormat: Text.PlainText
        elide: Text.ElideRight
    }

    Item {
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: 7
        clip: true
        visible: panel.showRail

        Rectangle { // as wide as the panel, so that the rail follows its rounded corners
            width: panel.width
            height: panel.height
            radius: panel.radius
            color: panel.railColor
        }
    }
    ColumnLayout {
        anchors { fill: parent; leftMargin: panel.showRail ? 38 : 0; rightMargin: 24; topMargin: 24; bottomMargin: 22 }
        spacing: 20

        RowLayout {
            Layout.fillWidth: true
            spacing: 12

            ColumnLayout {
                Layout.fillWidth: true
                spacing: 0

                Line {
                    text: "Kest Karaoke"
                    color: panel.textPrimaryColor
                    font.pixelSize: 35
                    font.bold: true
                }
            }
            ColumnLayout {
                Layout.preferredWidth: 170
                spacing: 2

                FocusScope {
                    id: versionLink

                    Layout.fillWidth: true
                    Layout.preferredHeight: panel.updateAvailable ? 48 : 28
                    visible: panel.versionInteractive
                    activeFocusOnTab: visible

                    Accessible.role: Accessible.Link
                    Accessible.name: "Version " + panel.appVersion + (panel.updateAvailable ? " — Update available" : " — Software Updates")
                    Accessible.onPressAction: panel.versionRequested()
                    Keys.onReturnPressed: panel.versionRequested()
                    Keys.onSpacePressed: panel.versionRequested()

                    Rectangle {
                        anchors.fill: parent
                        radius: 3
                        color: "transparent"
                        border.width: versionLink.activeFocus ? 1 : 0
                        border.color: panel.fillColor
                    }
                    Text {
                        anchors.fill: parent
                        text: "Version " + panel.appVersion + (panel.updateAvailable ? "\nUpdate available" : "")
                        textFormat: Text.PlainText
                        color: panel.fillColor
                        font { pixelSize: 13; bold: true; underline: true }
                        horizontalAlignment: Text.AlignRight
                        verticalAlignment: Text.AlignVCenter
                    }
                    MouseArea {
                        anchors.fill: parent
                        cursorShape: Qt.PointingHandCursor
                        onClicked: {
                            versionLink.forceActiveFocus()
                            panel.versionRequested()
                        }
                    }
                }
                Line {
                    visible: !panel.versionInteractive
                    text: panel.appVersion ? "Version " + panel.appVersion : ""
                    color: panel.textPrimaryColor
                    font.pixelSize: 13
                    font.bold: true
                    horizontalAlignment: Text.AlignRight
                }
                Line {
                    text: panel.appReleaseDate ? "Released " + panel.appReleaseDate : ""
                    color: panel.textSecondaryColor
                    font.pixelSize: 12
                    horizontalAlignment: Text.AlignRight
                }
            }
        }
        Rectangle {
            Layout.fillWidth: true
            Layout.preferredHeight: 1
            Layout.topMargin: 4
            Layout.bottomMargin: 4
            color: panel.trackColor
            opacity: 0.8
        }
        Rectangle {
            id: track

            Layout.fillWidth: true
            Layout.preferredHeight: panel.showProgress ? 5 : 0
            radius: 2
            color: panel.trackColor
            visible: panel.showProgress

            Rectangle {
                width: track.width * Math.max(0, Math.min(1, panel.progress))
                height: track.height
                radius: 2
                color: panel.fillColor

                Behavior on width { NumberAnimation { duration: 160 } }
            }
        }
        Line {
            visible: panel.showProgress && panel.stage.length > 0
            text: panel.stage
            color: panel.textSecondaryColor
            font.pixelSize: 13
        }
        Item {
            Layout.fillHeight: true
            visible: !panel.showProgress
        }
    }
}
