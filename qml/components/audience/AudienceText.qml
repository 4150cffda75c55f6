import QtQuick

/// Words for the room. They come from singers, phones and file tags, and are never read as markup.
Text {
    textFormat: Text.PlainText
    font.bold: true
    horizontalAlignment: Text.AlignHCenter
}
