import QtQuick

/// An explanation or a status across the grid.
SettingsText {
    width: parent.width
    secondary: true
    wrapMode: Text.Wrap
}
