import QtQuick
import QtQuick.Layouts
import "../remote/SingerInitial.js" as SingerInitial

/// One request: who wants to sing what, and the operator's answer to it.
HoverRow {
    id: row

    required property int index
    required property var request
    required property real singerWidth
    required property bool showsTimes
    required property bool answerable

    readonly property string requestState: request.state ?? ""
    readonly property bool pending: requestState === "pending"
    /// A regular's two badges leave the name nothing in a small row, and colours, buttons and message tell the state too.
    readonly property bool showsState: request.venueRegular !== true
        || width >= KestThemeLibrary.scaled(showsTimes ? 580 : 400)
    readonly property RemoteRequestLook look: RemoteRequestLook { requestState: row.requestState }
    readonly property string remoteStateLabel: look.label
    readonly property color remoteStateFill: look.fill
    readonly property color remoteStateColor: look.textColor

    /// Requests that came in since the rows were drawn have pushed this one down.
    function currentIndex(): int {
        return operatorState.remoteQueueRequestRows.findIndex(request => request.id === row.request.id)
    }

    component AnswerButton: OperatorButton {
        property bool held: false ///< Until its click has been delivered.

        onPressedChanged: pressed ? held = true : Qt.callLater(() => held = pressed)
        Layout.preferredWidth: KestThemeLibrary.scaled(36)
        Layout.preferredHeight: KestThemeLibrary.scaled(30)
        borderless: true
        commandLabelMode: "icon"
    }
    component Badge: Rectangle {
        property alias text: label.text
        property real leastWidth: 0

        Layout.preferredWidth: Math.max(leastWidth, label.implicitWidth + 16)
        Layout.preferredHeight: 20
        radius: 5
        opacity: 0.95

        ThemeText {
            id: label

            anchors.centerIn: parent
            color: "#ffffff"
            font { pixelSize: KestThemeLibrary.scaled(10); bold: true }
        }
    }

    height: KestThemeLibrary.scaled(62)
    radius: 0

    Rectangle {
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: row.pending ? 4 : 2
        color: row.remoteStateColor
        opacity: row.pending ? 0.95 : 0.45
    }
    RowLayout {
        anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
        spacing: 12

        Rectangle {
            Layout.preferredWidth: KestThemeLibrary.scaled(36)
            Layout.preferredHeight: KestThemeLibrary.scaled(36)
            radius: 6
            color: row.remoteStateFill
            opacity: row.pending ? 1 : 0.78

            ThemeText {
                anchors.centerIn: parent
                text: SingerInitial.initial(row.request.singer)
                color: "#ffffff"
                font { pixelSize: KestThemeLibrary.scaled(16); bold: true }
            }
        }
        ColumnLayout {
            Layout.minimumWidth: 0
            spacing: 1
            clip: true

            ThemeText {
                Layout.fillWidth: true
                text: row.request.title ?? ""
                color: operatorState.textPrimaryColor
                font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                elide: Text.ElideRight
            }
            RowLayout {
                spacing: 8

                ThemeText {
                    Layout.fillWidth: true
                    Layout.preferredWidth: Math.ceil(implicitWidth)
                    Layout.maximumWidth: Math.min(Math.ceil(implicitWidth), row.singerWidth)
                    text: row.request.singer ?? ""
                    color: operatorState.textSecondaryColor
                    font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 8
                    elide: Text.ElideRight
                }
                Badge {
                    text: "Regular"
                    visible: row.request.venueRegular === true
                    color: "#197a45"
                }
                Badge {
                    text: row.remoteStateLabel
                    leastWidth: 56
                    visible: row.showsState
                    color: row.remoteStateFill
                }
                ThemeText {
                    Layout.fillWidth: true
                    Layout.preferredWidth: 1
                    text: row.request.message ?? ""
                    color: row.remoteStateColor
                    font.pixelSize: KestThemeLibrary.scaled(10)
                    elide: Text.ElideRight
                }
            }
        }
        ThemeText {
            Layout.preferredWidth: KestThemeLibrary.scaled(70)
            visible: row.showsTimes
            text: row.request.duration || "Unknown"
            color: operatorState.textSecondaryColor
            font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(11) }
            horizontalAlignment: Text.AlignRight
            elide: Text.ElideRight
        }
        ThemeText {
            Layout.preferredWidth: KestThemeLibrary.scaled(92)
            visible: row.showsTimes
            text: row.request.createdAt ?? ""
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(10)
            horizontalAlignment: Text.AlignRight
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 8
            elide: Text.ElideLeft // the time matters more than the day
        }
        RowLayout {
            Layout.preferredWidth: KestThemeLibrary.scaled(82)
            Layout.minimumWidth: Layout.preferredWidth
            Layout.maximumWidth: Layout.preferredWidth
            enabled: row.answerable || add.held || deny.held // which know their request
            spacing: 4

            AnswerButton {
                id: add

                commandText: "Add"
                commandIcon: "+"
                visible: row.pending && row.request.canAdd === true
                helpText: KestHelpLibrary.tip("remoteRequestAdd")
                onClicked: operatorState.acceptRemoteQueueRequest(row.currentIndex())
            }
            AnswerButton {
                id: deny

                Layout.alignment: Qt.AlignRight // never where Add stands in the next row
                commandText: "Deny"
                commandIcon: "x"
                destructive: true
                visible: row.pending || row.requestState === "failed"
                helpText: KestHelpLibrary.tip("remoteRequestDeny")
                onClicked: operatorState.denyRemoteQueueRequest(row.currentIndex())
            }
            ThemeText {
                Layout.fillWidth: true
                visible: !row.pending && row.requestState !== "failed"
                text: row.requestState.toUpperCase()
                color: row.remoteStateColor
                font { pixelSize: KestThemeLibrary.scaled(10); bold: true }
                horizontalAlignment: Text.AlignRight
                elide: Text.ElideRight
            }
        }
    }
}
