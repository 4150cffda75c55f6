#include "hotkeys/ActionKeys.h"

#include "hotkeys/Hotkeys.h"

#include <QKeyEvent>
#include <QKeySequence>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int functionKeys = 12;

QString functionKeyName(int index)
{
    return index >= 0 && index < functionKeys ? u"F%1"_s.arg(index + 1) : QString();
}

QString keyText(const QKeyEvent &event)
{
    return QKeySequence(event.keyCombination()).toString(QKeySequence::PortableText);
}

bool isMediaOrLaunchKey(int key)
{
    const std::pair<int, int> ranges[] = {{0x01000070, 0x01000072}, {0x01000080, 0x01000086}, {0x010000A0, 0x010000B3},
                                          {0x010000B5, 0x010000B6}, {0x010000D1, 0x010000D1}, {0x010000FF, 0x01000100},
                                          {0x0100010E, 0x01000112}};
    return std::any_of(std::begin(ranges), std::end(ranges),
                       [key](const auto &range) { return key >= range.first && key <= range.second; });
}

QString actionKeyDisplayLabel(const QString &text)
{
    static const QMap<QString, QString> labels{{u"Toggle Media Play/Pause"_s, u"Media Play/Pause"_s},
                                               {u"Monitor Brightness Up"_s, u"Brightness Up"_s},
                                               {u"Monitor Brightness Down"_s, u"Brightness Down"_s},
                                               {u"Keyboard Light On/Off"_s, u"Keyboard Light"_s},
                                               {u"Display"_s, u"Display Switch"_s},
                                               {u"WLAN"_s, u"Wi-Fi"_s},
                                               {u"Wireless"_s, u"Wi-Fi"_s}};
    return labels.value(text, text);
}

QSet<QString> actionKeyNames()
{
    QSet<QString> names;
    for (const char *name : {"Volume Down",
                             "Volume Mute",
                             "Volume Up",
                             "Media Play",
                             "Media Stop",
                             "Media Previous",
                             "Media Next",
                             "Media Record",
                             "Media Pause",
                             "Toggle Media Play/Pause",
                             "Launch Mail",
                             "Launch Media",
                             "Monitor Brightness Up",
                             "Monitor Brightness Down",
                             "Keyboard Light On/Off",
                             "Keyboard Brightness Up",
                             "Keyboard Brightness Down",
                             "Display",
                             "Bluetooth",
                             "WLAN",
                             "Wireless", // The second is how newer Qt versions call it
                             "Touchpad Toggle",
                             "Touchpad On",
                             "Touchpad Off"})
        names.insert(QString::fromLatin1(name));
    for (const QChar c : u"0123456789ABCDEFGH"_s)
        names.insert(u"Launch (%1)"_s.arg(c));
    return names;
}

} // namespace

bool isStorableAlias(const QString &keyText, const QString &functionKey)
{
    static const QSet<QString> names = actionKeyNames();
    return names.contains(keyText) && isFunctionKey(functionKey);
}

bool ActionKeys::handleKey(const QKeyEvent &event)
{
    if (event.isAutoRepeat())
        return false;
    return actionKeyLearningVisible() ? handleFunctionRowLearningKey(event) : handleActionKeyCalibrationKey(event);
}

// --- Learning the row ------------------------------------------------------------------------------------------------

QString ActionKeys::actionKeyLearningTarget() const
{
    return functionKeyName(m_actionKeyLearningIndex);
}

QString ActionKeys::actionKeyLearningProgress() const
{
    return actionKeyLearningVisible() ? u"%1 of 12"_s.arg(m_actionKeyLearningIndex + 1) : QString();
}

void ActionKeys::startActionKeyLearning()
{
    closeQuestion();
    m_actionKeyLearningIndex = 0;
    say(u"Press F1"_s);
    Q_EMIT m_notify.actionKeyCalibrationChanged();
    Q_EMIT m_notify.actionKeyLearningChanged();
    Q_EMIT m_notify.changed();
}

void ActionKeys::cancelActionKeyLearning()
{
    if (!actionKeyLearningVisible())
        return;
    m_actionKeyLearningIndex = -1;
    say(u"Function row learning cancelled"_s);
    Q_EMIT m_notify.actionKeyLearningChanged();
    Q_EMIT m_notify.changed();
}

