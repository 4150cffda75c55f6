// Runs the document tests of this folder on a running event: the program's own operator state stands behind them.
#include "AppTest.h"
#include "EventFixture.h"
#include "FreePort.h"
#include "SoundServer.h"

#include "platform/DataLocations.h"
#include "playback/Transport.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"
#include "rotation/NextPerformance.h"
#include "rotation/RemovedSingers.h"
#include "shell/KestQtQuickLayoutModel.h"
#include "updates/KestUpdateController.h"

#include <QDataStream>
#include <QDir>
#include <QFile>
#include <QJsonArray>
#include <QJsonObject>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickStyle>
#include <QTemporaryDir>
#include <QtQuickTest>

extern void qml_register_types_KestQtQuick();

/// What happens to the event without the operator's hands on the window.
class Night : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    kest::qtquick::KestQtQuickOperatorState &state() { return m_event.state; }
    kest::qtquick::KestUpdateController updates;

    /// A venue remembers the songs of singers who leave.
    Q_INVOKABLE void openVenue()
    {
        const QJsonObject venue{{u"id"_s, u"bar"_s}};
        m_event.state.profiles->settings.djProfiles = {
            QJsonObject{{u"id"_s, u"dj"_s}, {u"venues"_s, QJsonArray{venue}}}};
        m_event.state.profiles->settings.selectedDJProfileId = u"dj"_s;
        m_event.state.venues->settings.selectedVenueId = u"bar"_s;
    }
    /// As after a restart: nobody has confirmed that the room is ready.
    Q_INVOKABLE void leaveUnconfirmed() { m_event.state.session->clearEvent(); }
    /// Adds a singer at the end of the rotation; the answer is the singer's id.
    Q_INVOKABLE int sing(const QString &name) { return m_event.sing(name); }
    Q_INVOKABLE void queue(int singerId, const QStringList &titles) { m_event.queue(singerId, titles); }
    /// A song that can be played: silence of the given length. The answer is its path.
    Q_INVOKABLE QString silence(const QString &fileName, int milliseconds)
    {
        constexpr int bytesPerSecond = 16000;
        const int size = milliseconds * bytesPerSecond / 1000;
        QFile file(m_songs.filePath(fileName));
        if (!QFileInfo(file).dir().mkpath(u"."_s) || !file.open(QIODevice::WriteOnly))
            return {};
        QDataStream wav(&file);
        wav.setByteOrder(QDataStream::LittleEndian);
        wav.writeRawData("RIFF", 4);
        wav << quint32(36 + size);
        wav.writeRawData("WAVEfmt ", 8);
        wav << quint32(16) << quint16(1) << quint16(1) << quint32(bytesPerSecond / 2) << quint32(bytesPerSecond)
            << quint16(2) << quint16(16);
        wav.writeRawData("data", 4);
        wav << quint32(size);
        file.write(QByteArray(size, 0));
        return file.fileName();
    }
    Q_INVOKABLE void queueSilence(int singerId, const QString &title, int milliseconds)
    {
        const QString path = silence(title + u".wav"_s, milliseconds);
        const int id = kest_core_add_song(m_event.core, path.toUtf8(), title.toUtf8(), "Artist", "wav");
        m_event.state.queueing->queueSongIdsForSinger({{id}, singerId}, false);
    }
    /// Writes a file whose bytes are the characters of the text, and the folders above it. The answer is its path.
    Q_INVOKABLE QString write(const QString &name, const QString &latin1)
    {
        QFile file(m_songs.filePath(name));
        QFileInfo(file).dir().mkpath(u"."_s);
        return file.open(QIODevice::WriteOnly) && file.write(latin1.toLatin1()) >= 0 ? file.fileName() : QString();
    }
    Q_INVOKABLE QString read(const QString &path)
    {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? QString::fromLatin1(file.readAll()) : QString();
    }
    Q_INVOKABLE QIODevice *opened(const QString &path)
    {
        auto *file = new QFile(path, this);
        return file->open(QIODevice::ReadOnly) ? file : nullptr;
    }
    /// The answer is its path.
    Q_INVOKABLE QString textFile(const QString &fileName, const QString &text)
    {
        QFile file(m_songs.filePath(fileName));
        return file.open(QIODevice::WriteOnly) && file.write(text.toUtf8()) >= 0 ? file.fileName() : QString();
    }
    Q_INVOKABLE int song(const QString &title) { return m_event.song(title); }
    Q_INVOKABLE QStringList singers() const { return m_event.singers(); }
    Q_INVOKABLE QStringList queued(int singerId) const { return m_event.queued(singerId); }
    /// The next singer's song becomes the loaded one, and plays.
    Q_INVOKABLE void playNext()
    {
        m_event.state.nextPerformance->advanceRotation();
        m_event.state.transport->startSong();
        m_event.state.refreshPublishedState();
    }
    Q_INVOKABLE void finish() { m_event.state.nextPerformance->completeCurrentPerformance(u"Playback finished"_s); }
    /// So many more songs are in the history.
    Q_INVOKABLE void remember(const QString &singer, int count)
    {
        for (int i = 0; i < count; ++i)
            kest_core_restore_history_entry(m_event.core, m_event.song(singer), 1, singer.toUtf8(), 1 + i);
        m_event.state.refreshPublishedState();
    }
    Q_INVOKABLE void markRegular(const QString &key)
    {
        kest::qtquick::KestRemoteSingerStore(kest::qtquick::remoteSingerStorePath())
            .updateSingerVenueRegular(m_event.state.remoteSingers->remoteSingerScope(), key, true);
        m_event.state.refreshPublishedState();
    }
    /// A phone posts to the service; the answer is the HTTP status.
    Q_INVOKABLE int phone(const QString &path, const QJsonObject &body)
    {
        const QByteArray request = "POST " + path.toUtf8() + " HTTP/1.1\r\nContent-Type: application/json\r\n\r\n" +
                                   kest::qtquick::compactJson(body);
        return m_event.state.remote->processRemoteRequest(request, u"127.0.0.1"_s).status;
    }
    Q_INVOKABLE int freePort() const { return kest::test::freePort(); }
    /// An input method has composed this so far, or is done with it.
    Q_INVOKABLE void compose(const QString &syllables, const QString &done = {})
    {
        QInputMethodEvent event(syllables, {});
        event.setCommitString(done);
        QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
    }
    Q_INVOKABLE void clear()
    {
        kest_core_stop(m_event.core);
        kest_core_clear_current(m_event.core);
        while (!m_event.singers().isEmpty())
            m_event.state.removedSingers->deleteSinger(0);
    }

private:
    const QTemporaryDir m_songs;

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
        SoundServer::instance();
        QQuickStyle::setStyle(u"Basic"_s);
        qml_register_types_KestQtQuick();
    }
    void qmlEngineAvailable(QQmlEngine *engine)
    {
        engine->addImportPath(u"qrc:/qt/qml"_s);
        auto *night = new Night(engine);
        QQmlContext *context = engine->rootContext();
        context->setContextProperty(u"night"_s, night);
        context->setContextProperty(u"operatorState"_s, &night->state());
        context->setContextProperty(u"layout"_s, &m_layout);
        context->setContextProperty(u"updates"_s, &night->updates);
        context->setContextProperty(u"uiSmokeMode"_s, false);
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
