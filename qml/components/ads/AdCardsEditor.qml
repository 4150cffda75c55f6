pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "AdCardRules.js" as Rules

/// The venue's ads: when they run, the stored cards, and one draft. The list is not read again while a draft is being
/// edited, so a save or a delete finds its card anew in whatever is stored by then.
ColumnLayout {
    id: editor

    property var cards: []
    property int selectedIndex: -1 ///< -1 for no card or a new one
    property var draft: ({})
    property bool dirty: false
    property string errorText: ""
    property bool moreTimesVisible: false
    readonly property bool formOpen: selectedIndex >= 0 || dirty
    readonly property var upcomingSlots: operatorState.upcomingAudienceAdSlots
    readonly property bool dialogOpen: sourceDialog.visible || deleteDialog.visible

    /// The form has opened below the list; whoever scrolls the editor brings this field into sight.
    signal revealRequested(Item field)

    function storedCards(): var { return JSON.parse(operatorState.scheduledAudienceAdsJson) }
    function reload() {
        if (dirty)
            return
        const shown = cards[selectedIndex]
        cards = storedCards()
        if (shown)
            show(Rules.placeOf(cards, shown, selectedIndex))
    }
    function show(index: int) {
        dirty = false
        errorText = ""
        selectedIndex = index
        draft = index < 0 ? {} : JSON.parse(JSON.stringify(cards[index]))
    }
    function select(index: int) {
        show(index)
        reveal.restart()
    }
    function add() {
        show(-1)
        draft = Rules.newCard()
        dirty = true
        form.firstField.forceActiveFocus()
        reveal.restart()
    }
    function edit(key: string, value: var) {
        draft = Object.assign({}, draft, { [key]: value })
        dirty = true
        errorText = ""
    }
    function finishTime(key: string, value: string) {
        const time = Rules.formattedTime(value)
        if (time !== draft[key])
            edit(key, time)
    }
    function save() {
        finishTime("startTime", draft.startTime ?? "")
        finishTime("endTime", draft.endTime ?? "")
        errorText = Rules.complaint(draft)
        if (errorText !== "")
            return
        const list = storedCards(), found = selectedIndex < 0 ? -1 : Rules.placeOf(list, cards[selectedIndex], selectedIndex)
        const place = found < 0 ? list.length : found
        if (place >= Rules.maximumCards) {
            errorText = "There is room for " + Rules.maximumCards + " ads. Delete one first."
            return
        }
        list[place] = draft
        store(list)
        show(place)
    }
    function remove(card: var, index: int) {
        const list = storedCards(), place = Rules.placeOf(list, card, index)
        store(list.filter((_, at) => at !== place))
    }
    function store(list: var) {
        show(-1)
        operatorState.setScheduledAudienceAdsJson(JSON.stringify(list))
        reload()
    }
    function slotText(slot: var): string { return Rules.slotLabel(slot) + "  ·  " + slot.title }

    objectName: "adCardsEditor"
    Layout.minimumWidth: 0
    Layout.preferredWidth: 0
    spacing: 14
    Component.onCompleted: reload()

    Connections {
        target: operatorState
        function onScheduledAudienceAdsChanged() { editor.reload() }
    }
    Timer { id: reveal; interval: 50; onTriggered: editor.revealRequested(form.firstField) } // once it is laid out

    RowLayout {
        ColumnLayout {
            AdText { text: "Ad Cards"; strong: true; font.pixelSize: KestThemeLibrary.titlePixelSize }
            AdText { text: "Messages and media for the moments between singers." }
        }
        OperatorButton {
            objectName: "adNewCardButton"
            text: "New Ad"
            enabled: !editor.dirty && editor.cards.length < Rules.maximumCards
            outlined: true
            onClicked: editor.add()
        }
    }
    RowLayout {
        spacing: 10

        AdText { Layout.fillWidth: false; text: "Rotate every" }
        OperatorSpinBox {
            from: 10
            to: 3600
            editable: true
            value: operatorState.scheduledAudienceAdIntervalSeconds
            Accessible.name: "Ad rotation interval in seconds"
            onValueModified: operatorState.scheduledAudienceAdIntervalSeconds = value
        }
        AdText { text: "seconds" }
    }
    ColumnLayout {
        spacing: 8

        RowLayout {
            AdText { text: "Next ad · local time"; strong: true }
            OperatorButton {
                objectName: "adMoreTimesButton"
                visible: editor.upcomingSlots.length > 1
                text: editor.moreTimesVisible ? "Fewer times" : "More times"
                Accessible.description: editor.moreTimesVisible ? "Schedule expanded" : "Schedule collapsed"
                onClicked: editor.moreTimesVisible = !editor.moreTimesVisible
            }
        }
        AdText {
            objectName: "adNextSlotSummary"
            visible: text !== ""
            text: editor.upcomingSlots.length > 0 ? editor.slotText(editor.upcomingSlots[0]) : ""
            color: operatorState.textPrimaryColor
            font.pixelSize: KestThemeLibrary.bodyPixelSize
        }
        AdText {
            visible: editor.moreTimesVisible && text !== ""
            text: Array.from(editor.upcomingSlots).slice(1).map(editor.slotText).join("\n")
            lineHeight: 1.3
        }
        AdText {
            text: editor.upcomingSlots.length > 0 ? "Between performances."
                : editor.cards.length > 0 ? "No ads scheduled in the next 24 hours." : "Save an ad to see its next time."
            font.pixelSize: KestThemeLibrary.smallPixelSize
        }
    }
    AdPanel {
        visible: editor.cards.length === 0 && !editor.dirty
        margins: 20
        spacing: 8

        AdText { text: "Give the break a purpose"; strong: true }
        AdText {
            text: "Create a welcome message, a venue promotion, or a sponsor video. Set its hours and duration, then let Kest rotate it between performances."
        }
        OperatorButton { text: "Create First Ad"; prominent: true; onClicked: editor.add() }
    }
    AdCardList {
        Layout.fillWidth: true
        spacing: editor.spacing
        cards: editor.cards
        selectedIndex: editor.selectedIndex
        editable: !editor.dirty
        whole: editor.formOpen // the form stands below, and must stay where it has been scrolled to
        onEditRequested: index => editor.select(index)
    }
    AdCardForm {
        id: form

        visible: editor.formOpen
        draft: editor.draft
        isNew: editor.selectedIndex < 0
        dirty: editor.dirty
        errorText: editor.errorText
        onEdited: (key, value) => editor.edit(key, value)
        onTimeFinished: (key, value) => editor.finishTime(key, value)
        onFileRequested: sourceDialog.open()
        onSaveRequested: editor.save()
        onCloseRequested: {
            editor.show(-1)
            editor.reload()
        }
        onDeleteRequested: {
            deleteDialog.card = editor.cards[editor.selectedIndex]
            deleteDialog.open()
        }
    }

    PathChooser {
        id: sourceDialog

        title: "Choose Ad Source"
        nameFilters: editor.draft.mediaType === "image" ? ["Images (*.png *.jpg *.jpeg *.webp *.bmp)"]
                                                        : ["Videos (*.mp4 *.mov *.mkv *.webm *.avi)", "All files (*)"]
        onAccepted: if (form.visible) editor.edit("mediaPath", selectedFile)
    }
    OperatorConfirmationDialog {
        id: deleteDialog

        property var card: null

        objectName: "adDeleteDialog"
        title: "Delete this ad?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        warning: true
        onAccepted: editor.remove(card, editor.selectedIndex)
        contentItem: AdText { text: deleteDialog.card?.title ?? ""; strong: true }
    }
}
