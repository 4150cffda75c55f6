import QtQuick

/// In place of a list without songs: whether the search found none, or how they get in.
EmptyHint {
    readonly property var library: operatorState.library
    readonly property bool filtered: library.providerFilter !== "" || library.fieldFilter !== "All"
                                     || library.recentFilter !== "Recently Show"

    text: library.songCount < 1 ? "The library is empty. Choose File > Add Media Folder... or Add Song Files..."
        : filtered ? "No songs found. A filter is on." : "No songs found"
}
