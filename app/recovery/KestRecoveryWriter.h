#pragma once
#include "platform/ProcessLock.h"
#include "recovery/EventRecoveryDocument.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>

namespace kest::qtquick {

/// Replaces the file whole or leaves it as it was. Refuses empty contents and what no reader would accept.
bool writeFileAtomically(const QString &path, const QByteArray &bytes, QString *errorText = nullptr);

/// Owns the saved event and writes it on a thread of its own, the previous good file becoming the backup. Snapshots
/// that come while it writes replace each other, so the newest is always the next one.
///
/// A disk that cannot be written keeps nobody from a show: the event is ours all the same, every write fails, and the
/// lock is taken as soon as that is possible. An event that is found only then goes to the archives first.
class KestRecoveryWriter
{
public:
    struct Result
    {
        qint64 generation = 0;
        bool ok = false;
        bool unattended = false;
        bool isProtected = false; ///< The file on disk must not be replaced.
        int singerCount = 0;
        int queueCount = 0;
        double elapsedMilliseconds = 0;
        QString message; ///< Empty on success.
    };
    using Callback = std::function<void(const Result &)>;

    /// The callback runs on the writer's thread.
    KestRecoveryWriter(const EventRecoveryPaths &paths, Callback callback);
    /// Writes what is still waiting.
    ~KestRecoveryWriter();

    /// False when the event belongs to another process; the status text says so.
    bool available() const { return m_refusal.isEmpty(); }
    QString statusText() const { return m_refusal; }

    /// Never waits for the disk. Answers the snapshot's generation, 0 when it was refused.
    qint64 submit(const QJsonObject &snapshot, bool unattended);
    /// Waits until all is written; answers how the last write went.
    Result waitForIdle();

private:
    struct Snapshot
    {
        QJsonObject document;
        qint64 generation = 0;
        bool unattended = false;
    };

    void run();
    ProcessLock::State takeLock();
    Result write(const Snapshot &snapshot);
    void writeRecoverySnapshot(const QJsonObject &document, Result &result);
    bool keepPrevious(Result &result) const;

    const EventRecoveryPaths m_paths;
    const Callback m_callback;
    std::optional<ProcessLock> m_lock;
    QString m_refusal; ///< Why the event is not ours; empty while it is.

    std::mutex m_mutex; ///< Guards everything below.
    std::condition_variable m_wake;
    std::condition_variable m_idle;
    std::optional<Snapshot> m_pending;
    bool m_writing = false;
    bool m_stopping = false;
    qint64 m_lastGeneration = 0;
    Result m_lastResult;

    std::thread m_thread;
};

} // namespace kest::qtquick