bool ActionKeys::handleFunctionRowLearningKey(const QKeyEvent &event)
{
    const QString target = actionKeyLearningTarget();
    const QString pressed = keyText(event);
    if (event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F12) {
        if (pressed != target) {
            tell(u"Press %1 to continue learning the function row"_s.arg(target));
            return true;
        }
    } else if (isMediaOrLaunchKey(event.key())) {
        if (!pressed.isEmpty()) {
            settings.persistedActionKeyAliases[pressed] = target;
            m_sessionActionKeyAliases.remove(pressed);
            m_handledActionKeys.insert(pressed);
        }
    } else {
        return false;
    }
    if (++m_actionKeyLearningIndex == functionKeys)
        m_actionKeyLearningIndex = -1;
    say(actionKeyLearningVisible() ? u"Press %1"_s.arg(actionKeyLearningTarget()) : u"Function row learned"_s);
    saveSoon();
    Q_EMIT m_notify.hotkeysChanged();
    Q_EMIT m_notify.actionKeyLearningChanged();
    Q_EMIT m_notify.changed();
    return true;
}

// --- Asking about one key --------------------------------------------------------------------------------------------

bool ActionKeys::handleActionKeyCalibrationKey(const QKeyEvent &event)
{
    const QString pressed = isMediaOrLaunchKey(event.key()) ? keyText(event) : QString();
    if (pressed.isEmpty())
        return false;
    const QString functionKey =
        m_sessionActionKeyAliases.value(pressed, settings.persistedActionKeyAliases.value(pressed));
    if (!functionKey.isEmpty()) {
        const QString action = m_features.hotkeys->settings.shortcutMap.key(functionKey);
        if (!action.isEmpty())
            Q_EMIT m_notify.actionKeyAliasActivated(action);
        return !action.isEmpty();
    }
    if (m_handledActionKeys.contains(pressed) || pressed == m_actionKeyCalibrationSequence)
        return false;
    m_actionKeyCalibrationSequence = pressed;
    m_actionKeyCalibrationLabel = actionKeyDisplayLabel(pressed);
    say(u"Action key detected"_s);
    Q_EMIT m_notify.actionKeyCalibrationChanged();
    Q_EMIT m_notify.changed();
    return true;
}

QStringList ActionKeys::functionKeyCalibrationChoices() const
{
    QStringList choices;
    for (int index = 0; index < functionKeys; ++index)
        choices.append(functionKeyName(index));
    return choices;
}

void ActionKeys::assignActionKeyAlias(const QString &functionKey, bool remember)
{
    const QString key = functionKey.trimmed().toUpper();
    if (!actionKeyCalibrationVisible())
        return;
    if (!isFunctionKey(key)) {
        tell(u"Choose a function key from F1 to F12"_s);
        return;
    }
    const QString pressed = m_actionKeyCalibrationSequence;
    m_sessionActionKeyAliases[pressed] = key;
    if (remember)
        settings.persistedActionKeyAliases[pressed] = key;
    m_handledActionKeys.insert(pressed);
    say(u"%1 will act like %2"_s.arg(m_actionKeyCalibrationLabel, key));
    closeQuestion();
    saveSoon();
    m_features.hotkeys->rebuildHotkeyRows();
    Q_EMIT m_notify.hotkeysChanged();
    Q_EMIT m_notify.actionKeyCalibrationChanged();
    Q_EMIT m_notify.actionKeyLearningChanged(); // also tells how many keys can be forgotten
    Q_EMIT m_notify.changed();
}

void ActionKeys::dismissActionKeyCalibration()
{
    if (actionKeyCalibrationVisible())
        m_handledActionKeys.insert(m_actionKeyCalibrationSequence);
    closeQuestion();
    Q_EMIT m_notify.actionKeyCalibrationChanged();
}

void ActionKeys::closeQuestion()
{
    m_actionKeyCalibrationSequence.clear();
    m_actionKeyCalibrationLabel.clear();
}

// --- Aliases ---------------------------------------------------------------------------------------------------------

int ActionKeys::actionKeyAliasCount() const
{
    QMap<QString, QString> all = settings.persistedActionKeyAliases;
    all.insert(m_sessionActionKeyAliases);
    return int(all.size());
}

QStringList ActionKeys::aliasesOf(const QString &functionKey) const
{
    return settings.persistedActionKeyAliases.keys(functionKey) + m_sessionActionKeyAliases.keys(functionKey);
}

void ActionKeys::clearActionKeyAliases()
{
    if (actionKeyAliasCount() == 0)
        return;
    settings.persistedActionKeyAliases.clear();
    m_sessionActionKeyAliases.clear();
    m_handledActionKeys.clear();
    saveSoon();
    say(u"Learned action-key overrides cleared"_s);
    Q_EMIT m_notify.hotkeysChanged();
    Q_EMIT m_notify.actionKeyLearningChanged();
    Q_EMIT m_notify.changed();
}

void ActionKeys::forgetEverything()
{
    settings.persistedActionKeyAliases.clear();
    m_sessionActionKeyAliases.clear();
    m_handledActionKeys.clear();
    closeQuestion();
    m_actionKeyLearningIndex = -1;
}

} // namespace kest::qtquick
