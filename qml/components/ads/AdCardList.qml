pragma ComponentBehavior: Bound
import QtQuick
import "AdCardRules.js" as Rules

/// The stored cards. Making a hundred rows at once would hold up a song's lyrics, so those beyond the first screenful
/// follow a few at a time, once the list is in sight.
Column {
    id: list

    required property var cards
    required property int selectedIndex
    required property bool editable
    property bool whole: false ///< Every row is needed now.
    property int madeRows: 7

    signal editRequested(int index)

    visible: cards.length > 0
    onWholeChanged: {
        madeRows = Rules.maximumCards
        forceLayout()
    }

    Timer {
        interval: 20
        repeat: true
        running: list.visible && list.madeRows < list.cards.length
        onTriggered: list.madeRows += 2
    }
    Repeater {
        model: Rules.maximumCards // the rows stay while their cards change, come and go

        Loader {
            id: place

            required property int index

            width: list.width
            active: index < Math.min(list.madeRows, list.cards.length)
            visible: active
            sourceComponent: AdCardRow {
                card: list.cards[place.index] ?? Rules.newCard()
                selected: place.index === list.selectedIndex
                editable: list.editable
                onEditRequested: list.editRequested(place.index)
            }
        }
    }
}
