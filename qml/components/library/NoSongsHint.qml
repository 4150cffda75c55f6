import QtQuick

/// In place of a list without songs: whether the search found none, or how they get in.
EmptyHint {
    text: operatorState.library.songCount > 0 ? "No songs found"
        : "The library is empty. Choose File > Add Media Folder... or Add Song Files..."
}
