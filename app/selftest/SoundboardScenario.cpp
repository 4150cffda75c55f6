// The soundboard's window under the operator's hands: playing, stopping, carrying and renaming a button.
#include "selftest/Scenarios.h"
#include "selftest/SyntheticInput.h"
#include "selftest/Workflow.h"
#include "soundboard/Soundboard.h"

#include <QMediaPlayer>
#include <QQuickItem>
#include <QQuickWindow>

#include <memory>

namespace kest::qtquick {

namespace {

class SoundboardHands
{
public:
    explicit SoundboardHands(Workflow &night) : m_night(night), m_board(*night.operatorState.soundboardClips) {}

    void recordGeometry()
    {
        m_night.awaitItem(tileName(1));
        m_night.activate(window());
        m_night.waitFor([this] { return window() && window()->isExposed(); });
        if (window())
            window()->grabWindow(); // lays the window out
        m_recorded = geometry();
    }
    void point(QEvent::Type type, int clip, double across = 0.5)
    {
        if (const QQuickItem *tile = m_night.quickItem(tileName(clip)); tile && window())
            sendMouse(*window(), type, tile->mapToScene({tile->width() * across, tile->height() / 2}), m_time += 100);
    }
    void click(int clip)
    {
        point(QEvent::MouseButtonPress, clip);
        point(QEvent::MouseButtonRelease, clip);
    }
    void enter(int clip)
    {
        QQuickItem *grid = m_night.quickItem(u"soundboardClipGrid"_s);
        if (!grid)
            return;
        grid->setProperty("currentIndex", clip);
        grid->forceActiveFocus();
        type(Qt::Key_Return);
    }
    void type(int key, const QString &text = {})
    {
        if (window())
            pressKey(*window(), key, text, Qt::NoModifier);
    }
    /// Judges before any queued work of the player has run.
    void checkStop()
    {
        m_stoppedImmediately = m_board.activeSoundboardClip().isEmpty() && m_board.soundboardMediaUrl().isEmpty() &&
                               player() && player()->playbackState() == QMediaPlayer::StoppedState &&
                               player()->source().isEmpty();
    }
    void capture(const QString &label) { m_night.savePicture(window(), label); }

    QJsonObject observe()
    {
        const QMediaPlayer *sound = player();
        const QQuickItem *editor = m_night.quickItem(u"soundboardInlineName0"_s);
        return {{u"clipsReady"_s, m_board.soundboardClips().size() > 1},
                {u"fixedButtonGeometry"_s, m_recorded.size() == 2 && m_recorded == geometry()},
                {u"firstSound"_s, m_board.soundboardClips().value(0)},
                {u"soundboardRealMediaEnabled"_s, qEnvironmentVariableIsSet("KEST_REAL_MEDIA_SMOKE")},
                {u"activeSoundIndex"_s, activeIndex()},
                {u"soundboardPlayerState"_s, sound ? int(sound->playbackState()) : -1},
                {u"soundboardPlayerError"_s, sound ? int(sound->error()) : -1},
                {u"soundboardPositionAdvanced"_s, sound && sound->position() > 0},
                {u"soundboardSourceMatches"_s, sound && sound->source() == m_board.soundboardMediaUrl()},
                {u"soundboardStoppedImmediately"_s, m_stoppedImmediately},
                {u"inlineEditing"_s, editor && editor->isVisible() && editor->hasActiveFocus()},
                {u"inlineVisible"_s, editor && editor->isVisible()},
                {u"insertionVisible"_s, isSet(u"soundboardDrop1"_s, "containsDrag")},
                {u"dragActive"_s, isSet(tileName(0), "dragActive")}};
    }

private:
    static QString tileName(int clip) { return u"soundboardClip%1"_s.arg(clip); }
    QQuickWindow *window()
    {
        const QQuickItem *grid = m_night.quickItem(u"soundboardClipGrid"_s);
        return grid ? grid->window() : nullptr;
    }
    /// As the class that knows the address of a device; the QML property `source` does not.
    QMediaPlayer *player() { return qobject_cast<QMediaPlayer *>(m_night.object(u"soundboardMediaPlayer"_s)); }
    bool isSet(const QString &name, const char *property)
    {
        const QObject *object = m_night.object(name);
        return object && object->property(property).toBool();
    }
    int activeIndex() const
    {
        for (int clip = 0; clip < m_board.soundboardClips().size(); ++clip) {
            if (QUrl::fromLocalFile(m_board.soundboardClipPath(clip)) == m_board.soundboardMediaUrl())
                return clip;
        }
        return -1;
    }
    QList<QRectF> geometry()
    {
        QList<QRectF> tiles;
        for (const int clip : {0, 1}) {
            if (const QQuickItem *tile = m_night.quickItem(tileName(clip)))
                tiles.append({tile->mapToScene({0, 0}), tile->size()});
        }
        return tiles;
    }

