#include "diagnostics/DiagnosticsRows.h"

#include "base/Literals.h"
#include "base/TextChoice.h"

#include <QLocale>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

using Snapshot = DiagnosticsSnapshot;

template <typename Number>
QString number(Number value)
{
    return QString::number(value);
}

QString fixed(double value, int decimals)
{
    return QString::number(value, 'f', decimals);
}

QString dataSize(qint64 bytes)
{
    return QLocale::system().formattedDataSize(bytes);
}

DiagnosticsRows systemRows(const Snapshot::System &system)
{
    const QString section = u"System"_s;
    const StorageSnapshot &storage = system.storage;
    const auto size = [measured = storage.valid && storage.path == system.dataFolder](qint64 bytes) {
        return measured ? dataSize(bytes) : u"Updating"_s;
    };
    return {{section, u"Platform"_s, system.platform, QSysInfo::currentCpuArchitecture()},
            {section, u"Shell"_s, u"Qt Quick"_s, u"Operator and audience surfaces active"_s},
            {section, u"Disk Usage"_s, size(storage.total - storage.available),
             u"%1 available of %2"_s.arg(size(storage.available), size(storage.total))},
            {section, u"Media Folder"_s, orElse(system.mediaFolder, u"Not set"_s), system.indexProgress},
            {section, u"Diagnostics"_s, system.diagnosticsEnabled ? u"Enabled"_s : u"Disabled"_s,
             u"%1 timing points"_s.arg(system.timingPoints)}};
}

DiagnosticsRows libraryRows(const Snapshot::Library &library)
{
    const QString section = u"Library"_s;
    const auto &cache = library.cache;
    return {{section, u"Media Library Size"_s, u"%1 tracks"_s.arg(library.songCount), library.preflightSummary},
            {section, u"Published Page"_s, u"%1 rows"_s.arg(library.pageRows),
             u"page %1 of %2, %3 total"_s.arg(library.page).arg(library.pageCount).arg(library.total)},
            {section, u"Media Issues"_s, number(library.issueCount),
             library.checking ? u"checking"_s : u"stored issue rows"_s},
            {section, u"Filename CommonCache"_s, library.cacheStatus,
             cache ? u"generation %1, %2, %3 ms build"_s.arg(number(cache->generation), dataSize(cache->residentBytes),
                                                             fixed(cache->buildMilliseconds, 1))
                   : u"target %1 words"_s.arg(library.cacheWordLimit)}};
}

DiagnosticsRows sessionRows(const Snapshot::Session &session)
{
    const QString section = u"Session"_s;
    const QString idle = u"idle"_s;
    return {
        {section, u"Session Log"_s, session.traceFileName, u"Automatic local breadcrumbs; Open Logs to view"_s},
        {section, u"Singers"_s, number(session.singers), u"selected %1"_s.arg(session.selectedSingerIndex + 1)},
        {section, u"Queue"_s, number(session.queue), u"playback %1"_s.arg(orElse(session.playbackStatus, idle))},
        {section, u"Recent History"_s, number(session.history),
         u"undo %1, redo %2"_s.arg(session.undoCount).arg(session.redoCount)},
        {section, u"Recovery"_s, session.recoveryStatus, session.recoveryProtected ? u"protected"_s : u"writable"_s},
        {section, u"Music Tracks"_s, number(session.musicTracks), u"mode %1"_s.arg(session.musicMode)},
        {section, u"Soundboard Clips"_s, number(session.clips), orElse(session.activeClip, idle)}};
}

DiagnosticsRows remoteRows(const Snapshot::Remote &remote)
{
    const QString section = u"Remote and Jobs"_s;
    DiagnosticsRows rows{
        {section, u"Remote Queue"_s, remote.enabled ? u"Listening"_s : u"Stopped"_s, remote.status},
        {section, u"Remote Requests"_s, number(remote.requests), u"%1 active connections"_s.arg(remote.connections)},
        {section, u"Remote Jobs"_s, number(remote.retainedJobs), u"retained shell job results"_s}};
    if (const auto &jobs = remote.jobQueue) {
        rows.append({section, u"Core Job Queue"_s,
                     u"%1 submitted, %2 completed"_s.arg(jobs->submitted).arg(jobs->completed),
                     u"%1 failed, %2 active, %3 pending, %4 retained, %5 workers"_s.arg(
                         number(jobs->failed), number(jobs->active), number(jobs->pending), number(jobs->retained),
                         number(jobs->workers))});
    }
    return rows;
}

