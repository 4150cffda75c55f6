import QtQuick

/// The path that a pane shows the contents of, or a word that there is none.
ThemeText {
    required property string path
    required property string placeholder

    text: path || placeholder
    color: path ? KestThemeLibrary.fileItemColor : operatorState.textSecondaryColor
    font.family: KestThemeLibrary.monospaceFont
    font.pixelSize: KestThemeLibrary.scaled(12)
    elide: Text.ElideMiddle
}