    Workflow &m_night;
    const Soundboard &m_board;
    QList<QRectF> m_recorded;
    quint64 m_time = 1000;
    bool m_stoppedImmediately = false;
};

using Hands = std::shared_ptr<SoundboardHands>;

void playAndStop(Workflow &night, const Hands &hands)
{
    const auto plays = [](int clip) {
        return QJsonObject{{"activeSoundIndex", clip},
                           {"soundboardPlayerState", 1},
                           {"soundboardPlayerError", 0},
                           {"soundboardSourceMatches", true}};
    };
    QJsonObject firstIsHeard = plays(0);
    firstIsHeard.insert("soundboardPositionAdvanced", true);
    const QJsonObject stopped{
        {"activeSoundIndex", -1}, {"soundboardPlayerState", 0}, {"soundboardStoppedImmediately", true}};

    night.addStep("Click first sound and produce real playback", firstIsHeard, [hands] { hands->click(0); });
    night.addStep("Second click stops the active sound immediately", stopped, [hands] {
        hands->click(0);
        hands->checkStop();
    });
    night.addStep("Enter replays the stopped sound", firstIsHeard, [hands] { hands->enter(0); });
    night.addStep("A different button switches the active sound", plays(1), [hands] { hands->click(1); });
    night.addStep("Enter stops the same active sound immediately", stopped, [hands] {
        hands->enter(1);
        hands->checkStop();
    });
}

void carryAndRename(Workflow &night, const Hands &hands)
{
    night.addStep("Press first sound", {}, [hands] { hands->point(QEvent::MouseButtonPress, 0); });
    night.addStep("Start drag", {}, [hands] { hands->point(QEvent::MouseMove, 0, 0.9); });
    night.addStep("Show insertion line after second sound", {{"insertionVisible", true}, {"fixedButtonGeometry", true}},
                  [hands] { hands->point(QEvent::MouseMove, 1, 0.9); });
    night.addStep("Capture insertion line", {}, [hands] { hands->capture(".drag"); });
    night.addStep("Drop first sound after second", {{"firstSound", "Big Cheer"}, {"fixedButtonGeometry", true}},
                  [hands] { hands->point(QEvent::MouseButtonRelease, 1, 0.9); });
    night.addStep("First click for inline rename", {}, [hands] { hands->click(0); });
    night.addStep("Double-click to rename inline", {{"inlineEditing", true}}, [&night, hands] {
        for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease})
            hands->point(type, 0);
        QTimer::singleShot(300ms, &night, [hands] { hands->capture(".inline-attempt"); });
    });
    night.addStep("Capture inline editor", {}, [hands] { hands->capture(".inline"); });
    night.addStep("Enter a new name", {{"firstSound", "Renamed sound"}}, [hands] {
        hands->type(Qt::Key_R, "Renamed sound");
        hands->type(Qt::Key_Return);
    });
}

} // namespace

void soundboardEditor(Workflow &night, const NightClips &)
{
    const auto hands = std::make_shared<SoundboardHands>(night);
    night.extraObserver = [hands] { return hands->observe(); };
    const auto open = [&night, &board = *night.operatorState.soundboardClips] {
        board.showSoundboardDialog();
        // A first start is still copying the clips, and the window is made in the background.
        night.waitFor([&] { return board.controller()->initialized() && night.quickItem("soundboardClip1"); });
    };
    night.addStep("Open Soundboard", {{"clipsReady", true}, {"soundboardRealMediaEnabled", true}}, open).holdMs = 300;
    night.addStep("Record fixed button spacing", {{"fixedButtonGeometry", true}}, [hands] { hands->recordGeometry(); });
    playAndStop(night, hands);
    carryAndRename(night, hands);
}

} // namespace kest::qtquick
