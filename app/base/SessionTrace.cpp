#include "base/SessionTrace.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "platform/DataLocations.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QJsonDocument>
#include <QMutex>

#include <cstdio>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumLine = 4096;
constexpr qint64 maximumFile = 262144;
constexpr int keptFiles = 6;

struct SessionTraceState
{
    QMutex mutex;
    QElapsedTimer clock;
    QString path;
    qint64 sequence = 0;

    SessionTraceState()
    {
        clock.start();
        const QString folder = logsDirectory();
        if (folder.isEmpty() || !QDir().mkpath(folder))
            return;
        QDir logs(folder);
        const QStringList files = logs.entryList({u"session-*.jsonl"_s}, QDir::Files | QDir::NoSymLinks, QDir::Time);
        for (const QString &old : files.mid(keptFiles))
            logs.remove(old);
        path = logs.filePath(
            u"session-%1-%2.jsonl"_s.arg(QDateTime::currentDateTimeUtc().toString(u"yyyyMMdd-HHmmss-zzz"_s))
                .arg(QCoreApplication::applicationPid()));
    }
};

SessionTraceState &sessionTraceState()
{
    static SessionTraceState state;
    return state;
}

bool makeRoom(const QString &path, qint64 lineLength)
{
    if (QFileInfo(path).size() + lineLength <= maximumFile)
        return true;
    const QString previous = path + u".previous.jsonl"_s;
    QFile::remove(previous);
    return QFile::rename(path, previous);
}

} // namespace

void writeSessionTrace(const QString &event, const QJsonObject &details)
{
    SessionTraceState &state = sessionTraceState();
    const QMutexLocker lock(&state.mutex);
    const QJsonObject line{
        {u"utc"_s, utcStamp()},
        {u"elapsedMs"_s, state.clock.elapsed()},
        {u"sequence"_s, ++state.sequence},
        {u"event"_s, event},
        {u"details"_s, details},
    };
    const QByteArray bytes = QJsonDocument(line).toJson(QJsonDocument::Compact) + '\n';
    if (bytes.size() > maximumLine)
        return;
    if (qEnvironmentVariableIsSet("KEST_SESSION_TRACE_STDOUT")) {
        std::fwrite(bytes.constData(), 1, static_cast<std::size_t>(bytes.size()), stdout);
        std::fflush(stdout);
    }
    if (qEnvironmentVariableIsSet("KEST_SESSION_TRACE_STDOUT_ONLY") || state.path.isEmpty())
        return;
    if (!makeRoom(state.path, bytes.size()))
        return;
    QFile file(state.path);
    if (file.open(QIODevice::WriteOnly | QIODevice::Append))
        file.write(bytes);
}

QString sessionTracePath()
{
    return sessionTraceState().path;
}

} // namespace kest::qtquick
