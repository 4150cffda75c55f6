#pragma once
#include "base/SharedCore.h"

#include <QString>

#include <atomic>
#include <memory>
#include <vector>

namespace kest::qtquick {

class ActionKeys;
class Appearance;
class AudienceAds;
class AudienceDisplay;
class AudioOutputs;
class AudioRoutes;
class CdgFeed;
class CurrentSong;
class Diagnostics;
class DjProfiles;
class DjVenues;
class DuplicateGuard;
class Effects;
class Equalizer;
class EventRecovery;
class Feature;
class Feedback;
class FilenameCache;
class HistoryPanel;
class Hotkeys;
class KestMediaWorkQueue;
class KeyAndTempo;
class LibraryExports;
class LibraryPages;
class LocalControl;
class LyricsDisplay;
class MediaFolders;
class MediaIndexing;
class MediaPreflight;
class MediaPreloads;
class MusicDecks;
class MusicPlaylists;
class NetworkRequestLog;
class NextPerformance;
class OperatorWindows;
class PerformanceProbe;
class PublishedState;
class QueueActivation;
class QueuedMedia;
class QueuedPreview;
class Recordings;
class RemoteOperations;
class RemoteRequests;
class RemoteService;
class RemoteSingers;
class RemovedSingers;
class Seeking;
class SessionHistory;
class SessionIdentity;
class SessionTimeline;
class Settings;
class ShellLayout;
class SingerRotation;
class SongQueue;
class SongQueueing;
class SongSearch;
class Soundboard;
class Statistics;
class TagEditor;
class TonightBar;
class Transport;
class Volumes;
class WaitTimes;

/// The features of the running program, as they see each other. The operator state makes and owns them.
/// A feature may use its neighbours from its first operation on, not in its constructor.
struct Features
{
    Features();
    ~Features();
    Features(const Features &) = delete;
    Features &operator=(const Features &) = delete;

    // What `Feature` offers to all and does not do itself, as it knows none of its neighbours.
    void saveSettingsSoon();
    void refreshPublishedState();
    void refreshRotation();
    void publishDerivedState();
    void recordTiming(const QString &name, double milliseconds, const QString &detail);
    void refreshDiagnostics();

    std::vector<Feature *> made; ///< Every feature enters itself. They start in this order, and count on no order.
    SharedCore core;             ///< The live event. A job that outlives its caller keeps its own copy.
    std::unique_ptr<KestMediaWorkQueue> workQueue;
    std::shared_ptr<kest_operation_job_queue> operationJobQueue; ///< Runs what tools submit. GUI thread only.
    int publishedStateRevision = 0;                              ///< Raised by every refresh of what the window shows.
    int mediaWorkInFlight = 0;                                   ///< Background jobs whose completion has not run.
    std::atomic_bool shuttingDown = false; ///< Set once; from then on nothing is applied or announced.

    // operator
    std::unique_ptr<Feedback> feedback;
    std::unique_ptr<OperatorWindows> windows;
    std::unique_ptr<SessionIdentity> session;
    std::unique_ptr<PublishedState> published;

    // rotation
    std::unique_ptr<SessionTimeline> timeline;
    std::unique_ptr<SingerRotation> rotation;
    std::unique_ptr<RemovedSingers> removedSingers;
    std::unique_ptr<SongQueueing> queueing;
    std::unique_ptr<DuplicateGuard> duplicates;
    std::unique_ptr<QueueActivation> activation;
    std::unique_ptr<SongQueue> queue;
    std::unique_ptr<NextPerformance> nextPerformance;
    std::unique_ptr<WaitTimes> waitTimes;

    // playback
    std::unique_ptr<Transport> transport;
    std::unique_ptr<Seeking> seeking;
    std::unique_ptr<Volumes> volumes;
    std::unique_ptr<CurrentSong> currentSong;
    std::unique_ptr<MediaPreloads> preloads;
    std::unique_ptr<QueuedMedia> queuedMedia;
    std::unique_ptr<CdgFeed> cdgFeed;
    std::unique_ptr<QueuedPreview> queuedPreview;
    std::unique_ptr<LyricsDisplay> lyrics;

    // sound
    std::unique_ptr<AudioRoutes> sound;
    std::unique_ptr<AudioOutputs> audioOutputs;
    std::unique_ptr<Equalizer> equalizer;
    std::unique_ptr<Effects> effects;
    std::unique_ptr<KeyAndTempo> keyAndTempo;

    // library
    std::unique_ptr<MediaFolders> mediaFolders;
    std::unique_ptr<MediaIndexing> mediaIndex;
    std::unique_ptr<SongSearch> songSearch;
    std::unique_ptr<LibraryPages> libraryPages;
    std::unique_ptr<MediaPreflight> preflight;
    std::unique_ptr<TagEditor> tagEditor;
    std::unique_ptr<FilenameCache> filenameCache;

    // music
    std::unique_ptr<MusicDecks> music;
    std::unique_ptr<MusicPlaylists> playlists;

    // soundboard
    std::unique_ptr<Soundboard> soundboardClips;

    // recording
    std::unique_ptr<Recordings> recordings;

    // remote
    std::unique_ptr<RemoteService> remote;
    std::unique_ptr<RemoteRequests> remoteRequests;
    std::unique_ptr<RemoteOperations> remoteOperations;
    std::unique_ptr<RemoteSingers> remoteSingers;
    std::unique_ptr<LocalControl> localControl;
    std::unique_ptr<NetworkRequestLog> requestLog;

    // profiles
    std::unique_ptr<DjProfiles> profiles;
    std::unique_ptr<DjVenues> venues;

    // appearance
    std::unique_ptr<Appearance> appearance;

    // audience
    std::unique_ptr<AudienceDisplay> audience;
    std::unique_ptr<AudienceAds> ads;
    std::unique_ptr<TonightBar> tonightBar;

    // reports
    std::unique_ptr<SessionHistory> sessionHistory;
    std::unique_ptr<HistoryPanel> history;
    std::unique_ptr<Statistics> statistics;
    std::unique_ptr<LibraryExports> libraryExports;

    // recovery
    std::unique_ptr<EventRecovery> recovery;

    // diagnostics
    std::unique_ptr<Diagnostics> diagnostics;
    std::unique_ptr<PerformanceProbe> probe;

    // settings
    std::unique_ptr<Settings> settings;
    std::unique_ptr<ShellLayout> shellLayout;

    // hotkeys
    std::unique_ptr<Hotkeys> hotkeys;
    std::unique_ptr<ActionKeys> actionKeys;
};

} // namespace kest::qtquick
