import QtQuick

/// The kit's text. It never reads its text as markup: names come from phones and file tags.
Text {
    // No binding: it would read the font that it changes.
    property bool heading: false
    property bool completed: false

    function followFont() { heading = font.bold && font.pixelSize >= 16 }

    textFormat: Text.PlainText
    font.family: heading ? KestThemeLibrary.titleFont : KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.bodyPixelSize
    onFontChanged: if (completed) followFont()
    Component.onCompleted: {
        followFont()
        completed = true
    }
}
