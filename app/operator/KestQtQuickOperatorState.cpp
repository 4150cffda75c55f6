#include "operator/KestQtQuickOperatorState.h"

#include "appearance/Appearance.h"
#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "audience/TonightBar.h"
#include "base/Clock.h"
#include "base/Feedback.h"
#include "base/KestMediaWorkQueue.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "diagnostics/Diagnostics.h"
#include "diagnostics/PerformanceProbe.h"
#include "hotkeys/ActionKeys.h"
#include "hotkeys/Hotkeys.h"
#include "library/FilenameCache.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"
#include "library/TagEditor.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "operator/KestLibraryController.h"
#include "operator/OperatorEventFilter.h"
#include "operator/PublishedState.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/LyricsDisplay.h"
#include "playback/MediaPreloads.h"
#include "playback/QueuedMedia.h"
#include "playback/QueuedPreview.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "recording/Recordings.h"
#include "recovery/EventRecovery.h"
#include "remote/LocalControl.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteOperations.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "reports/LibraryExports.h"
#include "reports/SessionHistory.h"
#include "reports/Statistics.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "rotation/WaitTimes.h"
#include "settings/Settings.h"
#include "settings/ShellLayout.h"
#include "sound/AudioOutputs.h"
#include "sound/AudioRoutes.h"
#include "sound/Effects.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"
#include "soundboard/Soundboard.h"

#include <QAudioBufferOutput>
#include <QCoreApplication>
#include <QTimer>

