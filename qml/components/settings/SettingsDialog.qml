pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "SettingsValues.js" as SettingsValues
import "ShortcutGroups.js" as ShortcutGroups

/// Every preference, in fourteen panes. There is no Apply: each control hands its change to the operator state at once.
OperatorDialogWindow {
    id: settingsWindow

    property bool built: true ///< Made in small steps beside a playing song, it would show itself with half its rows.
    property string settingsSearchText: ""
    readonly property string settingsSearchQuery: SettingsSearch.query
    readonly property bool settingsSearchActive: SettingsSearch.active
    readonly property var settingsPanes: SettingsSearch.panes
    readonly property int currentPane: operatorState.settingsPaneIndex
    readonly property string currentSettingsPaneName: paneTitleForTab(currentPane)
    readonly property bool monitorNumbersVisible: visible && ((general.item as GeneralSettingsPane)?.monitorHeld ?? false)
    property bool drawn: false ///< There has been a first picture.
    property var shortcutGroupRowCache: ({})

    readonly property int contentGutter: dialogMargin
    readonly property int settingsNavigationWidth: 218
    readonly property int roomyPanePadding: SettingsValues.paneMargin
    readonly property int settingsMaximumAutoWidth: 2 * contentGutter + settingsNavigationWidth + body.spacing
                                                    + 2 * roomyPanePadding + 38 * KestThemeLibrary.labelPixelSize

    signal typographyPreviewRequested()

    /// The pane in sight is made with the window, the others in small steps once that has been drawn.
    component PaneView: Loader {
        required property int place
        readonly property bool inSight: place === settingsWindow.currentPane
        property bool loadedOnce: false

        width: stack.width // also while out of sight, so that it is laid out when it comes up
        height: stack.height
        active: inSight || loadedOnce || settingsWindow.drawn
        asynchronous: !inSight
        onLoaded: {
            loadedOnce = true
            SettingsSearch.learnRows(place, (item as SettingsPane).rowTexts())
        }
    }

    function showPane(tabIndex: int) {
        if (tabIndex === currentPane)
            return
        finishEditing()
        operatorState.settingsPaneIndex = tabIndex
    }
    function showGeneralTab() { showPane(0) }
    function showThemeTab() { showPane(1) }
    function showMediaTab() { showPane(2) }
    function showAudioTab() { showPane(3) }
    function showAudienceTab() { showPane(7) }
    function showKeyboardTab() { showPane(8) }
    function showRecoveryTab() { showPane(11) }
    function showAdsTab() { showPane(13) }
    function showAudienceScheduledAds() { showAdsTab() }

    function applySettingsSearch(query) {
        settingsSearchText = String(query ?? "")
        if (firstMatchingPane() >= 0)
            showPane(firstMatchingPane())
    }
    function applySettingsSearchForSmoke(query) { applySettingsSearch(query) }
    function firstMatchingPane(): int { return SettingsSearch.firstMatchingPane() }
    function paneMatchCount(tabIndex: int): int { return SettingsSearch.paneMatchCount(tabIndex) }
    function paneTitleForTab(tabIndex: int): string { return (settingsPanes[tabIndex] ?? settingsPanes[0]).title }
    function anchorSlug(text) { return SettingsValues.anchorSlug(text) }

    function rebuildShortcutGroupRows() { shortcutGroupRowCache = ShortcutGroups.grouped(operatorState.hotkeyRows) }

    /// A field that goes out of sight would keep the focus, commit nothing and go on taking keys.
    function finishEditing() {
        if (paneScope.focus)
            rail.focusSearch()
    }

    objectName: "settingsWindow"
    title: "Kest Settings - " + currentSettingsPaneName
    height: 640
    minimumHeight: 520
    maximumAutoWidth: settingsMaximumAutoWidth
    visible: built && operatorState.settingsDialogVisible
    childDialogOpen: audienceBackgroundDialog.visible || settingsMediaFolderDialog.visible || recordingDestinationDialog.visible
                     || resetAudienceConfirmation.visible || clearSnapshotsQuestion.visible || ((ads.item as AdsSettingsPane)?.childDialogOpen ?? false) || keyPrompts.open

    onDismissRequested: {
        finishEditing()
        operatorState.hideSettingsDialog()
    }
    onVisibleChanged: if (!visible) finishEditing()
    onActiveFocusItemChanged: if (paneScope.activeFocus) ((stack.itemAt(currentPane) as PaneView).item as SettingsPane).reveal(activeFocusItem)
    Component.onCompleted: rebuildShortcutGroupRows()

    Connections {
        target: settingsWindow
        enabled: !settingsWindow.drawn
        function onFrameSwapped() { settingsWindow.drawn = true }
    }
    Binding {
        target: SettingsSearch
        property: "text"
        value: settingsWindow.settingsSearchText
    }
    Connections {
        target: operatorState
        function onHotkeysChanged() { settingsWindow.rebuildShortcutGroupRows() }
    }

    ColumnLayout {
        anchors { fill: parent; margins: settingsWindow.contentGutter }
        spacing: settingsWindow.dialogSpacing + 4

        DialogHeader {
            title: settingsWindow.currentSettingsPaneName
            onCloseRequested: settingsWindow.dismissRequested()
        }
        RowLayout {
            id: body

            spacing: 16

            SettingsNavigationRail {
                id: rail

                Layout.preferredWidth: settingsWindow.settingsNavigationWidth
                Layout.minimumWidth: 190
                Layout.fillHeight: true
                currentIndex: settingsWindow.currentPane
                onPaneRequested: tabIndex => settingsWindow.showPane(tabIndex)
                onSearchRequested: text => settingsWindow.applySettingsSearch(text)
            }
            FocusScope {
                id: paneScope

                Layout.fillWidth: true
                Layout.fillHeight: true

                StackLayout {
                    id: stack

                    objectName: "settingsPaneStack"
                    anchors.fill: parent
                    currentIndex: settingsWindow.currentPane

                    PaneView {
                        id: general

                        place: 0
                        sourceComponent: GeneralSettingsPane {
                            onTypographyPreviewRequested: settingsWindow.typographyPreviewRequested()
                        }
                    }
                    PaneView { place: 1; sourceComponent: ThemeSettingsPane {} }
                    PaneView {
                        place: 2
                        sourceComponent: MediaSettingsPane { onFolderRequested: settingsMediaFolderDialog.open() }
                    }
                    PaneView { place: 3; sourceComponent: AudioSettingsPane {} }
                    PaneView { place: 4; sourceComponent: PlaybackSettingsPane {} }
                    PaneView { place: 5; sourceComponent: MusicSettingsPane {} }
                    PaneView {
                        place: 6
                        sourceComponent: RecordingSettingsPane { onFolderRequested: recordingDestinationDialog.open() }
                    }
                    PaneView {
                        place: 7
                        sourceComponent: AudienceSettingsPane {
                            onBackgroundImageRequested: audienceBackgroundDialog.open()
                            onResetRequested: resetAudienceConfirmation.open()
                        }
                    }
                    PaneView {
                        place: 8
                        sourceComponent: KeyboardSettingsPane { groupRows: settingsWindow.shortcutGroupRowCache }
                    }
                    PaneView { place: 9; sourceComponent: StatisticsSettingsPane { onClearRequested: clearSnapshotsQuestion.open() } }
                    PaneView { place: 10; sourceComponent: RemoteSettingsPane {} }
                    PaneView { place: 11; sourceComponent: RecoverySettingsPane {} }
                    PaneView { place: 12; sourceComponent: UpdatesSettingsPane {} }
                    PaneView { id: ads; place: 13; sourceComponent: AdsSettingsPane {} }
                }
            }
        }
    }

    PathChooser {
        id: audienceBackgroundDialog

        objectName: "audienceBackgroundDialog"
        title: "Choose Audience Background"
        nameFilters: ["Images (*.png *.jpg *.jpeg *.bmp *.webp)", "All files (*)"]
        onAccepted: operatorState.setAudienceBackgroundImage(selectedFile)
    }
    PathChooser {
        id: settingsMediaFolderDialog

        objectName: "settingsMediaFolderDialog"
        title: "Choose Media Folder"
        fileMode: PathChooser.Folder
        onAccepted: operatorState.library.addMediaFolderSource(selectedFolder)
    }
    PathChooser {
        id: recordingDestinationDialog

        objectName: "recordingDestinationDialog"
        title: "Choose Recording Folder"
        fileMode: PathChooser.Folder
        onAccepted: operatorState.recording.setDestinationFolderUrl(selectedFolder)
    }
    ResetAudienceConfirmation { id: resetAudienceConfirmation }
    ClearSnapshotsQuestion { id: clearSnapshotsQuestion }
    ActionKeyPrompts {
        id: keyPrompts

        showing: operatorState.focusedWindow === settingsWindow
    }
    Instantiator {
        model: operatorState.dialogScreenRows.length

        MonitorNumberWindow {
            required property int index

            visible: settingsWindow.monitorNumbersVisible
            screenRow: operatorState.dialogScreenRows[index] ?? ({})
        }
    }
}