DiagnosticsRows configurationRows(const AudioDiagnostics &chosen)
{
    const QString section = u"Configuration"_s;
    return {{section, u"Profile"_s, chosen.profileName,
             u"skin %1, chrome %2"_s.arg(chosen.skinPreset, chosen.chromePreset)},
            {section, u"Equalizer"_s, chosen.equalizerActive ? u"DSP active"_s : u"Flat bypass"_s,
             chosen.equalizerAppliesToFiller ? u"Music route"_s : u"karaoke route"_s},
            {section, u"Performance Probe"_s, chosen.probePhase, chosen.probeStatus}};
}

DiagnosticsRow bufferRow(const QString &name, const Snapshot::Buffer &buffer)
{
    return {u"Audio"_s, name,
            buffer.bufferBytes < 1
                ? u"No sink"_s
                : u"%1 pending, %2 free"_s.arg(dataSize(buffer.pendingBytes), dataSize(buffer.bytesFree)),
            u"%1 buffer, %2 idle, %3 Hz/%4 ch"_s.arg(dataSize(buffer.bufferBytes), number(buffer.idleTransitions),
                                                     number(buffer.sampleRate), number(buffer.channels))};
}

DiagnosticsRows playbackRows(const Snapshot::Lyrics &lyrics)
{
    const QString section = u"Playback"_s;
    const auto frames = double(lyrics.frames);
    const double averageGap = frames >= 2 ? lyrics.gapSum / (frames - 1) : 0;
    const double averageCost = frames >= 1 ? lyrics.totalRender / frames : 0;
    return {{section, u"CDG Frames"_s, u"%1 rendered"_s.arg(lyrics.frames),
             u"%1 ms avg gap, %2 ms max gap"_s.arg(fixed(averageGap, 1), number(lyrics.largestGap))},
            {section, u"CDG Render Cost"_s, u"%1 ms avg"_s.arg(fixed(averageCost, 2)),
             u"%1 ms max, %2 sync changes"_s.arg(fixed(lyrics.largestRender, 2), number(lyrics.syncChanges))}};
}

} // namespace

DiagnosticsRows hardwareDiagnosticsRows(const QJsonObject &inventory)
{
    const QString section = u"Hardware"_s;
    const QJsonValue audio = inventory[u"audio"], video = inventory[u"video"];
    const int outputs = audio[u"outputCount"].toInt(), inputs = audio[u"inputCount"].toInt();
    const int displays = video[u"displayCount"].toInt();
    const auto detected = [](int count) { return count < 1 ? u"Missing"_s : u"%1 detected"_s.arg(count); };
    return {{section, u"Audio Outputs"_s, detected(outputs),
             outputs < 1 ? u"No default output; playback cannot start"_s
                         : u"default %1; output route %2"_s.arg(audio[u"defaultOutput"].toString(),
                                                                audio[u"decodedSinkFormat"].toString())},
            {section, u"Audio Inputs"_s, detected(inputs),
             inputs < 1 ? u"No microphone/input device"_s : u"default %1"_s.arg(audio[u"defaultInput"].toString())},
            {section, u"Displays"_s, detected(displays),
             displays < 2 ? u"single-display fallback; usable geometry tracked"_s
                          : u"audience display available; usable geometry tracked"_s},
            {section, u"Video Inputs"_s, detected(video[u"videoInputCount"].toInt()),
             u"camera capture optional; MP4 karaoke uses decoded media video"_s},
            {section, u"Media Input Formats"_s, u"FFmpeg"_s,
             u"CDG+MP3, MP3, AAC-in-MP4, MP4, and other supported containers decode to PCM/video frames"_s}};
}

DiagnosticsRows computeDiagnosticsRows(const DiagnosticsSnapshot &snapshot)
{
    DiagnosticsRows rows = systemRows(snapshot.system);
    rows << hardwareDiagnosticsRows(snapshot.hardware) << libraryRows(snapshot.library) << sessionRows(snapshot.session)
         << remoteRows(snapshot.remote) << configurationRows(snapshot.configuration)
         << bufferRow(u"Karaoke Buffer"_s, snapshot.buffers[0]) << bufferRow(u"Filler A Buffer"_s, snapshot.buffers[1])
         << bufferRow(u"Filler B Buffer"_s, snapshot.buffers[2]) << playbackRows(snapshot.lyrics);
    return rows;
}

} // namespace kest::qtquick
