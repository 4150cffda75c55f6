import QtQuick

/// Two columns of equal width. A SettingsRow takes one cell or both; anything else is made as wide as the grid.
Flow {
    readonly property int columnSpacing: 28
    readonly property int cellWidth: Math.max(0, Math.floor((width - columnSpacing) / 2))

    width: parent.width
    spacing: 20
}
