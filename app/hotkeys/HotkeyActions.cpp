#include "hotkeys/HotkeyActions.h"

#include "base/Literals.h"

#include <QKeySequence>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>

namespace kest::qtquick {

namespace {

// clang-format off
constexpr HotkeyAction actions[] = {
    {"addSinger", "Ctrl+N", "Add singer", "Global",
     "Focus the add singer entry. Esc toggles entry when no dialog or search is open; playback continues.", nullptr},
    {"togglePlayback", "Alt+Return", "Start or stop song", "Global",
     "Use the protected primary playback control.", nullptr},
    {"increasePlaybackVolume", "Alt+Shift++", "Increase playback volume", "Global",
     "Raise main playback volume by five percent.", nullptr},
    {"decreasePlaybackVolume", "Alt+-", "Decrease playback volume", "Global",
     "Lower main playback volume by five percent.", nullptr},
    {"resetApplicationFontSize", "Ctrl+0", "Reset application font size", "Global",
     "Restore the default application font size.", nullptr},
    {"toggleFullscreen", "F11", "Cycle window mode", "Global",
     "Cycle the operator window through maximized, fullscreen, and default modes.", "Fullscreen"},
    {"jogBackward", "Ctrl+Left", "Jog playback backward", "Global",
     "Seek backward by the configured jog interval.", nullptr},
    {"jogForward", "Ctrl+Right", "Jog playback forward", "Global",
     "Seek forward by the configured jog interval.", nullptr},
    {"moveSingerUp", "Ctrl+Up", "Move singer up", "Main",
     "Move the selected singer up in rotation.", nullptr},
    {"moveSingerDown", "Ctrl+Down", "Move singer down", "Main",
     "Move the selected singer down in rotation.", nullptr},
    {"moveSongUp", "Alt+Up", "Move song up", "Main",
     "Move the selected queued song up.", nullptr},
    {"moveSongDown", "Alt+Down", "Move song down", "Main",
     "Move the selected queued song down.", nullptr},
    {"selectPreviousSinger", "Shift+Tab", "Previous singer", "Global",
     "Move singer selection up.", nullptr},
    {"selectNextSinger", "Tab", "Next singer", "Global",
     "Move singer selection down.", nullptr},
    {"selectPreviousSingerAlt", "F1", "Previous singer", "Global",
     "Move singer selection up.", "^^ Singer"},
    {"selectNextSingerAlt", "F2", "Next singer", "Global",
     "Move singer selection down.", "vv Singer"},
    {"selectPreviousQueueSong", "F3", "Previous queue song", "Global",
     "Move queue selection up.", "^^ Queue"},
    {"selectNextQueueSong", "F4", "Next queue song", "Global",
     "Move queue selection down.", "vv Queue"},
    {"openSearch", "Ctrl+F", "Open song search", "Global",
     "Open the keyboard-first search overlay.", nullptr},
    {"toggleThemeEditor", "F5", "Themes", "Global",
     "Show or hide the theme editor.", "Themes"},
    {"showThemeEditorFullscreen", "Shift+F5", "Themes fullscreen", "Global",
     "Open the theme editor fullscreen.", nullptr},
    {"toggleKaraokePanelMode", "F6", "Play/EQ/Remote", "Global",
     "Switch the playback panel between playback, equalizer, and remote requests.", "Play/EQ/Remote"},
    {"showRemoteSingerManagement", "Shift+F6", "Manage singers", "Global",
     "Open singer management.", nullptr},
    {"toggleSingerDrawer", "Ctrl+S", "Singer drawer", "Global",
     "Open or close the quick singer drawer.", nullptr},
    {"cycleFillerDeckView", "F7", "Music", "Global",
     "Cycle Music through A+B, A+EQ, and EQ+B.", "Music"},
    {"showFillerDialog", "Shift+F7", "Music dialog", "Global",
     "Open Music fullscreen.", nullptr},
    {"showHistoryDialog", "Shift+F9", "History", "Global",
     "Open history.", nullptr},
    {"showLibraryDialog", "F8", "Library", "Global",
     "Open the library.", "Library"},
    {"showStatisticsDialog", "F10", "Statistics", "Global",
     "Open statistics.", "Statistics"},
    {"showQueueTab", "Alt+Q", "Show queue", "Global",
     "Focus the queue area.", nullptr},
    {"showHistoryTab", "F9", "SB / History", "Global",
     "Show history in the Soundboard / History panel.", "SB / History"},
    {"showHelpDialog", "?", "Kest Help", "Global",
     "Open the built-in Kest help guide.", nullptr},
    {"toggleFunctionKeyHotbar", "`", "Cycle top bar", "Global",
     "Cycle the top assist row through Tonight Bar, Hotkeys, and hidden.", nullptr},
    {"showSettingsDialog", "F12", "Settings", "Global",
     "Open settings.", "Settings"},
    {"showMediaSettings", "Ctrl+Shift+L", "Media settings", "Global",
     "Open Settings directly to Media.", nullptr},
    {"showAudioSettings", "Ctrl+Shift+U", "Audio settings", "Global",
     "Open Settings directly to Audio.", nullptr},
    {"showRecordingDialog", "Ctrl+Shift+R", "Recording", "Global",
     "Open recording controls.", nullptr},
    {"queueSearchSelection", "Return", "Queue search selection", "Search",
     "Queue highlighted search rows.", nullptr},
    {"searchMoveUp", "Up", "Search selection up", "Search",
     "Move the search highlight up.", nullptr},
    {"searchMoveDown", "Down", "Search selection down", "Search",
     "Move the search highlight down.", nullptr},
    {"searchExtendUp", "Shift+Up", "Extend search selection up", "Search",
     "Extend multi-selection upward.", nullptr},
    {"searchExtendDown", "Shift+Down", "Extend search selection down", "Search",
     "Extend multi-selection downward.", nullptr},
    {"searchClearOrClose", "Esc", "Clear or close search", "Search",
     "Clear the query, then close the overlay.", nullptr},
    {"searchDeleteCharacter", "Backspace", "Delete search character", "Search",
     "Delete one search character.", nullptr},
};

// clang-format on

/// The keys of `OperatorMenuBar` and `OperatorShortcuts`.
constexpr const char *fixedKeys[] = {
    "Ctrl+L",       "Shift+F8",     "Ctrl+Shift+P", "Ctrl+Shift+V", "Ctrl+Shift+S",          "Ctrl+Z",
    "Ctrl+Shift+Z", "Ctrl+Shift+A", "Ctrl+Shift+F", "Ctrl+Shift+E", "Ctrl+Shift+M",          "Ctrl+Shift+Q",
    "Shift+F10",    "Ctrl+T",       "Ctrl+Shift+T", "Shift+F12",    "Ctrl+Alt+Shift+Return", "Ctrl+/"};

const QStringList functionRowActionIds{
    u"selectPreviousSingerAlt"_s, u"selectNextSingerAlt"_s,    u"selectPreviousQueueSong"_s, u"selectNextQueueSong"_s,
    u"toggleThemeEditor"_s,       u"toggleKaraokePanelMode"_s, u"cycleFillerDeckView"_s,     u"showLibraryDialog"_s,
    u"showHistoryTab"_s,          u"showStatisticsDialog"_s,   u"toggleFullscreen"_s,        u"showSettingsDialog"_s};

/// Keys that earlier versions gave to an action and that now mean something else.
bool isOutdated(const QString &id, const QString &sequence)
{
    static const QMap<QString, QStringList> outdated{
        {u"showQueueTab"_s, {u"Ctrl+Q"_s, u"Meta+Q"_s}},   {u"showFillerDialog"_s, {u"F7"_s}},
        {u"showRemoteSingerManagement"_s, {QString()}},    {u"showHistoryDialog"_s, {QString(), u"F8"_s, u"F9"_s}},
        {u"showHistoryTab"_s, {u"Ctrl+H"_s, u"Meta+H"_s}}, {u"showLibraryDialog"_s, {u"F9"_s}}};
    return outdated.value(id).contains(sequence);
}

bool isOutdatedFunctionRow(const ShortcutMap &map, const ShortcutMap &defaults)
{
    const auto moved = [&](const QString &id) { return map.value(id) != defaults.value(id); };
    if (moved(u"toggleThemeEditor"_s) || moved(u"toggleKaraokePanelMode"_s) ||
        map.value(u"showRemoteSingerManagement"_s) == u"F6")
        return true;
    QSet<QString> used;
    return std::any_of(functionRowActionIds.begin(), functionRowActionIds.end(), [&](const QString &id) {
        const QString key = map.value(id);
        if (!isFunctionKey(key))
            return false;
        const bool twice = used.contains(key);
        used.insert(key);
        return twice;
    });
}

} // namespace

std::span<const HotkeyAction> hotkeyActions()
{
    return actions;
}

ShortcutMap defaultHotkeySequences()
{
    ShortcutMap map;
    for (const HotkeyAction &action : actions)
        map.insert(QString::fromLatin1(action.id), QString::fromLatin1(action.sequence));
    return map;
}

bool isFixedKey(const QString &sequence)
{
    return std::ranges::any_of(fixedKeys, [&](const char *key) { return sequence == QLatin1StringView(key); });
}

bool isFunctionKey(const QString &sequence)
{
    static const QRegularExpression pattern(u"^F([1-9]|1[0-2])$"_s);
    return pattern.match(sequence).hasMatch();
}

std::optional<QString> normalizedSequence(const QString &text)
{
    const QString trimmed = text.trimmed();
    const QKeySequence sequence = QKeySequence::fromString(trimmed, QKeySequence::PortableText);
    if (!trimmed.isEmpty() && sequence.isEmpty())
        return std::nullopt;
    // A name that Qt does not know still makes a sequence, one that prints as nothing.
    for (int i = 0; i < sequence.count(); ++i) {
        if (sequence[uint(i)].key() == Qt::Key_unknown)
            return std::nullopt;
    }
    return sequence.toString(QKeySequence::PortableText);
}

QString usableSequence(const QString &actionId, const QString &text)
{
    const std::optional<QString> sequence = normalizedSequence(text);
    return sequence && !isOutdated(actionId, *sequence) ? *sequence : defaultHotkeySequences().value(actionId);
}

bool isReservedShortcut(const QString &actionId, const QString &sequence)
{
    return !sequence.isEmpty() && actionId != u"showHistoryDialog" && isOutdated(actionId, sequence);
}

ShortcutMap repairedShortcuts(const ShortcutMap &stored)
{
    const ShortcutMap defaults = defaultHotkeySequences();
    ShortcutMap map = defaults;
    for (auto action = map.begin(); action != map.end(); ++action)
        *action = usableSequence(action.key(), stored.value(action.key(), *action));
    if (isOutdatedFunctionRow(map, defaults)) {
        for (const QString &id : functionRowActionIds + QStringList{u"showRemoteSingerManagement"_s})
            map[id] = defaults.value(id);
    }
    const QString drawer = u"toggleSingerDrawer"_s;
    if (map.value(drawer) == map.value(u"toggleThemeEditor"_s))
        map[drawer] = defaults.value(drawer);
    return map;
}

} // namespace kest::qtquick
