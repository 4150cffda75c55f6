pragma Singleton

import QtQuick
import "HelpChapters.js" as HelpChapters

/// The words that explain the program to its host.
QtObject {
    readonly property var tooltips: ({
        appMasterVolume: "Control the overall Kest output level before it reaches the room.",
        rotationStatus: "See singer count, queued songs, and the rotation duration.",
        previewTab: "Show the current karaoke preview and playback controls.",
        eqTab: "Open the karaoke equalizer and pitch/tempo tools.",
        remoteTab: "Review song requests sent from the audience remote.",
        liveToggleOn: "Remote requests are open for singers.",
        liveToggleLocal: "This computer only: phones cannot reach Kest. To let them in, start it with --remote-lan.",
        liveToggleOff: "Remote requests are closed for singers.",
        audienceToggleOn: "Hide the audience display window.",
        audienceToggleOff: "Show the audience display window.",
        previewPopout: "Open Preview, EQ, and Remote in a separate window.",
        panelReveal: "Show the Preview, EQ, and Remote panel.",
        panelCollapse: "Hide the Preview, EQ, and Remote panel.",
        fullScreenEnter: "Enter full screen.",
        fullScreenExit: "Leave full screen.",
        playbackSeek: "Drag to move to another place in the song.",
        musicVolume: "Set how loud the karaoke song is.",
        tempoReset: "Double-click to return to the song's own speed.",
        keyReset: "Double-click to return to the song's own key.",
        syncReset: "Double-click to show the lyrics when the song does.",
        tempoDown: "Play the song slower.",
        tempoUp: "Play the song faster.",
        keyDown: "Lower the key by a semitone.",
        keyUp: "Raise the key by a semitone.",
        syncEarlier: "Show the lyrics earlier.",
        syncLater: "Show the lyrics later.",
        eqLock: "Move all bands together.",
        eqSingerDefault: "Save, load or reset the curve of every singer who has none of their own yet.",
        eqReset: "Set every band back to 0 dB.",
        eqTempo: "Change the speed of the song without changing its key.",
        eqKeyReset: "Return to the song's own key.",
        remoteRequestAdd: "Add the requested song to the singer's queue.",
        remoteRequestDeny: "Turn the request down.",
        queueTab: "Show the selected singer's queued songs.",
        historyTab: "Show what the selected singer has sung.",
        queueAdd: "Find a song for the selected singer.",
        queueOptions: "Sort, clear, or change how the queue plays.",
        queueItemActions: "Play, move, or remove this song.",
        historyActions: "Queue this song again or remove it from the history.",
        singersTab: "Show the singers in tonight's rotation.",
        singerAdd: "Add a singer to the rotation.",
        singerOptions: "Sort, clear, or change the rotation.",
        newSingerName: "Type a name and press Enter to add the singer.",
        musicDeckA: "Play and mix background music on deck A.",
        musicDeckB: "Play and mix background music on deck B.",
        helpOpen: "Open the guide to running a karaoke night."
    })
    readonly property var chapters: HelpChapters.chapters

    function tip(name) {
        return tooltips[name] || ""
    }
    /// For a button that starts and stops the song, where one click may not be enough.
    function startStopTip(command) {
        return operatorState.safetyMode && operatorState.startStopProtection === "doubleClick" ? "Double-click: " + command : command
    }

    // --- Finding a topic ---

    function normalized(value) {
        return String(value || "").toLowerCase()
    }
    function words(value) {
        return normalized(value).split(/[^a-z0-9]+/).filter(word => word !== "")
    }
    function joinTags(tags) {
        return (tags || []).join(" ")
    }
    /// Each chapter, followed by its sections; fresh records at every call.
    function searchEntries() {
        const entries = []
        chapters.forEach((chapter, chapterIndex) => {
            const { title, summary } = chapter
            entries.push({
                chapterIndex, sectionIndex: -1, title, heading: title, summary, body: summary, tags: chapter.tags, breadcrumb: title,
                searchable: normalized([title, summary, joinTags(chapter.tags)].join(" "))
            })
            chapter.sections.forEach((section, sectionIndex) => {
                const { heading, body } = section
                const example = section.example ?? ""
                const tags = chapter.tags.concat(section.tags)
                entries.push({
                    chapterIndex, sectionIndex, title: heading, heading, summary: title, body, example, tags,
                    breadcrumb: title + " / " + heading,
                    searchable: normalized([title, summary, heading, body, example, joinTags(tags)].join(" "))
                })
            })
        })
        return entries
    }
    /// The query as a whole counts most, then each of its terms; a title more than a tag, a tag more than the text.
    function scoreEntry(entry, query, terms) {
        const title = normalized(entry.title)
        const tags = normalized(joinTags(entry.tags))
        const points = (text, part, worth) => text.includes(part) ? worth : 0
        let score = (title === query ? 120 : 0) + points(title, query, 60) + points(normalized(entry.breadcrumb), query, 36)
                    + points(tags, query, 42) + points(entry.searchable, query, 20)
        for (const term of terms)
            score += points(title, term, 20) + points(tags, term, 18) + points(entry.searchable, term, 8)
        return score > 0 && entry.sectionIndex < 0 ? score + 4 : score
    }
    function featuredTopics(limit) {
        return searchEntries().filter(entry => entry.sectionIndex < 0).slice(0, limit || 8)
    }
    /// The best entries first, each with its `score`; the first chapters for an empty query.
    function search(query, limit) {
        const trimmed = normalized(query).trim()
        const most = limit || 10
        if (trimmed === "")
            return featuredTopics(most)
        const terms = words(trimmed)
        return searchEntries().map(entry => Object.assign(entry, { score: scoreEntry(entry, trimmed, terms) }))
                              .filter(entry => entry.score > 0)
                              .sort((a, b) => b.score - a.score || a.breadcrumb.localeCompare(b.breadcrumb))
                              .slice(0, most)
    }
}
