#include "diagnostics/DiagnosticsSnapshot.h"

#include "appearance/Appearance.h"
#include "base/SessionTrace.h"
#include "diagnostics/Diagnostics.h"
#include "diagnostics/PerformanceProbe.h"
#include "library/FilenameCache.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/CdgFeed.h"
#include "playback/Transport.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteOperations.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"
#include "soundboard/Soundboard.h"

#include <QFileInfo>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

using Snapshot = DiagnosticsSnapshot;

Snapshot::System systemOf(const Features &features)
{
    static const QString platform = QSysInfo::prettyProductName(); // Qt reads a file for it at every call.
    const Diagnostics &diagnostics = *features.diagnostics;
    return {.platform = platform,
            .dataFolder = diagnostics.dataFolder(),
            .storage = diagnostics.storageSnapshot(),
            .mediaFolder = features.mediaFolders->mediaFolder(),
            .indexProgress = features.mediaIndex->mediaIndexProgressText(),
            .diagnosticsEnabled = diagnostics.diagnosticsEnabled(),
            .timingPoints = diagnostics.timingPointCount()};
}

std::optional<Snapshot::WordCache> wordCacheOf(kest_core *core)
{
    if (!kest_common_cache_ready(core))
        return std::nullopt;
    return Snapshot::WordCache{kest_core_library_generation(core), qint64(kest_common_cache_resident_bytes(core)),
                               kest_common_cache_build_milliseconds(core)};
}

Snapshot::Library libraryOf(const Features &features)
{
    const LibraryPages &pages = *features.libraryPages;
    return {.songCount = features.mediaIndex->songCount(),
            .preflightSummary = features.preflight->mediaPreflightSummary(),
            .pageRows = pages.libraryRows().size(),
            .page = pages.libraryPage(),
            .pageCount = pages.libraryPageCount(),
            .total = pages.libraryTotal(),
            .issueCount = features.preflight->mediaPreflightIssueCount(),
            .checking = features.preflight->mediaPreflightInProgress(),
            .cacheStatus = features.filenameCache->commonSearchCacheStatus(),
            .cache = wordCacheOf(features.core.get()),
            .cacheWordLimit = features.filenameCache->commonSearchCacheWordLimit()};
}

Snapshot::Session sessionOf(const Features &features)
{
    const EventReader event(features.core.get());
    return {.traceFileName = QFileInfo(sessionTracePath()).fileName(),
            .singers = event.singerCount(),
            .selectedSingerIndex = features.rotation->selectedSingerIndex(),
            .queue = event.queueCount(),
            .playbackStatus = features.transport->playbackStatus(),
            .history = event.historyCount(),
            .undoCount = features.timeline->undoCount(),
            .redoCount = features.timeline->redoCount(),
            .recoveryStatus = features.recovery->recoveryStatus(),
            .recoveryProtected = features.recovery->recoveryProtected(),
            .musicTracks = features.playlists->fillerTracks().size(),
            .musicMode = features.music->fillerMode(),
            .clips = features.soundboardClips->soundboardClips().size(),
            .activeClip = features.soundboardClips->activeSoundboardClip()};
}

std::optional<Snapshot::JobQueue> jobQueueOf(kest_operation_job_queue *queue)
{
    if (!queue)
        return std::nullopt;
    return Snapshot::JobQueue{.submitted = kest_operation_job_queue_submitted_count(queue),
                              .completed = kest_operation_job_queue_completed_count(queue),
                              .failed = kest_operation_job_queue_failed_count(queue),
                              .active = kest_operation_job_queue_waiting_count(queue),
                              .pending = kest_operation_job_queue_executor_queued_count(queue),
                              .retained = kest_operation_job_queue_retained_count(queue),
                              .workers = kest_operation_job_queue_executor_worker_count(queue)};
}

Snapshot::Remote remoteOf(const Features &features)
{
    return {.enabled = features.remote->remoteQueueEnabled(),
            .status = features.remote->remoteQueueStatus(),
            .requests = features.remoteRequests->remoteQueueRequests().size(),
            .connections = features.remote->connectionCount(),
            .retainedJobs = features.remoteOperations->appOwnedJobCount(),
            .jobQueue = jobQueueOf(features.operationJobQueue.get())};
}

AudioDiagnostics computeAudioDiagnostics(const Features &features)
{
    const Equalizer &equalizer = *features.equalizer;
    return {.profileName = features.profiles->profileName(),
            .skinPreset = features.appearance->skinPreset(),
            .chromePreset = features.appearance->chromePreset(),
            .equalizerActive = equalizer.mainEqualizerRouteEnabled() || equalizer.fillerEqualizerRouteEnabled(),
            .equalizerAppliesToFiller = equalizer.equalizerAppliesToFiller(),
            .probePhase = features.probe->performanceProbePhase(),
            .probeStatus = features.probe->performanceProbeStatus()};
}

Snapshot::Buffer bufferOf(const KestQtQuickAudioProcessor &processor)
{
    const QVariantMap buffer = processor.bufferSnapshot();
    return {.pendingBytes = buffer.value(u"pendingBytes"_s).toLongLong(),
            .bytesFree = buffer.value(u"bytesFree"_s).toLongLong(),
            .bufferBytes = buffer.value(u"bufferBytes"_s).toLongLong(),
            .idleTransitions = buffer.value(u"idleTransitions"_s).toULongLong(),
            .sampleRate = buffer.value(u"sampleRate"_s).toInt(),
            .channels = buffer.value(u"channels"_s).toInt()};
}

Snapshot::Lyrics lyricsOf(const CdgFeed::Statistics &drawn)
{
    return {.frames = drawn.renders,
            .totalRender = drawn.totalMilliseconds,
            .largestRender = drawn.maxMilliseconds,
            .gapSum = double(drawn.gapTotal),
            .largestGap = double(drawn.gapMax),
            .syncChanges = drawn.syncChanges};
}

} // namespace

DiagnosticsSnapshot takeDiagnosticsSnapshot(const Features &features)
{
    const AudioRoutes &sound = *features.sound;
    return {.system = systemOf(features),
            .hardware = features.diagnostics->hardwareInventory(),
            .library = libraryOf(features),
            .session = sessionOf(features),
            .remote = remoteOf(features),
            .configuration = computeAudioDiagnostics(features),
            .buffers = {bufferOf(sound.karaoke()), bufferOf(sound.deckA()), bufferOf(sound.deckB())},
            .lyrics = lyricsOf(features.cdgFeed->statistics)};
}

} // namespace kest::qtquick
