import QtQuick

/// In place of a list without songs: whether the search found none, or how they get in.
ThemeText {
    anchors.centerIn: parent
    width: parent.width - 48
    text: operatorState.library.songCount > 0 ? "No songs found"
        : "The library is empty. Choose File > Add Media Folder... or Add Song Files..."
    color: operatorState.textSecondaryColor
    font.pixelSize: operatorState.applicationFontSize - 2
    horizontalAlignment: Text.AlignHCenter
    wrapMode: Text.Wrap
}
