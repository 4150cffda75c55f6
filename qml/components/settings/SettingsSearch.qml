pragma Singleton

import QtQuick

/// What is being looked for in the Settings window, and the words that each pane is found by.
QtObject {
    property string text: ""
    readonly property string query: text.trim().toLowerCase()
    readonly property bool active: query !== ""
    readonly property color settingsSearchHighlightColor: Qt.alpha(operatorState.chromeTrimColor, 0.22)

    // A pane's place here is the number that the settings remember, so a new pane goes last wherever the rail lists it.
    readonly property var panes: [
        { title: "General", tags: "application startup launch windows dialogs monitor workflow safety mode font command labels toolbar singer controls playback controls music controls library controls area labels panel header compact header control height width scale shared colors custom theme diagnostics" },
        { title: "Theme", tags: "theme profile appearance mode accent preset trim texture strength thickness shading motion animation fade length transition speed scanner lcars kitt custom palette canvas surface raised selection border text secondary glyph geometry skin" },
        { title: "Media", tags: "media sources folders library master list indexing startup full refresh skip preflight issues missing files cdg search acceleration common filename words cache rebuild" },
        { title: "Audio", tags: "audio output route karaoke music output devices detected outputs default selected connected offline refresh" },
        { title: "Playback", tags: "playback music volume master volume startup tempo key jog interval skip karaoke remaining time transport safety start stop protection go no go hot queue rotation completed singer fast add workflow song picker title case crossfade intro outro equalizer eq bands singer profiles reset" },
        { title: "Music", tags: "background music filler decks deck view mode shuffle deck eq volume crossfader deck a deck b gain fade in fade out auto transition curve open music stop decks" },
        { title: "Recording", tags: "recording destination folder default format flac split sources tracks input devices app audio sources auto start singer playback open folder controls start stop preview dialog status" },
        { title: "Audience", tags: "audience window display fullscreen theme background colour image lyrics text size colour operator lyrics light dark playback progress bar thickness position marquee scrolling upcoming singers speed direction messages shadow primary secondary position outline danger reset" },
        { title: "Keyboard", tags: "keyboard shortcuts hotkeys function keys global movement playback search reset all function key hotbar startup queue selection jog font fullscreen settings library history statistics" },
        { title: "Statistics", tags: "statistics reports exports snapshots persistence singer top lists song artist snapshot limit capture clear open" },
        { title: "Remote", tags: "remote queue requests server port status open singer management web requests" },
        { title: "Recovery", tags: "event recovery automatically load last session save session quitting status session management restore autosave" },
        { title: "Updates", tags: "software updates opt in stable private developer access token manifest download verify install version" },
        { title: "Ads", tags: "ads ad cards scheduler schedule rotation interval duration local time text video image source promotion sponsor weekdays" }
    ]
    property var rowTexts: [] ///< By pane: what its rows and headings are found by, from when it has been made.
    readonly property bool paneNamed: active && panes.some((pane, tabIndex) => paneSearchText(tabIndex).includes(query))
    readonly property var settingsNavigationOrder: [0, 1, 2, 3, 4, 5, 6, 7, 13, 8, 9, 10, 11, 12]

    function paneSearchText(tabIndex: int): string {
        const pane = panes[tabIndex]
        return pane ? (pane.title + " " + pane.tags).toLowerCase() : ""
    }
    function learnRows(tabIndex: int, texts: list<string>) {
        const known = Array.from(rowTexts)
        known[tabIndex] = texts
        rowTexts = known
    }
    /// Where no pane is found by its own words, those of the rows decide.
    function paneMatchCount(tabIndex: int): int {
        if (!active)
            return 0
        return paneNamed ? paneSearchText(tabIndex).split(query).length - 1
                         : (rowTexts[tabIndex] ?? []).filter(text => text.includes(query)).length
    }
    /// -1 when there is none.
    function firstMatchingPane(): int {
        return panes.findIndex((pane, tabIndex) => paneMatchCount(tabIndex) > 0)
    }
    function searchText(label: string, extraTags: string): string { return (label + " " + extraTags).toLowerCase() }
    function textMatchesSearch(label: string, extraTags: string): bool {
        return active && searchText(label, extraTags).includes(query)
    }
}
