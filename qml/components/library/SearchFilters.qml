pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// What narrows the search for songs.
Flow {
    id: filters

    readonly property int activeCount: {
        const library = operatorState.library
        return (library.providerFilter !== "") + (library.fieldFilter !== "All") + (library.wordFilter !== "All Words")
             + (library.recentFilter !== "Recently Show")
    }

    /// The change is a function that wants the text of the search, which it makes anew.
    signal changeRequested(change: var)
    signal providerChosen()

    objectName: "songSearchFilters"
    spacing: 8

    OperatorComboBox {
        objectName: "karaokeProviderFilter"
        width: 190
        height: KestThemeLibrary.scaled(30)
        Accessible.name: "Karaoke provider filter"
        textRole: "label"
        model: operatorState.library.providerOptions
        currentIndex: Math.max(0, model.findIndex(option => option.code === operatorState.library.providerFilter))
        onActivated: index => {
            filters.changeRequested(query => operatorState.library.setProviderFilter(model[index].code, query))
            filters.providerChosen()
        }
    }
    SearchFilterPill {
        objectName: "songSearchFieldFilter"
        leastWidth: 104
        label: operatorState.library.fieldFilter
        onRotated: filters.changeRequested(operatorState.library.cycleFieldFilter)
    }
    SearchFilterPill {
        leastWidth: 126
        label: operatorState.library.wordFilter
        onRotated: filters.changeRequested(operatorState.library.cycleWordFilter)
    }
    SearchFilterPill {
        leastWidth: 138
        label: operatorState.library.recentFilter
        onRotated: filters.changeRequested(operatorState.library.cycleRecentFilter)
    }
}
