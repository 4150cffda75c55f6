// Runs the document tests of this folder on a running event: the program's own operator state stands behind them.
#include "AppTest.h"
#include "EventFixture.h"

#include "rotation/NextPerformance.h"
#include "rotation/RemovedSingers.h"
#include "shell/KestQtQuickLayoutModel.h"

#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickStyle>
#include <QtQuickTest>

extern void qml_register_types_KestQtQuick();

/// What happens to the event without the operator's hands on the window.
class Night : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    kest::qtquick::KestQtQuickOperatorState &state() { return m_event.state; }

    /// Adds a singer at the end of the rotation; the answer is the singer's id.
    Q_INVOKABLE int sing(const QString &name) { return m_event.sing(name); }
    Q_INVOKABLE void queue(int singerId, const QStringList &titles) { m_event.queue(singerId, titles); }
    Q_INVOKABLE QStringList singers() const { return m_event.singers(); }
    Q_INVOKABLE QStringList queued(int singerId) const { return m_event.queued(singerId); }
    /// The next singer's song becomes the loaded one, and plays.
    Q_INVOKABLE void playNext()
    {
        m_event.state.nextPerformance->advanceRotation();
        kest_core_play(m_event.core);
        m_event.state.currentSong->performance.currentPerformanceStarted = true;
        m_event.state.published->refreshPublishedState();
    }
    Q_INVOKABLE void finish()
    {
        m_event.state.nextPerformance->completeCurrentPerformance(QStringLiteral("Playback finished"));
    }
    Q_INVOKABLE void clear()
    {
        kest_core_stop(m_event.core);
        kest_core_clear_current(m_event.core);
        while (!m_event.singers().isEmpty())
            m_event.state.removedSingers->deleteSinger(0);
    }

private:
    struct Running : kest::test::Event
    {
        void TestBody() override {}
    } m_event;
};

class Setup : public QObject
{
    Q_OBJECT

public Q_SLOTS:
    void applicationAvailable()
    {
        QQuickStyle::setStyle(QStringLiteral("Basic"));
        qml_register_types_KestQtQuick();
    }
    void qmlEngineAvailable(QQmlEngine *engine)
    {
        engine->addImportPath(QStringLiteral("qrc:/qt/qml"));
        auto *night = new Night(engine);
        QQmlContext *context = engine->rootContext();
        context->setContextProperty(QStringLiteral("night"), night);
        context->setContextProperty(QStringLiteral("operatorState"), &night->state());
        context->setContextProperty(QStringLiteral("layout"), &m_layout);
        context->setContextProperty(QStringLiteral("uiSmokeMode"), false);
    }

private:
    kest::qtquick::KestQtQuickLayoutModel m_layout;
};

int main(int argc, char **argv)
{
    const QTemporaryDir home;
    kest::test::leaveTheUserAlone(home);
    Setup setup;
    return quick_test_main_with_setup(argc, argv, "event", nullptr, &setup);
}

#include "main.moc"
