pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The decks at full size, with the playlist editor. What it shows is made when it first opens.
OperatorDialogWindow {
    id: window

    required property MusicOptions options
    required property MusicDeck first
    required property MusicDeck second

    title: "Kest Music"
    height: 720
    minimumHeight: layout.fillerDialogMinHeight
    maximumAutoWidth: KestThemeLibrary.scaled(1280)
    maximumAutoHeight: KestThemeLibrary.scaled(820)
    visible: operatorState.fillerDialogVisible

    onDismissRequested: operatorState.hideFillerDialog()
    onVisibleChanged: content.active = true

    TrackSelection { id: trackSelection }
    Loader {
        id: content

        anchors.fill: parent
        visible: window.visible
        active: window.visible

        sourceComponent: Item {
            readonly property bool asking: fillerSettingsPopup.visible || actionsA.visible || actionsB.visible || choosers.open

            onAskingChanged: window.childDialogOpen = asking

            MusicChoosers { id: choosers }
            MusicSettingsPopup { id: fillerSettingsPopup; objectName: "fillerSettingsPopup" }
            PlaylistActionsPopup {
                id: actionsA

                deck: window.first
                onFolderRequested: choosers.chooseFolder()
                onTracksRequested: choosers.chooseTracks()
            }
            PlaylistActionsPopup {
                id: actionsB

                deck: window.second
                onFolderRequested: choosers.chooseFolder()
                onTracksRequested: choosers.chooseTracks()
            }

            ColumnLayout {
                anchors { fill: parent; margins: window.dialogMargin }
                spacing: 10

                MusicWindowHeader {
                    options: window.options
                    audible: window.first.audible || window.second.audible
                    onCloseRequested: window.dismissRequested()
                    onSettingsRequested: fillerSettingsPopup.open()
                }
                RowLayout {
                    spacing: layout.fillerDialogDeckSpacing

                    FillerDeckColumn {
                        visible: window.options.deckViewMode === "dual"
                        deck: window.first
                        selection: trackSelection
                        onTracksRequested: choosers.chooseTracks()
                        onActionsRequested: actionsA.open()
                    }
                    FillerDeckColumn {
                        visible: window.options.deckViewMode === "dual"
                        deck: window.second
                        selection: trackSelection
                        onTracksRequested: choosers.chooseTracks()
                        onActionsRequested: actionsB.open()
                    }
                    ExpandedDeckEqLayout {
                        visible: window.options.deckViewMode !== "dual"
                        deck: window.options.deckViewMode === "bEq" ? window.second : window.first
                        selection: trackSelection
                        onTracksRequested: choosers.chooseTracks()
                        onActionsRequested: (deck.deckA ? actionsA : actionsB).open()
                    }
                }
            }
        }
    }
}
