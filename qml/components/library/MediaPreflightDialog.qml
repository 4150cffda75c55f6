pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The songs whose files are missing or cannot be read.
OperatorDialogWindow {
    id: preflightWindow

    readonly property int preflightMaximumAutoWidth: 2 * dialogMargin + 52 * KestThemeLibrary.labelPixelSize
    readonly property int preflightMaximumAutoHeight: 2 * dialogMargin + 112 + 24 * KestThemeLibrary.labelPixelSize
    readonly property bool checking: operatorState.library.preflightInProgress

    title: "Kest Media Preflight"
    height: 560
    minimumHeight: 420
    maximumAutoWidth: preflightMaximumAutoWidth
    maximumAutoHeight: preflightMaximumAutoHeight
    visible: operatorState.library.preflightIssuesVisible
    onDismissRequested: operatorState.library.hidePreflightIssues()

    ColumnLayout {
        anchors { fill: parent; margins: preflightWindow.dialogMargin }
        spacing: 10
        palette.mid: operatorState.textSecondaryColor // of scroll bars

        DialogHeader {
            title: "Media Issues"
            onCloseRequested: operatorState.library.hidePreflightIssues()
            actions: OperatorButton {
                objectName: "preflightRunAgain"
                Layout.minimumWidth: 94
                text: "Run Again"
                enabled: !preflightWindow.checking && !operatorState.library.indexing
                onClicked: operatorState.library.runPreflight()
            }
        }
        ThemeText {
            Layout.fillWidth: true
            text: operatorState.library.preflightSummary
            color: issueList.count > 0 ? KestThemeLibrary.themeTextColor("#ffb86b") : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(13)
            wrapMode: Text.Wrap
        }
        ListView {
            id: issueList

            objectName: "preflightIssueList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            model: operatorState.library.preflightIssueModel
            spacing: 4
            clip: true
            reuseItems: true
            cacheBuffer: Math.max(240, 2 * height)
            boundsBehavior: Flickable.StopAtBounds
            highlightMoveDuration: 0
            focus: true
            activeFocusOnTab: true
            ScrollBar.vertical: ScrollBar { minimumSize: 0.05 }
            Keys.onReturnPressed: operatorState.library.revealPreflightIssue(currentIndex)
            Keys.onPressed: event => AccessibleListKeys.handleNavigation(issueList, event)
            delegate: MediaIssueRow {
                width: issueList.width
                current: issueList.currentIndex === index
                onPicked: {
                    issueList.currentIndex = index
                    issueList.forceActiveFocus()
                }
            }

            ThemeText {
                anchors.centerIn: parent
                visible: issueList.count === 0 && !preflightWindow.checking
                text: "No media issues"
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(16)
            }
        }
    }
}
