#pragma once
#include <QJsonObject>
#include <QList>
#include <QString>

#include <array>
#include <optional>

namespace kest::qtquick {

struct DiagnosticsRow
{
    QString section;
    QString name;
    QString value;
    QString detail;
};
using DiagnosticsRows = QList<DiagnosticsRow>;

/// The volume that holds a folder, in bytes.
struct StorageSnapshot
{
    QString path;
    bool valid = false;
    qint64 available = 0;
    qint64 total = 0;
};

struct AudioDiagnostics
{
    QString profileName, skinPreset, chromePreset;
    bool equalizerActive = false;
    bool equalizerAppliesToFiller = false;
    QString probePhase, probeStatus;
};

/// Everything that the table shows, copied at one moment.
struct DiagnosticsSnapshot
{
    struct System
    {
        QString platform, dataFolder;
        StorageSnapshot storage;
        QString mediaFolder, indexProgress;
        bool diagnosticsEnabled = false;
        qsizetype timingPoints = 0;
    } system;

    QJsonObject hardware;

    struct WordCache
    {
        quint64 generation = 0;
        qint64 residentBytes = 0;
        double buildMilliseconds = 0;
    };
    struct Library
    {
        int songCount = 0;
        QString preflightSummary;
        qsizetype pageRows = 0;
        int page = 0, pageCount = 0, total = 0;
        int issueCount = 0;
        bool checking = false;
        QString cacheStatus;
        std::optional<WordCache> cache;
        int cacheWordLimit = 0;
    } library;

    struct Session
    {
        QString traceFileName;
        int singers = 0, selectedSingerIndex = -1, queue = 0;
        QString playbackStatus;
        int history = 0, undoCount = 0, redoCount = 0;
        QString recoveryStatus;
        bool recoveryProtected = false;
        qsizetype musicTracks = 0;
        QString musicMode;
        qsizetype clips = 0;
        QString activeClip;
    } session;

    struct JobQueue
    {
        quint64 submitted = 0, completed = 0, failed = 0, active = 0, pending = 0, retained = 0, workers = 0;
    };
    struct Remote
    {
        bool enabled = false;
        QString status;
        qsizetype requests = 0;
        int connections = 0, retainedJobs = 0;
        std::optional<JobQueue> jobQueue;
    } remote;

    AudioDiagnostics configuration;

    struct Buffer
    {
        qint64 pendingBytes = 0, bytesFree = 0, bufferBytes = 0;
        quint64 idleTransitions = 0;
        int sampleRate = 0, channels = 0;
    };
    std::array<Buffer, 3> buffers; ///< Karaoke, deck A, deck B.

    /// Times in milliseconds.
    struct Lyrics
    {
        quint64 frames = 0;
        double totalRender = 0, largestRender = 0, gapSum = 0, largestGap = 0;
        qint64 syncChanges = 0;
    } lyrics;
};

/// The whole table, section by section.
DiagnosticsRows computeDiagnosticsRows(const DiagnosticsSnapshot &snapshot);
DiagnosticsRows hardwareDiagnosticsRows(const QJsonObject &inventory);

} // namespace kest::qtquick
