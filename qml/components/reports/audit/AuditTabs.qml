pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The three pages of the Session History under their tabs, and the status line that the maximized window covers.
ColumnLayout {
    id: tabs

    required property AuditLook look
    required property bool shown ///< The window is on screen.
    readonly property bool listening: shown && enabled

    signal exportRequested()

    function takeKeyboard() {
        if (!listening)
            return
        if (auditTabs.currentIndex === 1)
            access.takeKeyboard()
        else
            sessions.takeKeyboard()
    }

    spacing: 10
    onListeningChanged: Qt.callLater(takeKeyboard)
    onShownChanged: access.resetFields()

    component SizeButton: AuditButton {
        leastWidth: 38
        leastHeight: 34
        borderless: true
        font.pixelSize: tabs.look.adminControlFontSize
    }

    RowLayout {
        spacing: 8

        TabBar {
            id: auditTabs

            objectName: "auditTabs"
            Layout.fillWidth: true
            Layout.maximumWidth: 600
            Layout.preferredWidth: 600
            font.pixelSize: tabs.look.adminControlFontSize
            background: null

            AdminTabButton { text: "Sessions" }
            AdminTabButton { text: "Access" }
            AdminTabButton { text: "Network" }
        }
        Item { Layout.fillWidth: true }
        Rectangle {
            implicitWidth: Math.max(132, sizes.implicitWidth + 4)
            implicitHeight: sizes.implicitHeight + 4
            radius: 17
            color: operatorState.surfaceColor
            border.color: operatorState.borderColor
            Accessible.role: Accessible.Grouping
            Accessible.name: "Session History text size"

            RowLayout {
                id: sizes

                readonly property int offset: tabs.look.adminFontOffset

                anchors { fill: parent; margins: 2 }
                spacing: 2

                SizeButton {
                    text: "A-"
                    helpText: "Decrease Session History text size"
                    enabled: sizes.offset > tabs.look.adminMinimumFontOffset
                    onClicked: tabs.look.adjustAdminFont(-tabs.look.adminFontStep)
                }
                ReportLabel {
                    Layout.fillWidth: true
                    text: sizes.offset === 0 ? "Aa" : (sizes.offset > 0 ? "Aa +" : "Aa ") + sizes.offset
                    font { pixelSize: tabs.look.adminSmallFontSize; bold: true }
                    horizontalAlignment: Text.AlignHCenter
                }
                SizeButton {
                    text: "A+"
                    helpText: "Increase Session History text size"
                    enabled: sizes.offset < tabs.look.adminMaximumFontOffset
                    onClicked: tabs.look.adjustAdminFont(tabs.look.adminFontStep)
                }
            }
        }
        AuditButton {
            leastWidth: 104
            text: "Close"
            font.pixelSize: tabs.look.adminControlFontSize
            Accessible.name: "Close Session History"
            onClicked: operatorState.hideAuditAdmin()
        }
    }
    StackLayout {
        currentIndex: auditTabs.currentIndex
        enabled: operatorState.auditAdminUnlocked
        opacity: operatorState.auditAdminUnlocked ? 1 : 0.48

        AuditSessionsPage {
            id: sessions

            look: tabs.look
            listening: tabs.listening && enabled && auditTabs.currentIndex === 0
            onExportRequested: tabs.exportRequested()
        }
        AuditAccessPage {
            id: access

            look: tabs.look
        }
        AuditNetworkPage {
            look: tabs.look
            active: tabs.shown && auditTabs.currentIndex === 2
        }
    }
    ReportLabel {
        objectName: "auditStatusLine"
        Layout.fillWidth: true
        text: operatorState.status
        quiet: true
        font.pixelSize: tabs.look.adminTinyFontSize
    }
}
