import QtQuick

/// The kit's text. It never reads its text as markup: names come from phones and file tags.
Text {
    readonly property bool heading: font.bold && font.pixelSize >= 16

    textFormat: Text.PlainText
    font.family: heading ? KestThemeLibrary.titleFont : KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.bodyPixelSize
}