namespace kest::qtquick {

Features::Features() = default;
Features::~Features() = default;

void Features::saveSettingsSoon()
{
    settings->saveSoon();
}

void Features::refreshPublishedState()
{
    published->refreshPublishedState();
}

void Features::refreshRotation()
{
    published->refreshRotation();
}

void Features::publishDerivedState()
{
    published->publishDerivedState();
}

void Features::recordTiming(const QString &name, double milliseconds, const QString &detail)
{
    diagnostics->recordTimingMetric(name, milliseconds, detail);
}

void Features::refreshDiagnostics()
{
    diagnostics->rebuildRows();
}

KestQtQuickOperatorState::KestQtQuickOperatorState(QObject *parent) : KestQtQuickOperatorState({}, parent) {}

KestQtQuickOperatorState::KestQtQuickOperatorState(const std::function<void(std::vector<Feature *> &)> &arrange,
                                                   QObject *parent)
    : OperatorSignals(parent)
{
    const Stopwatch clock;
    core = createSharedCore();
    workQueue = std::make_unique<KestMediaWorkQueue>();
    operationJobQueue.reset(kest_operation_job_queue_create(), kest_operation_job_queue_destroy);
    createFeatures();
    libraryController = new KestLibraryController(*this, *this);
    settings->load();
    if (arrange)
        arrange(made);
    for (Feature *feature : made)
        feature->start();
    recovery->continueLastNight();
    statistics->continueLastNight(); // after it, as its jobs must not hold up the restore
    mediaIndex->planStart();
    published->refreshPublishedState();
    m_eventFilter = std::make_unique<OperatorEventFilter>(*this);
    QCoreApplication::instance()->installEventFilter(m_eventFilter.get());
    diagnostics->recordTimingMetric(u"Startup.QtQuickShell"_s, clock.elapsedMilliseconds(), u"operator state ready"_s);
}

KestQtQuickOperatorState::~KestQtQuickOperatorState()
{
    beginShutdown();
    workQueue->waitForDone();
    settings->saveSettings();
}

void KestQtQuickOperatorState::createFeatures()
{
    feedback = std::make_unique<Feedback>(*this, *this);
    windows = std::make_unique<OperatorWindows>(*this, *this);
    session = std::make_unique<SessionIdentity>(*this, *this);
    published = std::make_unique<PublishedState>(*this, *this);
    timeline = std::make_unique<SessionTimeline>(*this, *this);
    rotation = std::make_unique<SingerRotation>(*this, *this);
    removedSingers = std::make_unique<RemovedSingers>(*this, *this);
    queueing = std::make_unique<SongQueueing>(*this, *this);
    duplicates = std::make_unique<DuplicateGuard>(*this, *this);
    activation = std::make_unique<QueueActivation>(*this, *this);
    queue = std::make_unique<SongQueue>(*this, *this);
    nextPerformance = std::make_unique<NextPerformance>(*this, *this);
    waitTimes = std::make_unique<WaitTimes>(*this, *this);
    transport = std::make_unique<Transport>(*this, *this);
    seeking = std::make_unique<Seeking>(*this, *this);
    volumes = std::make_unique<Volumes>(*this, *this);
    currentSong = std::make_unique<CurrentSong>(*this, *this);
    preloads = std::make_unique<MediaPreloads>(*this, *this);
    queuedMedia = std::make_unique<QueuedMedia>(*this, *this);
    cdgFeed = std::make_unique<CdgFeed>(*this, *this);
    queuedPreview = std::make_unique<QueuedPreview>(*this, *this);
    lyrics = std::make_unique<LyricsDisplay>(*this, *this);
    sound = std::make_unique<AudioRoutes>(*this, *this);
    audioOutputs = std::make_unique<AudioOutputs>(*this, *this);
    equalizer = std::make_unique<Equalizer>(*this, *this);
    effects = std::make_unique<Effects>(*this, *this);
    keyAndTempo = std::make_unique<KeyAndTempo>(*this, *this);
    mediaFolders = std::make_unique<MediaFolders>(*this, *this);
    mediaIndex = std::make_unique<MediaIndexing>(*this, *this);
    songSearch = std::make_unique<SongSearch>(*this, *this);
    libraryPages = std::make_unique<LibraryPages>(*this, *this);
    preflight = std::make_unique<MediaPreflight>(*this, *this);
    tagEditor = std::make_unique<TagEditor>(*this, *this);
    filenameCache = std::make_unique<FilenameCache>(*this, *this);
    music = std::make_unique<MusicDecks>(*this, *this);
    playlists = std::make_unique<MusicPlaylists>(*this, *this);
    soundboardClips = std::make_unique<Soundboard>(*this, *this);
    recordings = std::make_unique<Recordings>(*this, *this);
    remote = std::make_unique<RemoteService>(*this, *this);
    remoteSingers = std::make_unique<RemoteSingers>(*this, *this);
    remoteRequests = std::make_unique<RemoteRequests>(*this, *this);
    remoteOperations = std::make_unique<RemoteOperations>(*this, *this);
    localControl = std::make_unique<LocalControl>(*this, *this);
    requestLog = std::make_unique<NetworkRequestLog>(*this, *this);
    profiles = std::make_unique<DjProfiles>(*this, *this);
    venues = std::make_unique<DjVenues>(*this, *this);
    appearance = std::make_unique<Appearance>(*this, *this);
    audience = std::make_unique<AudienceDisplay>(*this, *this);
    ads = std::make_unique<AudienceAds>(*this, *this);
    tonightBar = std::make_unique<TonightBar>(*this, *this);
    sessionHistory = std::make_unique<SessionHistory>(*this, *this);
    history = std::make_unique<HistoryPanel>(*this, *this);
    statistics = std::make_unique<Statistics>(*this, *this);
    libraryExports = std::make_unique<LibraryExports>(*this, *this);
    recovery = std::make_unique<EventRecovery>(*this, *this);
    diagnostics = std::make_unique<Diagnostics>(*this, *this);
    probe = std::make_unique<PerformanceProbe>(*this, *this);
    settings = std::make_unique<Settings>(*this, *this);
    shellLayout = std::make_unique<ShellLayout>(*this, *this);
    hotkeys = std::make_unique<Hotkeys>(*this, *this);
    actionKeys = std::make_unique<ActionKeys>(*this, *this);
}

void KestQtQuickOperatorState::beginShutdown()
{
    if (shuttingDown)
        return;
    recovery->saveWhatWaits();
    shuttingDown = true;
    m_eventFilter.reset();
    workQueue->shutdown();
    kest_operation_job_queue_close(operationJobQueue.get());
    const auto timers = findChildren<QTimer *>();
    for (QTimer *timer : timers)
        timer->stop();
    for (Feature *feature : made)
        feature->shutdown();
}

bool KestQtQuickOperatorState::isBusy() const
{
    return mediaWorkInFlight > 0 || filenameCache->isBuilding() || mediaIndex->mediaIndexing() ||
           preflight->mediaPreflightInProgress();
}

QIODevice *KestQtQuickOperatorState::fillerDeckAMediaDevice() const
{
    return music->fillerDeckAMediaDevice();
}

QIODevice *KestQtQuickOperatorState::fillerDeckBMediaDevice() const
{
    return music->fillerDeckBMediaDevice();
}

} // namespace kest::qtquick

#include "moc_KestQtQuickOperatorState.cpp"
