import QtQuick
import QtQuick.Layouts

/// A hint or a message as wide as its column.
ThemeText {
    Layout.fillWidth: true
    color: operatorState.textSecondaryColor
    wrapMode: Text.Wrap
}
