#include "recovery/KestRecoveryWriter.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "kest_core.h"
#include "platform/SafeFiles.h"
#include "recovery/RecoveryArchives.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>

#include <utility>

namespace kest::qtquick {

namespace {

const QString takenMessage = u"Another Kest process owns this event; close it before editing or saving"_s;

} // namespace

bool writeFileAtomically(const QString &path, const QByteArray &bytes, QString *errorText)
{
    const auto fail = [errorText](const QString &reason) {
        if (errorText)
            *errorText = reason;
        return false;
    };
    if (bytes.isEmpty())
        return fail(u"snapshot is empty"_s);
    if (bytes.size() > kest_core_max_json_file_bytes())
        return fail(u"snapshot is too large"_s);
    if (!QFileInfo(path).absoluteDir().mkpath(u"."_s))
        return fail(u"could not create recovery folder"_s);
    if (errorText)
        errorText->clear();
    return replaceWholeFile(path, bytes, FileReaders::OwnerOnly, errorText);
}

KestRecoveryWriter::KestRecoveryWriter(const EventRecoveryPaths &paths, Callback callback)
    : m_paths(paths)
    , m_callback(std::move(callback))
{
    const ProcessLock::State lock = takeLock();
    m_mayHideAnEvent =
        lock == ProcessLock::Failed && !QFileInfo::exists(paths.recoveryFile) && !QFileInfo::exists(paths.backupFile);
    if (lock == ProcessLock::Taken)
        m_refusal = takenMessage;
    else
        m_thread = std::thread([this] { run(); });
}

KestRecoveryWriter::~KestRecoveryWriter()
{
    {
        const std::lock_guard lock(m_mutex);
        m_stopping = true;
    }
    m_wake.notify_one();
    if (m_thread.joinable())
        m_thread.join();
}

qint64 KestRecoveryWriter::submit(const QJsonObject &snapshot, bool unattended)
{
    const std::lock_guard lock(m_mutex);
    if (!available() || m_stopping)
        return 0;
    m_pending = Snapshot{snapshot, ++m_lastGeneration, unattended};
    m_wake.notify_one();
    return m_lastGeneration;
}

KestRecoveryWriter::Result KestRecoveryWriter::waitForIdle()
{
    if (!available())
        return {.isProtected = true, .message = statusText()};
    std::unique_lock lock(m_mutex);
    m_idle.wait(lock, [this] { return !m_writing && !m_pending; });
    return m_lastResult;
}

void KestRecoveryWriter::run()
{
    std::unique_lock lock(m_mutex);
    while (true) {
        m_wake.wait(lock, [this] { return m_pending || m_stopping; });
        if (!m_pending)
            return;
        const Snapshot snapshot = *std::exchange(m_pending, std::nullopt);
        m_writing = true;
        lock.unlock();
        const Result result = write(snapshot);
        try {
            if (m_callback)
                m_callback(result);
        } catch (...) { // the event is safe on disk, whatever its listener does
        }
        lock.lock();
        m_lastResult = result;
        m_writing = false;
        m_idle.notify_all();
    }
}

ProcessLock::State KestRecoveryWriter::takeLock()
{
    if (m_lock && m_lock->held())
        return ProcessLock::Held;
    QFileInfo(m_paths.recoveryFile).absoluteDir().mkpath(u"."_s); // without a folder there is no lock either
    return m_lock.emplace(m_paths.recoveryFile + u".lock"_s).state();
}

KestRecoveryWriter::Result KestRecoveryWriter::write(const Snapshot &snapshot)
{
    const Stopwatch clock;
    Result result{.generation = snapshot.generation, .unattended = snapshot.unattended};
    try {
        result.singerCount = int(snapshot.document[u"singers"].toArray().size());
        result.queueCount = int(snapshot.document[u"queue"].toArray().size());
        writeRecoverySnapshot(snapshot.document, result);
    } catch (const std::exception &) {
        result.message = u"Recovery writer could not allocate or encode this snapshot"_s;
    } catch (...) {
        result.message = u"Recovery writer failed unexpectedly"_s;
    }
    result.elapsedMilliseconds = clock.elapsedMilliseconds();
    return result;
}

void KestRecoveryWriter::writeRecoverySnapshot(const QJsonObject &document, Result &result)
{
    if (const ProcessLock::State lock = takeLock(); lock != ProcessLock::Held) {
        result.isProtected = lock == ProcessLock::Taken;
        result.message = result.isProtected ? takenMessage
                         : QFileInfo(m_paths.recoveryFile).dir().exists()
                             ? u"Could not lock event recovery; the event is protected from writes"_s
                             : u"Could not create the event recovery folder"_s;
        return;
    }
    if (QString archive; m_mayHideAnEvent && !archiveStoredEvent(m_paths, archive)) {
        result.isProtected = true;
        result.message = protectedMessage();
        return;
    }
    m_mayHideAnEvent = false;
    if (!isValidEventRecoveryDocument(document)) {
        result.message = u"Event recovery snapshot did not validate"_s;
        return;
    }
    const QByteArray bytes = eventFileContent(document);
    if (bytes.isEmpty() || bytes.size() > kest_core_max_json_file_bytes()) {
        result.message = u"Event recovery snapshot is too large"_s;
        return;
    }
    if (!keepPrevious(result))
        return;
    if (!QFileInfo::exists(m_paths.backupFile) && !writeFileAtomically(m_paths.backupFile, bytes, &result.message))
        return;
    result.ok = writeFileAtomically(m_paths.recoveryFile, bytes, &result.message);
}

/// Copies the file on disk to the backup when it is a good one. False when the new snapshot must not be written.
bool KestRecoveryWriter::keepPrevious(Result &result) const
{
    const QByteArray bytes = readWholeFile(m_paths.recoveryFile, kest_core_max_json_file_bytes()).bytes;
    const QJsonObject previous = QJsonDocument::fromJson(bytes).object();
    if (hasNewerSchema(previous)) {
        result.isProtected = true;
        result.message = newerSchemaMessage();
        return false;
    }
    return !isValidEventRecoveryDocument(previous) || writeFileAtomically(m_paths.backupFile, bytes, &result.message);
}

} // namespace kest::qtquick
