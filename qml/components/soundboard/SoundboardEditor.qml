import QtQuick

/// What the parts of the soundboard's window share: the selection, the edit mode and the two names being typed.
QtObject {
    id: editor

    readonly property var board: operatorState.soundboard
    readonly property bool setsArrived: board.initialized

    property int selectedClip: -1
    property int inlineEditIndex: -1
    property bool editMode: false
    property string setName: ""
    property string buttonName: ""

    readonly property bool setNameEdited: setName !== (board.sets[board.setIndex] ?? "")
    readonly property bool buttonNameEdited: selectedClip >= 0 && buttonName !== board.clips[selectedClip]
    readonly property bool unsavedChanges: board.dirty || setNameEdited || buttonNameEdited

    signal setNameFocusRequested()
    signal buttonNameFocusRequested()
    /// For the button at that index, or for a new one at -1.
    signal fileRequested(int index)

    function syncSet() {
        select(-1)
        setName = board.sets[board.setIndex] ?? ""
    }
    function selectSet(index: int) {
        if (unsavedChanges)
            return
        // Another set is remembered for the next start. The only one is not written: that would end the reading of the clip folder.
        if (index === board.setIndex)
            board.selectSet(index)
        else
            operatorState.selectSoundboardSet(index)
        syncSet()
    }
    function createSet() {
        board.createSet()
        syncSet()
        setNameFocusRequested()
    }
    function discardChanges() {
        select(-1)
        board.discardChanges()
        syncSet()
    }
    function saveSet() {
        if (buttonNameEdited && buttonName.trim() === "")
            return buttonNameFocusRequested()
        applyButtonName()
        if (operatorState.saveSoundboardSet(setName))
            syncSet()
    }

    /// Renames nothing: a name that was typed and not applied is dropped.
    function select(index: int) {
        inlineEditIndex = -1
        selectedClip = index
        buttonName = board.clips[index] ?? ""
    }
    function editClip(index: int) {
        applyButtonName()
        select(index)
        editMode = true
    }
    function activate(index: int) {
        if (editMode)
            editClip(index)
        else
            operatorState.playSoundboardClip(index)
    }
    function applyButtonName() {
        if (buttonNameEdited)
            storeButton(board.clipPath(selectedClip))
    }
    function storeButton(file: string) {
        board.editClip(selectedClip, buttonName, file)
        if (board.clips[selectedClip] === buttonName.trim())
            buttonName = buttonName.trim()
    }
    function useFile(index: int, file: string) {
        if (index >= 0)
            return storeButton(file)
        board.editClip(-1, "", file)
        editClip(board.clips.length - 1)
    }
    function moveSelected(step: int) {
        applyButtonName()
        board.moveClip(selectedClip, selectedClip + step)
        select(selectedClip + step)
    }
    /// `gap` counts the places between the buttons, from 0 before the first.
    function moveToGap(from: int, gap: int) {
        applyButtonName()
        select(-1)
        board.moveClip(from, from < gap ? gap - 1 : gap)
    }
    function deleteSelected() {
        const index = selectedClip
        select(-1)
        board.deleteClip(index)
    }

    onSetsArrivedChanged: syncSet()
    Component.onCompleted: syncSet()
}
