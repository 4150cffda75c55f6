#pragma once
// A running event that records into a folder of its own, and other programs' opinion of what it wrote.
#include "Desktop.h"
#include "EventFixture.h"
#include "SoundServer.h"
#include "TestFiles.h"
#include "platform/SafeFiles.h"
#include "recording/KestMultitrackRecorder.h"
#include "recording/Recordings.h"

#include <QJsonDocument>

namespace kest::test {

inline bool passesFlacTest(const QString &path)
{
    return QProcess::execute(u"flac"_s, {u"--totally-silent"_s, u"-t"_s, path}) == 0;
}

inline QList<qint16> channelOf(const QString &path, int channel)
{
    QProcess decoder;
    decoder.start("ffmpeg", {"-v", "error", "-i", path, "-af", u"pan=mono|c0=c%1"_s.arg(channel), "-f", "s16le", "-"});
    decoder.waitForFinished();
    const QByteArray bytes = decoder.readAll();
    const auto *samples = reinterpret_cast<const qint16 *>(bytes.constData());
    return {samples, samples + bytes.size() / 2};
}

struct WithSound
{
    SoundServer &server = SoundServer::instance();
    QTemporaryDir folder;
};

struct Takes : WithSound, Event
{
    Desktop desktop;
    qtquick::Recordings &takes = *state.recordings;
    QList<QByteArray> plugged;

    Takes()
    {
        takes.setRecordingDestinationFolder(folder.filePath(u"takes"_s));
        plug(u"microphone"_s, u"first"_s);
        EXPECT_TRUE(lists({u"microphone"_s}));
    }
    ~Takes() override
    {
        state.beginShutdown();
        while (!plugged.isEmpty())
            server.removeOutput(plugged.takeLast());
    }

    void load(const QStringList &module) { plugged.append(server.control(QStringList{u"load-module"_s} + module)); }
    /// An input that hears what the output plays.
    void plug(const QString &name, const QString &output)
    {
        load({u"module-remap-source"_s, u"source_name="_s + name, u"master=%1.monitor"_s.arg(output)});
    }
    bool lists(const QStringList &wanted)
    {
        const auto listed = [this] {
            QStringList ids;
            for (const QVariant &row : takes.recordingCapabilities()[u"deviceTracks"_s].toList())
                ids.append(row.toMap()[u"id"_s].toString());
            return ids;
        };
        return QTest::qWaitFor([&] { return listed() == wanted; }, 20s);
    }

    QString inBundle(const QString &name) const { return takes.recordingLastFilePath() + u'/' + name; }
    QString capture() const { return inBundle(u"capture/multitrack-dry.flac"_s); }
    QJsonObject manifest() const { return jsonOf(inBundle(u"manifest.json"_s)); }
    /// No folder has opened before the take is listened to.
    bool desktopWasLeftAlone()
    {
        QCoreApplication::processEvents(); // a folder opens a turn later
        takes.openRecordingPreview();
        return desktop.opens({takes.recordingLastFilePath()});
    }
    bool recordsUpTo(qint64 frames)
    {
        const auto *recorder = state.findChild<qtquick::KestMultitrackRecorder *>();
        return QTest::qWaitFor([=] { return recorder->framesWritten() >= frames; }, 20s);
    }
};

} // namespace kest::test
