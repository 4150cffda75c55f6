.pragma library

// The guide. It names menus, labels and default keys as the program shows them: change it with them.
// A summary is one sentence, a body one to three, an example one sentence of good practice.

const chapters = [
    {
        title: "Show Basics",
        summary: "Start a karaoke night, keep the rotation moving, and know where the big controls live.",
        tags: ["basics", "start", "show", "workflow", "host", "operator", "night", "first run"],
        sections: [
            {
                heading: "The main flow",
                tags: ["getting started", "new", "add singer", "add song", "first song", "confirm"],
                body: "Choose a profile (Default will do), give Kest your songs once with File > Add Media Folder, and press I Confirm on the Tonight Bar when the room is ready. Then press Ctrl+N, type a singer's name and press Return, type a few words of their song and press Return again. The big button at the top starts the song that it names; when that ends, the next singer is up.",
                example: "Queue three singers before you start the first song, so that nobody waits while you type."
            },
            {
                heading: "Five-minute pre-show check",
                tags: ["pre-show", "before doors", "checklist", "test song", "media issues", "audio", "audience", "sessions"],
                body: "Before guests are waiting, confirm the active profile and venue, library contents, Media Issues, audio output, audience display placement, and a known-good test song. Finish by opening Sessions so you know where recovery lives.",
                example: "A good dry run is one test singer, one known-good song, visible audience display, safe App Volume, and no unresolved Media Issues."
            },
            {
                heading: "Start playback",
                tags: ["play", "stop", "pause", "next", "double-click", "protection", "go", "alt+return"],
                body: "Double-click the big button at the top, or press Alt+Return twice, to start the song that it names; the same stops it. Beside it are Pause, the position with its two jog buttons, and Next, which loads the next singer's song, or starts it at once if this one was playing; while somebody sings it takes a double click too, and a song that nobody has heard goes back to its singer for the next round. Play/stop protection in Settings > Playback turns these double clicks into questions or single clicks, and Start skip there sets how many seconds of a song's beginning are left out."
            },
            {
                heading: "Keep levels safe",
                tags: ["volume", "loud", "quiet", "level", "app volume", "output", "speakers", "no sound"],
                body: "App Volume, the Volume slider at the bottom of the window, sets songs and background music together, and the song has its own volume in the playback panel. That one returns to Startup karaoke volume (Settings > Playback) whenever Kest opens. If nothing is heard, choose the output in Settings > Audio (Ctrl+Shift+U).",
                example: "Set the mixer with your loudest song at full App Volume, then only ever turn down in Kest."
            }
        ]
    },
    {
        title: "Singer Rotation and Queue",
        summary: "Keep the order fair, line up each singer's songs, and see who has sung what.",
        tags: ["singers", "rotation", "queue", "order", "turn", "fair", "line", "next singer"],
        sections: [
            {
                heading: "Singers list",
                tags: ["add", "rename", "delete", "away", "skip", "reorder", "drag", "wait time"],
                body: "Add a singer with Add or Ctrl+N, and drag a name to change the order. A right click offers Rename, Away, Skip, Return, Clear Queue and Delete; Edit > Undo takes a slip back. The gear decides where newcomers join: 50% in the middle, Fair among those who have sung least, Last at the end."
            },
            {
                heading: "Queue per singer",
                tags: ["songs", "move", "remove", "play now", "load", "top", "files", "clear"],
                body: "Select a singer to see their songs; the top one is sung on their next turn. Drag songs to reorder them, or right-click one for Play Now, Load, To Top, To Bottom and Remove. File > Add Song Files queues songs that are not in the library."
            },
            {
                heading: "History",
                tags: ["sung", "played", "replay", "re-add", "again", "f9"],
                body: "F9 shows tonight's songs in the History tab, and Shift+F9 in a window of their own with Export; a song is listed once it has ended. Re-add queues the chosen song for the selected singer, and Replay plays it for them at once, after a question while somebody sings. The Sung tab beside Queue shows one singer's songs."
            },
            {
                heading: "Tonight Bar readiness",
                tags: ["tonight bar", "ready", "status", "warning", "fix", "confirm", "top bar"],
                body: "The Tonight Bar at the top shows the state of profile, library, media, audio, audience, remote, recovery and the next singer. Click one to go where it is put right; View > Cycle Top Bar hides the bar or brings it back. After I Confirm it shows only the next ad, if there is one.",
                example: "Clear every warning on the Tonight Bar before you press I Confirm."
            }
        ]
    },
    {
        title: "Song Search and Library",
        summary: "Find a song in a few letters, and keep the collection behind it in order.",
        tags: ["search", "library", "songs", "find", "media", "catalog", "artist", "title"],
        sections: [
            {
                heading: "Type-to-search",
                tags: ["typing", "ctrl+f", "overlay", "filter", "provider", "quick search"],
                body: "Start typing in the main window, or press Ctrl+F, and the song search opens. It looks at title, artist, provider and file name, and capitals, accents and punctuation do not matter. Return queues the highlighted song for the singer chosen beside the field.",
                example: "Type one word of the artist and one of the title rather than the whole name."
            },
            {
                heading: "Media folders and indexing",
                tags: ["folder", "import", "scan", "index", "rebuild", "drive", "cdg", "video", "file names"],
                body: "Add folders with File > Add Media Folder or in Settings > Media (Ctrl+Shift+L), where the checked ones make up the library. Artist and title come from the file names, not from the tags, so rename a file to correct a song. After copying new songs in, press Rebuild Library; Kest also looks for them at the start and every five minutes: Skip library scan at startup leaves out the first look once there is a library, and Rebuild library at startup follows it with Check Media."
            },
            {
                heading: "Preflight issues",
                tags: ["missing", "unreadable", "broken", "check media", "media issues", "no lyrics", "cdg"],
                body: "Check Media in Settings > Media looks for songs whose sound or CDG file is missing or unreadable. Tools > Media Issues lists them; Open Folder leads to the files, and Run Again checks once more.",
                example: "Run the check at the venue, with the drive that you will play from plugged in."
            },
            {
                heading: "Library maintenance",
                tags: ["f8", "browse", "tags", "id3", "mp3 tag editor", "file location", "reveal", "copy path"],
                body: "File > Library (F8) pages through all songs, and a song's actions include Queue, Play, Copy Path and Show File Location. Show File Location opens the file manager with the song marked; on a desktop without one, the song's own player may open instead. Tools > Show MP3 Tag Editor changes the tags inside an MP3 file, which does not change its name in the library.",
                example: "Name files \"Artist - Title\", and give an MP3 and its CDG the same name."
            },
            {
                heading: "Catalog exports",
                tags: ["song book", "song list", "print", "pdf", "csv", "text", "export"],
                body: "The Tools row of the Library window writes the song list as Text, CSV or PDF. For a printed song book choose two columns or Landscape before you press PDF. Save it outside your media folders."
            }
        ]
    },
    {
        title: "Playback, Audio, and Effects",
        summary: "Preview songs, adjust tempo/key/sync, shape the room, and keep the audience display in step.",
        tags: ["playback", "audio", "eq", "tempo", "key", "sync", "effects", "lyrics"],
        sections: [
            {
                heading: "Preview",
                tags: ["picture", "monitor", "seek", "position", "f6", "separate window"],
                body: "The Preview tab shows the lyrics of the playing song, or else the selected singer's first song. F6 steps through Preview, EQ and Remote, and Open Window (Ctrl+Shift+E) gives them a window of their own. Key and speed are for one singer: they go back to 0 and 1.00x when the song has ended or Next has left it."
            },
            {
                heading: "Tempo, key, and sync",
                tags: ["tempo", "key", "pitch", "sync", "lyrics", "slower", "faster", "reset"],
                body: "Tempo changes speed, Key changes pitch, and Sync nudges lyrics earlier or later. Double-click the value in each row to reset it quickly."
            },
            {
                heading: "Equalizer",
                tags: ["bands", "bass", "treble", "preset", "tone", "singer default", "lock"],
                body: "In the EQ tab, drag a band to shape the song's sound; Lock moves all bands together and Reset flattens them. Each singer's curve comes back with their next song, and Singer Default > Save Current makes this one the curve that new singers begin with. The separate window adds presets and tools for comparing two curves."
            },
            {
                heading: "DJ effects",
                tags: ["echo", "reverb", "chorus", "tap", "beat", "pattern"],
                body: "The Effects tab beside History and Soundboard has Echo, Reverb and Chorus; raise a Mix to hear one. Tap the beat and echo and chorus follow it, or press Pattern and tap a rhythm that the effect repeats. They act on what Kest plays, not on the microphones."
            },
            {
                heading: "Soundboard",
                tags: ["clips", "applause", "jingle", "sound effects", "buttons", "sets", "mp3"],
                body: "Click a tile in the Soundboard tab to play its clip over whatever is playing. Tools > Soundboard adds your own MP3s and keeps sets of buttons; until you save the first set, files that you copy into its folder appear after the next start. Clips go to the output that you have chosen, as loud as App Volume allows.",
                example: "Try every clip through the speakers before the doors open."
            }
        ]
    },
    {
        title: "Audience Display",
        summary: "Put the lyrics, the next singers, and your own messages on the room's screen.",
        tags: ["audience", "display", "second screen", "tv", "projector", "monitor", "room", "fullscreen"],
        sections: [
            {
                heading: "Show, hide, and move",
                tags: ["window", "full screen", "hdmi", "next display", "ctrl+shift+a", "ctrl+shift+f"],
                body: "Audience > Show Audience Window (Ctrl+Shift+A) shows and hides it, and Ctrl+Shift+F or a double click makes it full screen. Choose its screen under Audience display in Settings > Audience, or press Move to Next Display there."
            },
            {
                heading: "Operator preview vs audience",
                tags: ["preview", "video", "lyrics size", "colour", "progress bar", "mirror"],
                body: "CDG lyrics appear both in your Preview and on the audience's screen. A video moves to the audience window while that is open, and your Preview then only names singer and song. Settings > Audience has separate colours for the two."
            },
            {
                heading: "Idle text and branding",
                tags: ["welcome", "logo", "background", "image", "marquee", "message", "up next"],
                body: "Between songs the screen shows your background colour or image and up to five messages, all set in Settings > Audience. Show marquee scrolls the upcoming singers along the top or bottom. Reset Audience returns all of it to the defaults and deletes your ad cards too.",
                example: "Put the venue's name in the primary message and how to ask for a song in the secondary one."
            },
            {
                heading: "Scheduled audience ads",
                tags: ["ads", "ad cards", "promotion", "sponsor", "schedule", "happy hour", "weekdays"],
                body: "In Settings > Ads, press New Ad, choose Text, Image or Video and its placement, set its hours and days, and press Save Ad. Cards take turns as often as Rotate every says, by this computer's clock. None appears during a performance, and a video plays without its sound."
            },
            {
                heading: "Text placement",
                tags: ["position", "drag", "nudge", "keypad", "move text", "font size"],
                body: "Drag a message in the audience window, or type its X and Y in Settings > Audience. Shift with 4, 6, 8 or 2 on the number pad moves it by ten pixels, both in its Message field and after a click on it. The ↺ button puts it back."
            }
        ]
    },
    {
        title: "Background Music",
        summary: "Fill the gaps between singers from two decks and your own playlists.",
        tags: ["music", "filler", "background", "break", "decks", "playlist", "bumper", "between singers"],
        sections: [
            {
                heading: "Deck A and Deck B",
                tags: ["deck", "crossfader", "gain", "deck view", "f7", "music window"],
                body: "Each deck holds one track, and the crossfader decides which is heard. F7 steps through both decks (A+B) and one deck with its equalizer (A+EQ, EQ+B). Tools > Music (Shift+F7) opens the large Music window."
            },
            {
                heading: "Playlists and offline tracks",
                tags: ["new playlist", "rename", "offline", "missing", "unplugged", "order", "shuffle"],
                body: "Playlist Actions, the ... button beside the playlist in the Music window, makes, renames and deletes playlists, and a double click loads a track. A playlist plays from top to bottom, or with Shuffle on every track once in random order before any comes again. It holds only the places of its files: in the modes Between and Continuous a track that is missing, damaged or larger than 256 MiB is skipped, else its deck stops, and the status line says which."
            },
            {
                heading: "Transitions",
                tags: ["crossfade", "fade in", "fade out", "auto transition", "curve", "mix"],
                body: "With Transition On, the other deck fades in as a track ends. Settings > Music sets Auto transition time and Crossfade curve, and with Deck fade in and Deck fade out how gently the music comes and goes."
            },
            {
                heading: "Autoplay and manual control",
                tags: ["mode", "off", "manual", "between", "continuous", "stop music", "automatic"],
                body: "Press Play on a deck to start the music, and choose what follows with the mode button in its panel or Playback mode in Settings > Music. With Between or Continuous it fades out when a song starts and comes back when the song ends, is stopped or fails; with After, which Settings call Manual, it waits for you to press Play. Stop Music Decks in the same pane silences both decks."
            },
            {
                heading: "Adding tracks",
                tags: ["add tracks", "add folder", "drop", "files", "remove", "retain"],
                body: "Drop audio files on a deck or a playlist, or choose Add Tracks or Add Folder under Playlist Actions. With Retain a played track stays in the playlist. With Delete it is passed over until you add it again or choose Retain; neither touches the file."
            }
        ]
    },
    {
        title: "Remote Requests",
        summary: "Let singers ask for songs from their phones while you keep the last word.",
        tags: ["remote", "requests", "phones", "mobile", "web", "wifi", "kiosk", "browser"],
        sections: [
            {
                heading: "Live toggle",
                tags: ["live", "open", "closed", "port", "address", "network", "remote-lan", "cannot connect"],
                body: "Live in the playback panel opens and closes requests, and Settings > Remote shows the port and whether the service runs. Phones reach it only if Kest was started with --remote-lan; otherwise Live is not green and means this computer only. Singers on the same network open http:// with this computer's address and the port, 8090 at first; what phones send is not encrypted."
            },
            {
                heading: "Review desk",
                tags: ["accept", "add", "deny", "approve", "pending", "remote queue", "retry"],
                body: "Requests wait in the Remote tab of the playback panel: Add (+) queues the song for its singer, and Deny (x) turns it down. Tools > Remote Queue (Ctrl+Shift+Q) shows what became of each, with Retry for one that could not be queued.",
                example: "Answer requests while a song plays, so that the change of singers stays short."
            },
            {
                heading: "Singer management",
                tags: ["manage singers", "regulars", "tags", "drawer", "venue singers", "logins"],
                body: "Profile > Manage Singers (Shift+F6) lists the singers' logins, where you mark a Venue Regular or give tags. View > Singer Drawer (Ctrl+S) keeps them at hand: press Add or drag one into the rotation."
            },
            {
                heading: "Accounts, PINs, and favorites",
                tags: ["pin", "code", "login", "password", "forgot", "favorites", "account"],
                body: "Singers make their own login on the request page, with a name and a six-digit PIN, and find their favorites there next time. You cannot see a PIN; in Manage Singers, type a new one twice and press Change PIN.",
                example: "Let a singer who forgot their PIN type the new one themselves."
            },
            {
                heading: "Request cleanup",
                tags: ["clear", "dismiss", "remove", "old requests", "spam", "restart"],
                body: "In Remote Queue, Dismiss removes one request and Clear removes all, asking first if singers still wait for an answer. Songs that you have already added stay in their queues. Waiting requests do not outlast a restart."
            }
        ]
    },
    {
        title: "Profiles and Venues",
        summary: "Keep each DJ's own setup, and each venue's own singers.",
        tags: ["profile", "venue", "dj", "setup", "bar", "club", "user", "switch"],
        sections: [
            {
                heading: "Profile menu",
                tags: ["new profile", "load", "save", "password", "default", "ctrl+shift+p"],
                body: "Profile > Show Profiles (Ctrl+Shift+P) makes a profile from the present settings, with a password if you like. Load Profile lays its saved settings over the present ones: press Save Current Settings first to keep what you have changed; loading Default resets your settings. The profile of last time, which is preselected at startup, goes on as you left it."
            },
            {
                heading: "Venue records",
                tags: ["new venue", "manage venues", "share", "regulars", "default venue", "ctrl+shift+v"],
                body: "With a profile other than Default loaded, Profile > Venues > Manage Venues (Ctrl+Shift+V) opens the venues: type a name and press New Venue to make one from the present singers, queue and history. Save Current stores the running event and the settings there, Load brings that night back, and Set as Default opens it with the profile. Sharing opens it to other profiles that use the same venue name; Music playlists stay with the profile, and media folders with the computer."
            },
            {
                heading: "Import and export",
                tags: ["backup", "transfer", "another computer", "file", "kest-profile", "copy"],
                body: "In the Profiles window, More > Export Profile writes a .kest-profile.json file of at most 32 MiB, some 150,000 performances; your songs are not in it. It is also the way to another computer, where a profile with a password stays shut when the home folder was merely copied. Import checks such a file first, then offers Create New or Replace Selected."
            },
            {
                heading: "Startup preferences",
                tags: ["launch", "chooser", "open at startup", "maximized", "fullscreen", "windows"],
                body: "Settings > General decides whether Kest opens maximized or full screen, whether it asks for a profile first, and which windows open with it. Skip library scan at startup in Settings > Media leaves the first look for new songs to the next five minutes.",
                example: "Leave Choose profile at startup on when several DJs share the computer."
            }
        ]
    },
    {
        title: "Sessions, Recovery, and Safety",
        summary: "Know how the night is saved, how to get it back, and how to end it.",
        tags: ["session", "recovery", "safety", "crash", "save", "restore", "event", "archive"],
        sections: [
            {
                heading: "Session management",
                tags: ["sessions", "rename", "save now", "properties", "legacy", "import"],
                body: "File > Sessions shows tonight's session and the archived ones. Rename gives the night a name, and Save Now, like File > Save Event, writes it at once."
            },
            {
                heading: "Recovery rules",
                tags: ["autosave", "power cut", "restart", "protected", "not being saved", "lost"],
                body: "Kest saves singers, queues and history as you work, and brings them back at the next start while Restore last session at startup is on in Settings > Recovery. Choose the same profile again, press I Confirm, show the audience window, see that Live is on, and start the broken-off song, which goes on where it was. When a drive is missing, the saved night is protected and tonight is not saved over it: plug the drive in and press Restore Saved Show, press Restore without it to have the missing songs wait in their queues, or press End Show to start afresh."
            },
            {
                heading: "Archive and start fresh",
                tags: ["end show", "new event", "new night", "clear", "old session", "restore selected"],
                body: "File > New Event, or End Show in Sessions, archives the night and clears the singers, their songs and the History; Session History still has it, with the last song. To return to an archived night, select it in Sessions and press Restore Selected; the present one is archived first."
            },
            {
                heading: "Keyboard safety",
                tags: ["accident", "confirmation", "quit", "space", "undo", "protection"],
                body: "A click on a playback button does not take the keyboard, so a stray Space or Return starts and stops nothing. Keep safety confirmations on and Ask before quitting, both in Settings > General, guard against the other slips. Ctrl+Z undoes a change to singers or queues, and Ctrl+Shift+Z redoes it."
            }
        ]
    },
    {
        title: "Reports, Statistics, and Exports",
        summary: "Look back on a night, see what is popular, and hand the numbers on.",
        tags: ["reports", "statistics", "export", "history", "numbers", "log", "print", "popular"],
        sections: [
            {
                heading: "Session History",
                tags: ["audit", "admin", "owner password", "past nights", "network log", "report"],
                body: "Ctrl+Alt+Shift+Return opens Session History, the record of who sang what on every saved night; it has no menu entry. Select a night and press Export for its report, with PDF for printing. The Access tab sets an owner password, which is asked for at every opening, and the Network tab lists what phones asked for."
            },
            {
                heading: "Statistics",
                tags: ["top songs", "top singers", "top artists", "calendar", "plays", "f10"],
                body: "Tools > Statistics (F10) counts plays, singers, songs and artists, and lists the top ten of each. Its calendar shows the performances of the past year by day."
            },
            {
                heading: "Export formats",
                tags: ["csv", "pdf", "text", "json", "gcf", "spreadsheet"],
                body: "History, Statistics and Library export plain text, CSV for a spreadsheet, and PDF for printing. A Session History report can also be JSON or GCF, and Auto takes the smaller of those two."
            },
            {
                heading: "Statistics snapshots",
                tags: ["capture", "limit", "clear", "keep", "monthly", "privacy"],
                body: "A snapshot keeps the counts of one moment; Capture Now in Settings > Statistics takes one. That pane also sets which top lists they include and how many are kept. Clear Snapshots deletes them all."
            }
        ]
    },
    {
        title: "Settings, Themes, and Shortcuts",
        summary: "Fit Kest to your eyes, your hands, and your computer.",
        tags: ["settings", "preferences", "options", "theme", "shortcuts", "customize", "appearance", "configure"],
        sections: [
            {
                heading: "Settings pages",
                tags: ["f12", "panes", "search settings", "apply", "updates", "version", "download"],
                body: "Tools > Settings (F12) has fourteen panes; type a word in Search settings to jump to the first that has it. Every change acts at once, and a value that Kest cannot use gives way to the old one. The Updates pane checks for a new version and downloads it, but never installs it."
            },
            {
                heading: "Themes and layout",
                tags: ["dark", "light", "colors", "text size", "font", "theme editor", "panels", "preset", "skin"],
                body: "Choose a preset in Settings > Theme or in Tools > Theme Editor (F5), which also takes a classic skin that you drop on it; either replaces your custom colours. Interface text size is in Settings > General, and Ctrl+0 resets it. Drag the dividers between the columns to share out the room, and View > Reset Panel Layout puts them back."
            },
            {
                heading: "Keyboard Shortcuts",
                tags: ["hotkeys", "keys", "rebind", "change key", "reset all", "unassigned"],
                body: "In Settings > Keyboard or Help > Keyboard Shortcuts, write the new key as text, such as Ctrl+J, and press Return. An empty field leaves the action without a key; Ctrl+Q and keys that another action has are refused. Leave F5 and F6 where they are, or the next start puts all of F1 to F12 back."
            },
            {
                heading: "Diagnostics and logs",
                tags: ["support", "dump", "bug", "problem", "slow", "log files", "folder"],
                body: "Start Kest with --diagnostic-dump to have program and computer described in a file for support; logs and dumps are in ~/.local/share/Tallow Sound/Kest Karaoke/logs. Tools > Diagnostics shows the same while you play. It opens once you have checked Enable diagnostics in Settings > General.",
                example: "Note the time when something goes wrong, and send it along with the dump."
            }
        ]
    },
    {
        title: "Recording",
        summary: "Record the microphones during a performance and find the take afterwards.",
        tags: ["recording", "record", "take", "microphone", "capture", "flac", "bundle", "vocals"],
        sections: [
            {
                heading: "Recording controls",
                tags: ["start recording", "stop recording", "rec", "arm", "inputs", "ctrl+shift+r"],
                body: "Open Tools > Recording (Ctrl+Shift+R), press Start Recording, and press Stop Recording when the song is over; the record button in the playback panel does the same. Each input of the computer becomes one track of the take, and you are told if none is connected, or if one is unplugged meanwhile. With Start with playback every song gets a take of its own.",
                example: "Ask the singer first, and make a ten-second test take before the show."
            },
            {
                heading: "Destination and review",
                tags: ["folder", "where", "files", "preview", "listen", "kest recordings"],
                body: "Takes go to Kest Recordings in your music folder until you choose another in Settings > Recording. A Kest bundle is a folder with the take and a copy of the loaded song. The folder opens after each take unless you uncheck Open folder after stop there, and Preview opens the last take outside Kest, so mind the speakers."
            },
            {
                heading: "Certification status",
                tags: ["supported", "planned", "formats", "sources", "silent", "limits", "tracks"],
                body: "Only Kest bundles and FLAC files can be recorded, and only microphones and line inputs are heard in them: the tracks of Kest's own sounds are silent. A take of more than eight tracks is refused, so switch App sources off if you have four inputs or more. Split tracks is remembered but does nothing."
            }
        ]
    },
    {
        title: "Keyboard Shortcuts Reference",
        summary: "Run the night from the keyboard with these default keys.",
        tags: ["keyboard", "shortcuts", "hotkeys", "keys", "reference", "function keys", "ctrl", "alt"],
        sections: [
            {
                heading: "Live show controls",
                tags: ["start", "stop", "jog", "seek", "volume", "alt+return"],
                body: "Alt+Return starts or stops the song, with the same protection as the big button. Ctrl+Left and Ctrl+Right jump back and forward, and Alt+Shift++ and Alt+- change the song's volume. Pause and Next have no key, and the others rest while you are in the song search or a tool window.",
                example: "Close tool windows before the next singer starts, so that the keys are yours."
            },
            {
                heading: "Singer and queue navigation",
                tags: ["f1", "f2", "f3", "f4", "tab", "move", "ctrl+n"],
                body: "F1 and F2, or Shift+Tab and Tab, select the previous and next singer, and F3 and F4 the previous and next song. Ctrl+Up and Ctrl+Down move the singer, Alt+Up and Alt+Down the song. Ctrl+N or Esc asks for a new singer, Alt+Q goes to the queue, and the Menu key opens the menu of the selected singer or song."
            },
            {
                heading: "Windows and panels",
                tags: ["f5", "f6", "f7", "f8", "f9", "f10", "f11", "f12", "esc"],
                body: "F5 is the theme editor, F6 Preview, EQ and Remote, F7 the deck view, F8 the library, F9 the history, F10 statistics, F11 the window mode and F12 Settings. Shift+F6 opens Manage Singers, Shift+F7 Music, Shift+F9 the History window, and Alt with its first letter a menu. In a tool window Tab goes from control to control, Space presses one and Esc closes the window; that is how the keyboard reaches key, speed and requests (Ctrl+Shift+E) and the clips (Tools > Soundboard)."
            },
            {
                heading: "Search overlay",
                tags: ["ctrl+f", "return", "arrows", "select several", "esc", "backspace"],
                body: "In the song search, Up and Down move the highlight, and with Shift they select several songs. Return queues them. Esc clears what you typed, and a second Esc closes the search."
            },
            {
                heading: "Hotbar and customization",
                tags: ["hotbar", "top bar", "backtick", "media keys", "laptop", "fn", "learn row"],
                body: "The ` key turns the top row from the Tonight Bar to the function keys, then hides it. If your laptop sends volume or media keys instead of F1 to F12, press Learn Row in Settings > Keyboard and then each key in turn."
            }
        ]
    },
    {
        title: "Help Search",
        summary: "Search topics, aliases, and tags from the Help menu.",
        tags: ["help", "search help", "tags", "aliases", "topics", "menu", "question", "find"],
        sections: [
            {
                heading: "Search from the Help menu",
                tags: ["look up", "query", "results", "keyword", "manual", "how to"],
                body: "Choose Help > Search Help and type what you are after, in your own words. Up and Down move through the results, and Return opens one. Help > Kest Help (Ctrl+/ or ?) opens the whole guide."
            },
            {
                heading: "Open the full guide",
                tags: ["open", "result", "chapter", "section", "guide", "highlight", "navigate", "help"],
                body: "Choose a result to open the full Help guide at that chapter. The matched subject is highlighted so the operator can keep reading around it."
            }
        ]
    }
]
