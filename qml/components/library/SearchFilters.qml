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

    component SearchFilterPill: Button {
        id: pill

        property string label: ""
        property string helpText: "Change search filter: " + label

        signal rotated()

        text: label
        focusPolicy: Qt.TabFocus
        implicitHeight: KestThemeLibrary.room(30)
        leftPadding: 13
        rightPadding: 13
        font { family: KestThemeLibrary.bodyFont; pixelSize: KestThemeLibrary.scaled(14) }
        Accessible.name: helpText
        ToolTip.delay: 700
        ToolTip.text: helpText
        ToolTip.visible: hovered
        onClicked: rotated()

        contentItem: ThemeText {
            text: pill.text
            font: pill.font
            color: operatorState.surfaceTextColor(pill.down ? operatorState.selectionColor : operatorState.raisedColor)
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        background: Rectangle {
            radius: height / 2
            color: pill.down ? operatorState.selectionColor
                 : pill.hovered ? Qt.lighter(operatorState.raisedColor, 1.08) : operatorState.raisedColor
            border.width: pill.activeFocus ? 2 : 1
            border.color: pill.activeFocus || pill.hovered ? operatorState.accentColor : operatorState.borderColor
        }
    }

    objectName: "songSearchFilters"
    spacing: 8

    OperatorComboBox {
        objectName: "karaokeProviderFilter"
        width: 190
        height: KestThemeLibrary.room(30)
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
        width: 104
        label: operatorState.library.fieldFilter
        onRotated: filters.changeRequested(operatorState.library.cycleFieldFilter)
    }
    SearchFilterPill {
        width: 126
        label: operatorState.library.wordFilter
        onRotated: filters.changeRequested(operatorState.library.cycleWordFilter)
    }
    SearchFilterPill {
        width: 138
        label: operatorState.library.recentFilter
        onRotated: filters.changeRequested(operatorState.library.cycleRecentFilter)
    }
}
