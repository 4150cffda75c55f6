pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

SettingsPane {
    id: pane

    readonly property var library: operatorState.library
    readonly property bool indexing: library.indexing
    readonly property bool checking: library.preflightInProgress
    readonly property int issueCount: library.preflightIssueCount
    readonly property color summaryColor: issueCount > 0 ? KestThemeLibrary.themeTextColor("#ffb86b") : operatorState.textSecondaryColor

    signal folderRequested()

    SettingsSectionHeader { text: "Library Folders"; gapAbove: 0 }
    RowLayout {
        width: parent.width
        spacing: 12

        Column {
            Layout.fillWidth: true
            spacing: 4

            SettingsText { text: "Library folders"; font { bold: true; pixelSize: KestThemeLibrary.bodyPixelSize } }
            SettingsNote { text: "Checked folders are merged into the master library."; font.pixelSize: KestThemeLibrary.smallPixelSize }
        }
        SettingsButton { text: "Add Folder"; leastWidth: 124; enabled: !pane.indexing; onClicked: pane.folderRequested() }
    }
    MediaSourceList {}
    SettingsButtons {
        SettingsButton {
            text: "Rebuild Library"
            leastWidth: 152
            enabled: !pane.indexing && pane.library.activeMediaFolderSourceCount > 0
            onClicked: pane.library.rebuildActiveMediaFolders(true)
        }
        SettingsButton {
            text: "Check Media"
            leastWidth: 116
            enabled: !pane.indexing && !pane.checking && pane.library.songCount > 0
            onClicked: pane.library.runPreflight()
        }
    }

    SettingsSectionHeader { text: "Indexing" }
    SettingsOptionRow {
        label: "Rebuild library at startup"
        enabled: !operatorState.skipStartupMediaIndex
        checked: operatorState.fullMediaRefreshAtStartup
        commitChecked: on => operatorState.fullMediaRefreshAtStartup = on
    }
    SettingsOptionRow {
        label: "Skip library scan at startup"
        checked: operatorState.skipStartupMediaIndex
        commitChecked: on => operatorState.skipStartupMediaIndex = on
    }
    SettingsProgressBar {
        visible: pane.indexing || pane.checking
        to: Math.max(1, pane.library.indexProgressTotal)
        value: pane.library.indexProgressProcessed
        indeterminate: visible && (pane.checking || pane.library.indexProgressTotal === 0)
        ToolTip.delay: 700
        ToolTip.text: pane.checking ? "Media preflight is checking files." : "Media library indexing progress."
        ToolTip.visible: hovered
    }
    SettingsNote {
        visible: pane.indexing || pane.checking
        text: pane.indexing ? pane.library.indexProgressText : pane.library.preflightSummary
        color: pane.summaryColor
        wrapMode: Text.WrapAnywhere
    }

    SettingsSectionHeader { text: "Media Issues" }
    SettingsNote {
        text: pane.issueCount === 0 && !pane.checking ? "No issues found." : pane.library.preflightSummary
        color: pane.summaryColor
    }
    SettingsMediaIssueList { visible: pane.issueCount > 0 }

    SettingsSectionHeader { text: "Search Acceleration" }
    SettingsSliderRow {
        label: "Common-word cache size"
        minimumValue: operatorState.commonSearchCacheMinimumWords
        maximumValue: operatorState.commonSearchCacheMaximumWords
        step: 100
        currentValue: operatorState.commonSearchCacheWordLimit
        valueText: currentValue + " words"
        valueCharacters: 11
        commitValue: words => operatorState.commonSearchCacheWordLimit = words
    }
    RowLayout {
        width: parent.width
        spacing: 12

        SettingsRemark { text: operatorState.commonSearchCacheStatus; elide: Text.ElideMiddle }
        SettingsButton {
            text: "Rebuild Cache"
            leastWidth: 116
            enabled: !pane.indexing
            onClicked: operatorState.rebuildCommonSearchCache()
        }
    }
}
