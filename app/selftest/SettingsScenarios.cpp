// One run changes whatever the Settings window offers, by keyboard. The next run must show the same.
#include "desk/OperatorWindows.h"
#include "profiles/DjProfiles.h"
#include "selftest/PersistedState.h"
#include "selftest/Scenarios.h"
#include "selftest/SelfTestSupport.h"
#include "selftest/SyntheticInput.h"
#include "selftest/Workflow.h"

#include <QQmlEngine>
#include <QQmlProperty>
#include <QQuickItem>
#include <QQuickWindow>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int paneCount = 14;
constexpr auto patience = 60s;

const QStringList leftAlone{
    u"Accept remote requests"_s, // these three would use the network
    u"Check for Kest updates"_s,    u"Private update access token"_s,
    u"Choose profile at startup"_s, // the next run goes through the chooser
    u"Keys for Themes"_s,           // a function row without F5 and F6 is renewed at the start
    u"Keys for Play/EQ/Remote"_s,
};
/// They belong to the moment, not to the DJ.
const QStringList notKept{u"Karaoke volume"_s, u"Playback tempo"_s};

struct Kind
{
    const char *type;
    const char *shows;
    QList<int> keys; ///< One of them moves it, wherever it stands. None: it is typed into.
};

const Kind kinds[] = {
    {"QQuickCheckBox", "checked", {Qt::Key_Space}},
    {"QQuickComboBox", "currentText", {Qt::Key_Down, Qt::Key_Up}},
    {"QQuickSlider", "value", {Qt::Key_Right, Qt::Key_Left}},
    {"QQuickSpinBox", "value", {Qt::Key_Up, Qt::Key_Down}},
    {"QQuickTextField", "text", {}},
};

struct Control
{
    QPointer<QQuickItem> item;
    const Kind *kind;
    QString name;

    QString shown() const
    {
        const QVariant value = item->property(kind->shows);
        return value.typeId() == QMetaType::Double ? QString::number(value.toDouble(), 'f', 3) : value.toString();
    }
    void press(int key, const QString &text = {}) const { pressKey(*item->window(), key, text, Qt::NoModifier); }
    void typeOver(const QString &text) const
    {
        QMetaObject::invokeMethod(item, "selectAll");
        for (const QChar character : text)
            press(character.toUpper().unicode(), character);
        press(Qt::Key_Return);
    }
};

void collect(QQuickItem *item, QList<Control> &controls)
{
    if (!item->isVisible() || item->objectName() == u"settingsSearchField")
        return;
    const auto kind = std::ranges::find_if(kinds, [item](const Kind &each) { return item->inherits(each.type); });
    if (kind != std::end(kinds)) {
        controls.append({item, kind, QQmlProperty::read(item, u"Accessible.name"_s, qmlContext(item)).toString()});
        return;
    }
    for (QQuickItem *child : item->childItems())
        collect(child, controls);
}

class SettingsWalk
{
public:
    explicit SettingsWalk(Workflow &night) : m_night(night) {}

    QJsonArray complaints;

    /// From the bottom up, so that a switch comes after what it disables; then again for what a switch has brought out.
    void changePane(int pane)
    {
        QSet<QQuickItem *> tried;
        for (int round = 0; round < 2; ++round) {
            QList<Control> controls = controlsOf(pane);
            std::ranges::reverse(controls);
            for (const Control &control : std::as_const(controls)) {
                if (!control.item || !control.item->isEnabled() || tried.contains(control.item))
                    continue;
                tried.insert(control.item);
                if (!leftAlone.contains(control.name) && control.item->property("count") != 1)
                    change(control);
            }
        }
        if (tried.isEmpty())
            complaints.append(u"Pane %1 shows no control"_s.arg(pane));
    }

    QJsonObject everythingShown()
    {
        QJsonObject values;
        for (int pane = 0; pane < paneCount; ++pane) {
            int place = 0;
            for (const Control &control : controlsOf(pane)) {
                if (!notKept.contains(control.name))
                    values[u"%1.%2 %3"_s.arg(pane).arg(++place).arg(control.name)] = control.shown();
            }
        }
        return values;
    }

private:
    QList<Control> controlsOf(int pane)
    {
        const auto settings = [this] { return qobject_cast<QQuickWindow *>(m_night.shownObject(u"settingsWindow"_s)); };
        m_night.operatorState.windows->showSettingsDialog();
        QList<Control> controls;
        if (!m_night.waitFor(settings, patience))
            return controls;
        m_night.activate(settings());
        QMetaObject::invokeMethod(settings(), "showPane", pane);
        m_night.waitFor(
            [&] {
                collect(settings()->contentItem(), controls);
                return !controls.isEmpty();
            },
            patience);
        return controls;
    }

    void change(const Control &control)
    {
        const QString before = control.shown();
        control.item->forceActiveFocus();
        for (const int key : control.kind->keys) {
            if (control.shown() == before)
                control.press(key);
        }
        if (control.kind->keys.isEmpty())
            retype(control);
        if (control.shown() == before)
            complaints.append(control.name + u" stays at "_s + before);
    }

    void retype(const Control &field)
    {
        const QString before = field.shown();
        const int serial = ++m_typed;
        const bool isColour = before.startsWith(u'#'), isShortcut = field.name.startsWith(u"Keys for");
        if (!isColour && !isShortcut && field.name != u"X" && field.name != u"Y")
            return field.typeOver(u"Words %1"_s.arg(serial));
        field.typeOver(u"no such thing"_s);
        if (field.shown() != before)
            complaints.append(field.name + u" takes nonsense"_s);
        field.typeOver(isColour     ? u"#4080%1"_s.arg(serial, 2, 16, QChar(u'0'))
                       : isShortcut ? u"Meta+%1+F%2"_s.arg(serial % 2 ? u"Alt" : u"Ctrl").arg(serial / 2 % 30 + 1)
                                    : QString::number(1000 + serial));
    }

    Workflow &m_night;
    int m_typed = 0; ///< No two fields get the same text.
};

} // namespace

void restartSettingsSeed(Workflow &night, const NightClips &)
{
    night.operatorState.profiles->completeStartupProfileSelection();
    const auto walk = std::make_shared<SettingsWalk>(night);
    night.extraObserver = [walk] { return QJsonObject{{"complaints", walk->complaints}}; };
    for (int pane = 0; pane < paneCount; ++pane)
        night.addStep(u"Every control of pane %1 takes a new value and refuses nonsense"_s.arg(pane),
                      {{"complaints", QJsonArray()}}, [walk, pane] { walk->changePane(pane); });
    night.onFinished = [walk] {
        QCoreApplication::exit(writeExpectedState({{"controls", walk->everythingShown()}}) ? 0 : selfTestFailed);
    };
}

void restartSettingsVerify(Workflow &night, const NightClips &)
{
    night.operatorState.profiles->loadDJProfile(0, {}); // what Return does in the chooser
    night.operatorState.profiles->completeStartupProfileSelection();
    const auto shown = std::make_shared<QJsonObject>();
    night.extraObserver = [shown] { return QJsonObject{{"controls", *shown}}; };
    night.addStep("Fresh process shows every setting as it was left",
                  {{"controls", readExpectedState().value(u"controls").toObject({{"left", "nothing"}})}},
                  [&night, shown] { *shown = SettingsWalk(night).everythingShown(); });
}

} // namespace kest::qtquick
