pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The requests that the singers' service answered, the newest at the bottom.
ColumnLayout {
    id: page

    required property AuditLook look
    required property bool active ///< The page is on screen.
    readonly property var columns: [
        { label: "Time", width: 176 }, { label: "Status", width: 72 }, { label: "Route", width: 122 },
        { label: "Peer", width: 156 }, { label: "Identity", width: 176 }, { label: "Path", width: 1 }
    ]
    readonly property var widths: columns.map(column => look.widened(column.width))
    readonly property color errorColor: look.statusColor("error")

    spacing: 10

    component Small: ReportLabel { font.pixelSize: page.look.adminSmallFontSize }
    component Tiny: ReportLabel { quiet: true; font.pixelSize: page.look.adminTinyFontSize }

    RowLayout {
        spacing: 8

        ReportLabel { Layout.fillWidth: true; text: "Recent network requests"; font { pixelSize: page.look.adminHeadingFontSize; bold: true } }
        Small { text: networkRequestList.count + " cached"; quiet: true }
        AuditButton {
            leastWidth: 104
            text: "Flush"
            helpText: "Write pending network request rows to disk"
            font.pixelSize: page.look.adminControlFontSize
            onClicked: operatorState.flushNetworkRequestLog()
        }
    }
    Rectangle {
        Layout.fillWidth: true
        implicitHeight: 46
        radius: 6
        color: page.look.translucentColor(operatorState.raisedColor, 0.24)
        border.color: operatorState.borderColor

        RowLayout {
            anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
            spacing: 8

            Tiny { text: "JSONL"; font.bold: true }
            ThemeText {
                Layout.fillWidth: true
                text: operatorState.networkRequestLogPath
                color: operatorState.textPrimaryColor
                font.pixelSize: page.look.adminSmallFontSize
                elide: Text.ElideMiddle
            }
        }
    }
    Rectangle {
        Layout.fillWidth: true
        Layout.fillHeight: true
        radius: 7
        color: operatorState.surfaceColor
        border.color: operatorState.borderColor

        ColumnLayout {
            anchors { fill: parent; margins: 10 }
            spacing: 8

            RowLayout {
                Layout.leftMargin: 10
                spacing: 10

                Repeater {
                    model: page.columns

                    Tiny {
                        required property int index
                        required property var modelData

                        Layout.preferredWidth: page.widths[index]
                        Layout.fillWidth: modelData.width === 1
                        text: modelData.label
                        font.bold: true
                        fontSizeMode: Text.HorizontalFit
                    }
                }
            }
            ReportList {
                id: networkRequestList

                Layout.fillWidth: true
                Layout.fillHeight: true
                rows: page.active ? Array.from(operatorState.networkRequestRows) : []
                Accessible.name: "Network request log"
                onCountChanged: Qt.callLater(positionViewAtEnd)

                delegate: Rectangle {
                    id: line

                    required property int index
                    required property string rowKey
                    readonly property var row: networkRequestList.rowOf(rowKey)
                    readonly property bool refused: row.status >= 400

                    width: networkRequestList.width
                    height: page.look.heightened(58)
                    radius: 5
                    color: index % 2 === 0 ? page.look.translucentColor(operatorState.raisedColor, 0.2) : "transparent"

                    RowLayout {
                        anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                        spacing: 10

                        Tiny { Layout.preferredWidth: page.widths[0]; text: line.row.when || "—"; fontSizeMode: Text.HorizontalFit }
                        Small {
                            Layout.preferredWidth: page.widths[1]
                            text: line.row.status || "—"
                            color: line.refused ? page.errorColor : operatorState.textPrimaryColor
                            font.bold: line.refused
                        }
                        Small { Layout.preferredWidth: page.widths[2]; text: line.row.route || "—" }
                        Small { Layout.preferredWidth: page.widths[3]; text: line.row.peer || "—"; quiet: true; fontSizeMode: Text.HorizontalFit }
                        Column {
                            Layout.preferredWidth: page.widths[4]
                            spacing: 1

                            Small { width: parent.width; text: line.row.identityName || "—" }
                            Tiny {
                                width: parent.width
                                visible: text !== ""
                                text: line.row.identityEmail || line.row.note || ""
                                color: line.row.note ? page.errorColor : operatorState.textSecondaryColor
                            }
                        }
                        Column {
                            Layout.fillWidth: true
                            Layout.preferredWidth: 0
                            spacing: 1

                            Small { width: parent.width; text: (line.row.method ?? "") + " " + (line.row.path || "—") }
                            Tiny { width: parent.width; text: (line.row.bytes ?? 0) + " bytes · " + (line.row.contentType ?? "") }
                        }
                    }
                }
            }
            ReportLabel {
                Layout.alignment: Qt.AlignHCenter
                visible: networkRequestList.count === 0
                text: "No network requests recorded"
                quiet: true
                font.pixelSize: page.look.adminControlFontSize
            }
        }
    }
}
