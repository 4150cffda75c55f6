import QtQuick
import QtQuick.Layouts

/// Words that take what is left of a row that stretches.
SettingsText {
    Layout.fillWidth: true
    Layout.preferredWidth: 8 * font.pixelSize
    secondary: true
    wrapMode: elide === Text.ElideNone ? Text.WordWrap : Text.NoWrap
}
