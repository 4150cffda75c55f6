import QtQuick

/// The columns of the library's table, for its header and its rows.
QtObject {
    required property real tableWidth
    required property bool providerColumnVisible
    required property bool preflightColumnVisible

    readonly property int tableMargin: 10
    readonly property int tableColumnSpacing: 12
    readonly property int checkboxColumnWidth: KestThemeLibrary.scaled(28)
    readonly property int formatColumnWidth: KestThemeLibrary.scaled(82)
    readonly property int actionsColumnWidth: KestThemeLibrary.scaled(44)
    readonly property int providerColumnWidth: providerColumnVisible ? KestThemeLibrary.scaled(76) : 0
    readonly property int preflightColumnWidth: preflightColumnVisible ? KestThemeLibrary.scaled(136) : 0
    readonly property real titleAvailableWidth: tableWidth - 2 * tableMargin - checkboxColumnWidth - providerColumnWidth
                                                - formatColumnWidth - preflightColumnWidth - actionsColumnWidth
                                                - tableColumnSpacing * (3 + providerColumnVisible + preflightColumnVisible)
    readonly property real titleColumnWidth: Math.max(140, titleAvailableWidth)
}
