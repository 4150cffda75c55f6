#pragma once
#include "base/Features.h"
#include "base/OperatorSignals.h"

#include <functional>
#include <vector>

namespace kest::qtquick {

class Feature;
class OperatorEventFilter;

/// What QML may ask of the running event, and which feature answers.
class KestQtQuickOperatorState : public OperatorSignals, public Features
{
    Q_OBJECT
    // clang-format off
    Q_PROPERTY(QObject *library MEMBER libraryController CONSTANT)
    Q_PRIVATE_PROPERTY(recordings, QObject *recording READ controller CONSTANT)
    Q_PRIVATE_PROPERTY(soundboardClips, QObject *soundboard READ controller CONSTANT)

    // Feedback
    Q_PRIVATE_PROPERTY(feedback, QString status READ status NOTIFY statusChanged)
    Q_PRIVATE_PROPERTY(feedback, QString toastMessage READ toastMessage NOTIFY toastChanged)
    Q_PRIVATE_PROPERTY(feedback, int toastSerial READ toastSerial NOTIFY toastChanged)

    // Windows
    Q_PRIVATE_PROPERTY(windows, QObject *focusedWindow READ focusedWindow NOTIFY focusedWindowChanged)
    Q_PRIVATE_PROPERTY(windows, QString appVersion READ appVersion CONSTANT)
    Q_PRIVATE_PROPERTY(windows, QString appReleaseDate READ appReleaseDate CONSTANT)
    Q_PRIVATE_PROPERTY(windows, bool showRemainingTime READ showRemainingTime WRITE setShowRemainingTime NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, bool safetyMode READ safetyMode WRITE setSafetyMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, bool equalizerVisible READ equalizerVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, bool remoteRequestsVisible READ remoteRequestsVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, bool settingsDialogVisible READ settingsDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, bool aboutDialogVisible READ aboutDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, QVariantMap startupOpenWindows READ startupOpenWindows NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, QStringList dialogScreenNames READ dialogScreenNames NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, QVariantList dialogScreenRows READ dialogScreenRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int dialogScreenIndex READ dialogScreenIndex WRITE setDialogScreenIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int settingsPaneIndex READ settingsPaneIndex WRITE setSettingsPaneIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int dialogScreenX READ dialogScreenX NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int dialogScreenY READ dialogScreenY NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int dialogScreenWidth READ dialogScreenWidth NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, int dialogScreenHeight READ dialogScreenHeight NOTIFY changed)
    Q_PRIVATE_PROPERTY(windows, QString operatorWindowOpenMode READ operatorWindowOpenMode WRITE setOperatorWindowOpenMode NOTIFY operatorWindowOpenModeChanged)
    Q_PRIVATE_PROPERTY(windows, bool quitProtectionEnabled READ quitProtectionEnabled WRITE setQuitProtectionEnabled NOTIFY changed)

    // Session
    Q_PRIVATE_PROPERTY(session, QString sessionDisplayName READ sessionDisplayName NOTIFY changed)
    Q_PRIVATE_PROPERTY(session, bool sessionDialogVisible READ sessionDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(session, bool sessionReadyConfirmed READ sessionReadyConfirmed NOTIFY changed)
    Q_PRIVATE_PROPERTY(session, QString sessionStartText READ sessionStartText NOTIFY changed)
    Q_PRIVATE_PROPERTY(session, QString sessionStartedAtIso READ sessionStartedAtIso NOTIFY changed)
    Q_PRIVATE_PROPERTY(session, QString sessionCustomName READ sessionCustomName NOTIFY sessionMetadataChanged)
    Q_PRIVATE_PROPERTY(session, int sessionNameMaximumLength READ sessionNameMaximumLength CONSTANT)

    // Timeline
    Q_PRIVATE_PROPERTY(timeline, int undoCount READ undoCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(timeline, int redoCount READ redoCount NOTIFY changed)

    // Rotation
    Q_PRIVATE_PROPERTY(rotation, bool moveSingerToBottomWhenLive READ moveSingerToBottomWhenLive WRITE setMoveSingerToBottomWhenLive NOTIFY changed)
    Q_PRIVATE_PROPERTY(rotation, QString singerRotationInsertMode READ singerRotationInsertMode WRITE setSingerRotationInsertMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(rotation, bool autoOpenSongPickerAfterSingerAdd READ autoOpenSongPickerAfterSingerAdd WRITE setAutoOpenSongPickerAfterSingerAdd NOTIFY changed)
    Q_PRIVATE_PROPERTY(rotation, bool titleCaseSingerNames READ titleCaseSingerNames WRITE setTitleCaseSingerNames NOTIFY changed)
    Q_PRIVATE_PROPERTY(rotation, QStringList singers READ singers NOTIFY changed)
    Q_PRIVATE_PROPERTY(rotation, int selectedSingerIndex READ selectedSingerIndex WRITE setSelectedSingerIndex NOTIFY singerSelectionChanged)
    Q_PRIVATE_PROPERTY(rotation, QVariantList singerRows READ singerRows NOTIFY singerRowsChanged)

    // Queueing
    Q_PRIVATE_PROPERTY(queueing, bool closeSongPickerAfterQueue READ closeSongPickerAfterQueue WRITE setCloseSongPickerAfterQueue NOTIFY changed)

    // Questions that wait for their answer
    Q_PRIVATE_PROPERTY(duplicates, bool duplicateQueueActionPending READ isAsking NOTIFY changed)
    Q_PRIVATE_PROPERTY(activation, bool queueActivationPending READ queueActivationPending NOTIFY changed)

    // Queue
    Q_PRIVATE_PROPERTY(queue, bool queueRemovesLoadedSongs READ queueRemovesLoadedSongs WRITE setQueueRemovesLoadedSongs NOTIFY changed)
    Q_PRIVATE_PROPERTY(queue, QStringList queue READ queue NOTIFY changed)
    Q_PRIVATE_PROPERTY(queue, QVariantList queueRows READ queueRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(queue, QVariantList selectedSingerQueueRows READ selectedSingerQueueRows NOTIFY changed)

    // Wait times
    Q_PRIVATE_PROPERTY(waitTimes, double rotationQueueDurationSeconds READ rotationQueueDurationSeconds NOTIFY changed)
    Q_PRIVATE_PROPERTY(waitTimes, QString rotationQueueDurationText READ rotationQueueDurationText NOTIFY changed)
    Q_PRIVATE_PROPERTY(waitTimes, int singerDetailsRevision READ singerDetailsRevision NOTIFY singerRowsChanged)
    Q_PRIVATE_PROPERTY(waitTimes, double waitForNextMilliseconds READ waitForNextMilliseconds NOTIFY singerRowsChanged)

    // Transport
    Q_PRIVATE_PROPERTY(transport, QString playbackStatus READ playbackStatus NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(transport, int karaokeSkipSeconds READ karaokeSkipSeconds WRITE setKaraokeSkipSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(transport, QString primaryPlaybackButtonTitle READ primaryPlaybackButtonTitle NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(transport, bool primaryPlaybackArmed READ primaryPlaybackArmed NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(transport, bool nextArmed READ nextArmed NOTIFY changed)
    Q_PRIVATE_PROPERTY(transport, QString primaryPlaybackConfirmationText READ primaryPlaybackConfirmationText NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(transport, QString startStopProtection READ startStopProtection WRITE setStartStopProtection NOTIFY changed)

    // Seeking
    Q_PRIVATE_PROPERTY(seeking, int jogSeconds READ jogSeconds WRITE setJogSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(seeking, double playbackPositionMilliseconds READ playbackPositionMilliseconds NOTIFY playbackProgressChanged)
    Q_PRIVATE_PROPERTY(seeking, double playbackDurationMilliseconds READ playbackDurationMilliseconds NOTIFY playbackProgressChanged)
    Q_PRIVATE_PROPERTY(seeking, double audiencePlaybackProgress READ audiencePlaybackProgress NOTIFY playbackProgressChanged)

    // Volumes
    Q_PRIVATE_PROPERTY(volumes, double appVolume READ appVolume WRITE setAppVolume NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(volumes, double musicVolume READ musicVolume WRITE setMusicVolume NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(volumes, double effectiveMusicVolume READ effectiveMusicVolume NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(volumes, int introFadeSeconds READ introFadeSeconds WRITE setIntroFadeSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(volumes, int outroFadeSeconds READ outroFadeSeconds WRITE setOutroFadeSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(volumes, double masterVolumeAtStartup READ masterVolumeAtStartup WRITE setMasterVolumeAtStartup NOTIFY changed)
    Q_PRIVATE_PROPERTY(volumes, bool crossfadeEnabled READ crossfadeEnabled WRITE setCrossfadeEnabled NOTIFY changed)

    // Current song
    Q_PRIVATE_PROPERTY(currentSong, QString currentSinger READ currentSinger NOTIFY changed)
    Q_PRIVATE_PROPERTY(currentSong, QString currentTitle READ currentTitle NOTIFY changed)
    Q_PRIVATE_PROPERTY(currentSong, QString currentArtist READ currentArtist NOTIFY changed)
    Q_PRIVATE_PROPERTY(currentSong, QString currentPath READ currentPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(currentSong, QString currentCdgPath READ currentCdgPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(currentSong, QUrl currentMediaUrl READ currentMediaUrl NOTIFY currentMediaSourceChanged)
    Q_PRIVATE_PROPERTY(currentSong, QIODevice *currentMediaDevice READ currentMediaDevice NOTIFY currentMediaSourceChanged)

    // Cdg feed
    Q_PRIVATE_PROPERTY(cdgFeed, QString cdgFrameDataUrl READ cdgFrameDataUrl NOTIFY cdgFrameChanged)

    // Queued preview
    Q_PRIVATE_PROPERTY(queuedPreview, QString queuedPreviewTitle READ queuedPreviewTitle NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString queuedPreviewSinger READ queuedPreviewSinger NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, double queuedPreviewDurationMilliseconds READ queuedPreviewDurationMilliseconds NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString queuedPreviewCdgPath READ queuedPreviewCdgPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString queuedPreviewCdgFrameDataUrl READ queuedPreviewCdgFrameDataUrl NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, bool selectedSingerHasQueuedSong READ selectedSingerHasQueuedSong NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, bool selectedSingerReadyForPlayback READ selectedSingerReadyForPlayback NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString selectedSingerPreviewTitle READ selectedSingerPreviewTitle NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString selectedSingerPreviewSinger READ selectedSingerPreviewSinger NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, QString selectedSingerPreviewCdgPath READ selectedSingerPreviewCdgPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(queuedPreview, double selectedSingerPreviewDurationMilliseconds READ selectedSingerPreviewDurationMilliseconds NOTIFY changed)

    // Lyrics
    Q_PRIVATE_PROPERTY(lyrics, int lyricsSyncMilliseconds READ lyricsSyncMilliseconds WRITE setLyricsSyncMilliseconds NOTIFY lyricsSyncChanged)
    Q_PRIVATE_PROPERTY(lyrics, int lyricsSyncLimit READ lyricsSyncLimit CONSTANT)
    Q_PRIVATE_PROPERTY(lyrics, int lyricsSyncStep READ lyricsSyncStep CONSTANT)
    Q_PRIVATE_PROPERTY(lyrics, double lyricDisplayScale READ lyricDisplayScale WRITE setLyricDisplayScale NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(lyrics, QString lyricDisplayColor READ lyricDisplayColor WRITE setLyricDisplayColor NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(lyrics, QString operatorLyricsLightBackgroundColor READ operatorLyricsLightBackgroundColor WRITE setOperatorLyricsLightBackgroundColor NOTIFY changed)
    Q_PRIVATE_PROPERTY(lyrics, QString operatorLyricsLightTextColor READ operatorLyricsLightTextColor WRITE setOperatorLyricsLightTextColor NOTIFY changed)
    Q_PRIVATE_PROPERTY(lyrics, QString operatorLyricsDarkBackgroundColor READ operatorLyricsDarkBackgroundColor WRITE setOperatorLyricsDarkBackgroundColor NOTIFY changed)
    Q_PRIVATE_PROPERTY(lyrics, QString operatorLyricsBackgroundColor READ operatorLyricsBackgroundColor NOTIFY changed)
    Q_PRIVATE_PROPERTY(lyrics, QString operatorLyricsTextColor READ operatorLyricsTextColor NOTIFY changed)

    // Sound
    Q_PRIVATE_PROPERTY(sound, QObject *mainAudioPipeline READ mainAudioPipeline CONSTANT)
    Q_PRIVATE_PROPERTY(sound, QObject *fillerAudioPipelineA READ fillerAudioPipelineA CONSTANT)
    Q_PRIVATE_PROPERTY(sound, QObject *fillerAudioPipelineB READ fillerAudioPipelineB CONSTANT)
    Q_PRIVATE_PROPERTY(sound, QAudioBufferOutput *mainAudioBufferOutput READ mainAudioBufferOutput CONSTANT)
    Q_PRIVATE_PROPERTY(sound, QAudioBufferOutput *fillerDeckAAudioBufferOutput READ fillerDeckAAudioBufferOutput CONSTANT)
    Q_PRIVATE_PROPERTY(sound, QAudioBufferOutput *fillerDeckBAudioBufferOutput READ fillerDeckBAudioBufferOutput CONSTANT)

    // Audio outputs
    Q_PRIVATE_PROPERTY(audioOutputs, QVariantList audioOutputOptions READ audioOutputOptions NOTIFY changed)
    Q_PRIVATE_PROPERTY(audioOutputs, QString audioOutputDeviceId READ audioOutputDeviceId WRITE setAudioOutputDeviceId NOTIFY changed)
    Q_PRIVATE_PROPERTY(audioOutputs, QString audioOutputDeviceName READ audioOutputDeviceName NOTIFY changed)

    // Equalizer
    Q_PRIVATE_PROPERTY(equalizer, QVariantList equalizerBandFrequencies READ equalizerBandFrequencies CONSTANT)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList equalizerGains READ equalizerGains NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList fillerDeckAEqualizerGains READ fillerDeckAEqualizerGains NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList fillerDeckBEqualizerGains READ fillerDeckBEqualizerGains NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, bool equalizerBandsLocked READ equalizerBandsLocked WRITE setEqualizerBandsLocked NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, bool equalizerAppliesToFiller READ equalizerAppliesToFiller WRITE setEqualizerAppliesToFiller NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, bool mainEqualizerRouteEnabled READ mainEqualizerRouteEnabled NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, bool fillerEqualizerRouteEnabled READ fillerEqualizerRouteEnabled NOTIFY equalizerChanged)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList equalizerMeterLevels READ equalizerMeterLevels NOTIFY equalizerMetersChanged)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList fillerDeckAEqualizerMeterLevels READ fillerDeckAEqualizerMeterLevels NOTIFY equalizerMetersChanged)
    Q_PRIVATE_PROPERTY(equalizer, QVariantList fillerDeckBEqualizerMeterLevels READ fillerDeckBEqualizerMeterLevels NOTIFY equalizerMetersChanged)
    Q_PRIVATE_PROPERTY(equalizer, bool equalizerProfilesPersist READ equalizerProfilesPersist WRITE setEqualizerProfilesPersist NOTIFY changed)
    Q_PRIVATE_PROPERTY(equalizer, bool equalizerResetOnProfileChange READ equalizerResetOnProfileChange WRITE setEqualizerResetOnProfileChange NOTIFY changed)

    // Effects
    Q_PRIVATE_PROPERTY(effects, double echoMix READ echoMix WRITE setEchoMix NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double echoDelayMilliseconds READ echoDelayMilliseconds WRITE setEchoDelayMilliseconds NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double echoFeedback READ echoFeedback WRITE setEchoFeedback NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double reverbMix READ reverbMix WRITE setReverbMix NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double reverbRoomSize READ reverbRoomSize WRITE setReverbRoomSize NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double chorusMix READ chorusMix WRITE setChorusMix NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double chorusRateHz READ chorusRateHz WRITE setChorusRateHz NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double chorusDepthMilliseconds READ chorusDepthMilliseconds WRITE setChorusDepthMilliseconds NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double effectsTapBpm READ effectsTapBpm NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, int effectsTapCount READ effectsTapCount NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, int effectPatternTapPulse READ effectPatternTapPulse NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, QString armedEffectPattern READ armedEffectPattern NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, QString activeEffectPattern READ activeEffectPattern NOTIFY effectsChanged)
    Q_PRIVATE_PROPERTY(effects, double effectsBeatBpm READ effectsBeatBpm NOTIFY effectsBeatChanged)
    Q_PRIVATE_PROPERTY(effects, double effectsBeatConfidence READ effectsBeatConfidence NOTIFY effectsBeatChanged)
    Q_PRIVATE_PROPERTY(effects, double effectsBeatLevel READ effectsBeatLevel NOTIFY effectsBeatChanged)
    Q_PRIVATE_PROPERTY(effects, QString effectsBeatSource READ effectsBeatSource NOTIFY effectsBeatChanged)
    Q_PRIVATE_PROPERTY(effects, int effectsBeatPulse READ effectsBeatPulse NOTIFY effectsBeatChanged)
    Q_PRIVATE_PROPERTY(effects, bool effectsTapOverrideActive READ effectsTapOverrideActive NOTIFY effectsBeatChanged)

    // Key and tempo
    Q_PRIVATE_PROPERTY(keyAndTempo, double playbackTempo READ playbackTempo WRITE setPlaybackTempo NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(keyAndTempo, int playbackKeySemitones READ playbackKeySemitones WRITE setPlaybackKeySemitones NOTIFY playbackControlsChanged)

    // Media folders
    Q_PRIVATE_PROPERTY(mediaFolders, QString mediaFolder READ mediaFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaFolders, QVariantList mediaFolderSources READ mediaFolderSources NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaFolders, int activeMediaFolderSourceCount READ activeMediaFolderSourceCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaFolders, bool mediaFolderAvailable READ mediaFolderAvailable NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaFolders, QString mediaFolderAttentionText READ mediaFolderAttentionText NOTIFY changed)

    // Media index
    Q_PRIVATE_PROPERTY(mediaIndex, bool fullMediaRefreshAtStartup READ fullMediaRefreshAtStartup WRITE setFullMediaRefreshAtStartup NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, bool skipStartupMediaIndex READ skipStartupMediaIndex WRITE setSkipStartupMediaIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, bool mediaIndexing READ mediaIndexing NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, quint64 mediaIndexProgressProcessed READ mediaIndexProgressProcessed NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, quint64 mediaIndexProgressTotal READ mediaIndexProgressTotal NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, QString mediaIndexProgressText READ mediaIndexProgressText NOTIFY changed)
    Q_PRIVATE_PROPERTY(mediaIndex, int songCount READ songCount NOTIFY changed)

    // Song search
    Q_PRIVATE_PROPERTY(songSearch, QStringList searchResults READ searchResults NOTIFY changed)
    Q_PRIVATE_PROPERTY(songSearch, QString songSearchFieldFilter READ songSearchFieldFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(songSearch, QString songSearchWordFilter READ songSearchWordFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(songSearch, QString songSearchRecentFilter READ songSearchRecentFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(songSearch, QString songSearchVenueFilter READ songSearchVenueFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(songSearch, int operatorSearchDebounceMilliseconds READ operatorSearchDebounceMilliseconds CONSTANT)
    Q_PRIVATE_PROPERTY(songSearch, int maximumVisibleSongSearchRows READ maximumVisibleSongSearchRows CONSTANT)

    // Library pages
    Q_PRIVATE_PROPERTY(libraryPages, QVariantList libraryRows READ libraryRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, int libraryTotal READ libraryTotal NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, int libraryPage READ libraryPage NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, int libraryPageCount READ libraryPageCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, int libraryPageSize READ libraryPageSize WRITE setLibraryPageSize NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, QStringList libraryPageSizeOptions READ libraryPageSizeOptions NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, QString libraryRangeText READ libraryRangeText NOTIFY changed)
    Q_PRIVATE_PROPERTY(libraryPages, bool libraryDialogVisible READ libraryDialogVisible NOTIFY changed)

    // Preflight
    Q_PRIVATE_PROPERTY(preflight, bool mediaPreflightInProgress READ mediaPreflightInProgress NOTIFY changed)
    Q_PRIVATE_PROPERTY(preflight, QString mediaPreflightSummary READ mediaPreflightSummary NOTIFY changed)
    Q_PRIVATE_PROPERTY(preflight, int mediaPreflightIssueCount READ mediaPreflightIssueCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(preflight, QVariantList mediaPreflightIssueRows READ mediaPreflightIssueRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(preflight, bool mediaPreflightIssuesVisible READ mediaPreflightIssuesVisible NOTIFY changed)

    // Tag editor
    Q_PRIVATE_PROPERTY(tagEditor, QString fileEditorFolder READ fileEditorFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(tagEditor, QVariantList fileEditorRows READ fileEditorRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(tagEditor, QObject *fileEditorRowModel READ fileEditorRowModel CONSTANT)
    Q_PRIVATE_PROPERTY(tagEditor, QVariantMap fileEditorTag READ fileEditorTag NOTIFY changed)
    Q_PRIVATE_PROPERTY(tagEditor, QString fileEditorStatus READ fileEditorStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(tagEditor, bool fileEditorVisible READ fileEditorVisible NOTIFY changed)

    // Filename cache
    Q_PRIVATE_PROPERTY(filenameCache, int commonSearchCacheWordLimit READ commonSearchCacheWordLimit WRITE setCommonSearchCacheWordLimit NOTIFY changed)
    Q_PRIVATE_PROPERTY(filenameCache, QString commonSearchCacheStatus READ commonSearchCacheStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(filenameCache, int commonSearchCacheMinimumWords READ commonSearchCacheMinimumWords CONSTANT)
    Q_PRIVATE_PROPERTY(filenameCache, int commonSearchCacheMaximumWords READ commonSearchCacheMaximumWords CONSTANT)

    // Music
    Q_PRIVATE_PROPERTY(music, bool fillerDeckAEqualizerVisible READ fillerDeckAEqualizerVisible WRITE setFillerDeckAEqualizerVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, bool fillerDeckBEqualizerVisible READ fillerDeckBEqualizerVisible WRITE setFillerDeckBEqualizerVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, bool showFillerDeckEqualizer READ showFillerDeckEqualizer WRITE setShowFillerDeckEqualizer NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, bool fillerDialogVisible READ fillerDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckATitle READ fillerDeckATitle NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckBTitle READ fillerDeckBTitle NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckAPath READ fillerDeckAPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckBPath READ fillerDeckBPath NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, int fillerDeckAIndex READ fillerDeckAIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, int fillerDeckBIndex READ fillerDeckBIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QUrl fillerDeckAMediaUrl READ fillerDeckAMediaUrl NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QUrl fillerDeckBMediaUrl READ fillerDeckBMediaUrl NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerMode READ fillerMode WRITE setFillerMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, bool fillerEnabled READ fillerEnabled NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, bool fillerShuffle READ fillerShuffle WRITE setFillerShuffle NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerTrackBehavior READ fillerTrackBehavior WRITE setFillerTrackBehavior NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckMode READ fillerDeckMode WRITE setFillerDeckMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckAStatus READ fillerDeckAStatus NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, QString fillerDeckBStatus READ fillerDeckBStatus NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerVolume READ fillerVolume WRITE setFillerVolume NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerCrossfader READ fillerCrossfader WRITE setFillerCrossfader NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckAGain READ fillerDeckAGain WRITE setFillerDeckAGain NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckBGain READ fillerDeckBGain WRITE setFillerDeckBGain NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerFadeInSeconds READ fillerFadeInSeconds WRITE setFillerFadeInSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerFadeOutSeconds READ fillerFadeOutSeconds WRITE setFillerFadeOutSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, int fillerHeardLaterMilliseconds READ heardLaterMilliseconds CONSTANT)
    Q_PRIVATE_PROPERTY(music, double fillerAutoTransitionSeconds READ fillerAutoTransitionSeconds WRITE setFillerAutoTransitionSeconds NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, bool fillerAutoTransitionEnabled READ fillerAutoTransitionEnabled WRITE setFillerAutoTransitionEnabled NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, bool fillerDeckAAutoFadeEnabled READ fillerDeckAAutoFadeEnabled WRITE setFillerDeckAAutoFadeEnabled NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, bool fillerDeckBAutoFadeEnabled READ fillerDeckBAutoFadeEnabled WRITE setFillerDeckBAutoFadeEnabled NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, QString fillerCrossfaderCurve READ fillerCrossfaderCurve WRITE setFillerCrossfaderCurve NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, bool fillerAutomaticTransitionInProgress READ fillerAutomaticTransitionInProgress NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckAPositionMilliseconds READ fillerDeckAPositionMilliseconds NOTIFY fillerProgressChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckADurationMilliseconds READ fillerDeckADurationMilliseconds NOTIFY fillerProgressChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckBPositionMilliseconds READ fillerDeckBPositionMilliseconds NOTIFY fillerProgressChanged)
    Q_PRIVATE_PROPERTY(music, double fillerDeckBDurationMilliseconds READ fillerDeckBDurationMilliseconds NOTIFY fillerProgressChanged)

    // Playlists
    Q_PRIVATE_PROPERTY(playlists, QStringList fillerTracks READ fillerTracks NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, int fillerTrackCount READ fillerTrackCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, QObject *fillerTrackModel READ fillerTrackModel CONSTANT)
    Q_PRIVATE_PROPERTY(playlists, QObject *fillerDeckATrackModel READ fillerDeckATrackModel CONSTANT)
    Q_PRIVATE_PROPERTY(playlists, QObject *fillerDeckBTrackModel READ fillerDeckBTrackModel CONSTANT)
    Q_PRIVATE_PROPERTY(playlists, QString fillerPlaylistName READ fillerPlaylistName NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, QStringList fillerDeckATracks READ fillerDeckATracks NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, QStringList fillerDeckBTracks READ fillerDeckBTracks NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, QStringList fillerPlaylistNames READ fillerPlaylistNames NOTIFY changed)
    Q_PRIVATE_PROPERTY(playlists, QUrl fillerPickerFolder READ fillerPickerFolder NOTIFY changed)

    // Soundboard clips
    Q_PRIVATE_PROPERTY(soundboardClips, QStringList soundboardClips READ soundboardClips NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, QStringList soundboardSets READ soundboardSets NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, int soundboardSetIndex READ soundboardSetIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, bool soundboardDirty READ soundboardDirty NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, QString activeSoundboardClip READ activeSoundboardClip NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, QUrl soundboardMediaUrl READ soundboardMediaUrl NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, QIODevice *soundboardMediaDevice READ soundboardMediaDevice NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, QString soundboardFolder READ soundboardFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(soundboardClips, bool soundboardDialogVisible READ soundboardDialogVisible NOTIFY changed)

    // Recordings
    Q_PRIVATE_PROPERTY(recordings, bool recordingDialogVisible READ recordingDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QString recordingDestinationFolder READ recordingDestinationFolder WRITE setRecordingDestinationFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QString recordingDefaultFormat READ recordingDefaultFormat WRITE setRecordingDefaultFormat NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QVariantList recordingFormatOptions READ recordingFormatOptions CONSTANT)
    Q_PRIVATE_PROPERTY(recordings, bool recordingSplitTracks READ recordingSplitTracks WRITE setRecordingSplitTracks NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, bool recordingIncludeDeviceInputs READ recordingIncludeDeviceInputs WRITE setRecordingIncludeDeviceInputs NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, bool recordingIncludeAppSources READ recordingIncludeAppSources WRITE setRecordingIncludeAppSources NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, bool recordingAutoStartWithPerformance READ recordingAutoStartWithPerformance WRITE setRecordingAutoStartWithPerformance NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, bool recordingOpenFolderAfterStop READ recordingOpenFolderAfterStop WRITE setRecordingOpenFolderAfterStop NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, bool recordingArmed READ recordingArmed NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QString recordingStatus READ recordingStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QString recordingLastFilePath READ recordingLastFilePath NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QVariantList recordingTrackRows READ recordingTrackRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(recordings, QVariantMap recordingCapabilities READ recordingCapabilities NOTIFY changed)

    // Remote
    Q_PRIVATE_PROPERTY(remoteRequests, bool remoteQueueVisible READ remoteQueueVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(remote, bool remoteQueueEnabled READ remoteQueueEnabled WRITE setRemoteQueueEnabled NOTIFY changed)
    Q_PRIVATE_PROPERTY(remote, int remoteQueuePort READ remoteQueuePort WRITE setRemoteQueuePort NOTIFY changed)
    Q_PRIVATE_PROPERTY(remote, QString remoteQueueStatus READ remoteQueueStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(remote, bool remoteQueueReachesPhones READ remoteQueueReachesPhones NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteRequests, QStringList remoteQueueRequests READ remoteQueueRequests NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteRequests, QVariantList remoteQueueRequestRows READ remoteQueueRequestRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteRequests, int remoteQueueRequestRowsRevision READ remoteQueueRequestRowsRevision NOTIFY changed)

    // Remote singers
    Q_PRIVATE_PROPERTY(remoteSingers, bool remoteSingerManagementVisible READ remoteSingerManagementVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteSingers, QString remoteSingerManagementFocusKey READ remoteSingerManagementFocusKey NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteSingers, QVariantList remoteSingerRows READ remoteSingerRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(remoteSingers, int remoteSingerRowsRevision READ remoteSingerRowsRevision NOTIFY changed)

    // Request log
    Q_PRIVATE_PROPERTY(requestLog, QVariantList networkRequestRows READ networkRequestRows NOTIFY networkRequestLogChanged)
    Q_PRIVATE_PROPERTY(requestLog, QString networkRequestLogPath READ networkRequestLogPath NOTIFY networkRequestLogChanged)

    // Profiles
    Q_PRIVATE_PROPERTY(profiles, bool profilesDialogVisible READ profilesDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, QString profileName READ profileName WRITE setProfileName NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, bool showProfileChooserAtStartup READ showProfileChooserAtStartup WRITE setShowProfileChooserAtStartup NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, bool startupProfileSelectionRequired READ startupProfileSelectionRequired NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, bool profileSecurityLocked READ profileSecurityLocked NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, QString profileSecurityStatus READ profileSecurityStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, QVariantList djProfileRows READ djProfileRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(profiles, QString selectedDJProfileId READ selectedDJProfileId NOTIFY changed)

    // Venues
    Q_PRIVATE_PROPERTY(venues, QVariantList activeDJVenueRows READ activeDJVenueRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(venues, QString activeDJVenueName READ activeDJVenueName NOTIFY changed)

    // Appearance
    Q_PRIVATE_PROPERTY(appearance, QString appearanceMode READ appearanceMode WRITE setAppearanceMode NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString animationMode READ animationMode WRITE setAnimationMode NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString accentColor READ accentColor WRITE setAccentColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString themeBasePreset READ themeBasePreset NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString themePreset READ skinPreset WRITE setSkinPreset NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString skinPreset READ skinPreset WRITE setSkinPreset NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QVariantMap customSkinColors READ customSkinColors NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QVariantMap statusColors READ statusColors NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString playbackGoColor READ playbackGoColor WRITE setPlaybackGoColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString playbackNoGoColor READ playbackNoGoColor WRITE setPlaybackNoGoColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString playbackHotColor READ playbackHotColor WRITE setPlaybackHotColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString canvasColor READ canvasColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString sunkenSurfaceColor READ sunkenSurfaceColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString surfaceColor READ surfaceColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString raisedColor READ raisedColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString selectionColor READ selectionColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString borderColor READ borderColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString textPrimaryColor READ textPrimaryColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString textSecondaryColor READ textSecondaryColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString chromePreset READ chromePreset WRITE setChromePreset NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString chromeTrim READ chromeTrim WRITE setChromeTrim NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString chromeTexture READ chromeTexture WRITE setChromeTexture NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QString chromeTrimColor READ chromeTrimColor NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, double chromeThickness READ chromeThickness WRITE setChromeThickness NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, double chromeShading READ chromeShading WRITE setChromeShading NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QVariantMap themeEffects READ themeEffects NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QVariantMap themeComponentMetrics READ themeComponentMetrics NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, int applicationFontSize READ applicationFontSize WRITE setApplicationFontSize NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, int interfacePanelControlFontSize READ interfacePanelControlFontSize WRITE setInterfacePanelControlFontSize NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, int interfaceCompactControlFontSize READ interfaceCompactControlFontSize WRITE setInterfaceCompactControlFontSize NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, int interfaceControlHeight READ interfaceControlHeight WRITE setInterfaceControlHeight NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, double interfaceControlWidthScale READ interfaceControlWidthScale WRITE setInterfaceControlWidthScale NOTIFY appearanceChanged)
    Q_PRIVATE_PROPERTY(appearance, QStringList themePresetOptions READ themePresetOptions CONSTANT)
    Q_PRIVATE_PROPERTY(appearance, QStringList skinPresetOptions READ skinPresetOptions CONSTANT)
    Q_PRIVATE_PROPERTY(appearance, QVariantList chromePresetOptions READ chromePresetOptions CONSTANT)
    Q_PRIVATE_PROPERTY(appearance, QVariantList chromeTrimOptions READ chromeTrimOptions CONSTANT)
    Q_PRIVATE_PROPERTY(appearance, QVariantList chromeTextureOptions READ chromeTextureOptions CONSTANT)
    Q_PRIVATE_PROPERTY(appearance, QString commandLabelMode READ commandLabelMode WRITE setCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, QString toolbarCommandLabelMode READ toolbarCommandLabelMode WRITE setToolbarCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, QString singerCommandLabelMode READ singerCommandLabelMode WRITE setSingerCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, QString playbackCommandLabelMode READ playbackCommandLabelMode WRITE setPlaybackCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, QString fillerCommandLabelMode READ fillerCommandLabelMode WRITE setFillerCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, QString libraryCommandLabelMode READ libraryCommandLabelMode WRITE setLibraryCommandLabelMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(appearance, bool showAreaLabels READ showAreaLabels WRITE setShowAreaLabels NOTIFY changed)

    // Audience
    Q_PRIVATE_PROPERTY(audience, bool audiencePerformanceActive READ audiencePerformanceActive NOTIFY playbackControlsChanged)
    Q_PRIVATE_PROPERTY(audience, bool audienceVisible READ audienceVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, bool audienceFullscreen READ audienceFullscreen NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, QStringList audienceScreenNames READ audienceScreenNames NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, int audienceScreenIndex READ audienceScreenIndex WRITE setAudienceScreenIndex NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, int audienceScreenX READ audienceScreenX NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, int audienceScreenY READ audienceScreenY NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, QString audienceNowPlayingLine READ audienceNowPlayingLine NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, QString audienceUpNextLine READ audienceUpNextLine NOTIFY changed)
    Q_PRIVATE_PROPERTY(audience, bool audienceMarqueeEnabled READ audienceMarqueeEnabled WRITE setAudienceMarqueeEnabled NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceMarqueeText READ audienceMarqueeText WRITE setAudienceMarqueeText NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, int audienceMarqueeSpeed READ audienceMarqueeSpeed WRITE setAudienceMarqueeSpeed NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceMarqueeDirection READ audienceMarqueeDirection WRITE setAudienceMarqueeDirection NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, int audienceMarqueeSingerCount READ audienceMarqueeSingerCount WRITE setAudienceMarqueeSingerCount NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, bool audienceMarqueeAtTop READ audienceMarqueeAtTop WRITE setAudienceMarqueeAtTop NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceMarqueeBackgroundColor READ audienceMarqueeBackgroundColor WRITE setAudienceMarqueeBackgroundColor NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceMarqueeTextColor READ audienceMarqueeTextColor WRITE setAudienceMarqueeTextColor NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QStringList audienceTextFields READ audienceTextFields NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QVariantList audienceTextFieldFontSizes READ audienceTextFieldFontSizes NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QVariantList audienceTextFieldXPositions READ audienceTextFieldXPositions NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QVariantList audienceTextFieldYPositions READ audienceTextFieldYPositions NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QStringList audienceTextColors READ audienceTextColors NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QStringList audienceTextBackgroundColors READ audienceTextBackgroundColors NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QStringList audienceTextBorderColors READ audienceTextBorderColors NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, double audienceTextShadowStrength READ audienceTextShadowStrength WRITE setAudienceTextShadowStrength NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceBackgroundColor READ audienceBackgroundColor WRITE setAudienceBackgroundColor NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceBackgroundImagePath READ audienceBackgroundImagePath NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QUrl audienceBackgroundImageUrl READ audienceBackgroundImageUrl NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceProgressBarColor READ audienceProgressBarColor WRITE setAudienceProgressBarColor NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, int audienceProgressBarThickness READ audienceProgressBarThickness WRITE setAudienceProgressBarThickness NOTIFY audiencePresentationChanged)
    Q_PRIVATE_PROPERTY(audience, QString audienceProgressBarPosition READ audienceProgressBarPosition WRITE setAudienceProgressBarPosition NOTIFY audiencePresentationChanged)

    // Ads
    Q_PRIVATE_PROPERTY(ads, QVariantList upcomingAudienceAdSlots READ upcomingAudienceAdSlots NOTIFY upcomingAudienceAdSlotsChanged)
    Q_PRIVATE_PROPERTY(ads, QVariantList scheduledAudienceAds READ scheduledAudienceAds WRITE setScheduledAudienceAds NOTIFY scheduledAudienceAdsChanged)
    Q_PRIVATE_PROPERTY(ads, QString scheduledAudienceAdsJson READ scheduledAudienceAdsJson WRITE setScheduledAudienceAdsJson NOTIFY scheduledAudienceAdsChanged)
    Q_PRIVATE_PROPERTY(ads, int scheduledAudienceAdIntervalSeconds READ scheduledAudienceAdIntervalSeconds WRITE setScheduledAudienceAdIntervalSeconds NOTIFY scheduledAudienceAdsChanged)
    Q_PRIVATE_PROPERTY(ads, int scheduledAudienceAdDurationSeconds READ scheduledAudienceAdDurationSeconds WRITE setScheduledAudienceAdDurationSeconds NOTIFY scheduledAudienceAdsChanged)
    Q_PRIVATE_PROPERTY(ads, bool activeScheduledAudienceAd READ activeScheduledAudienceAd NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QString activeScheduledAudienceAdTitle READ activeScheduledAudienceAdTitle NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QString activeScheduledAudienceAdPlacement READ activeScheduledAudienceAdPlacement NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QString activeScheduledAudienceAdMediaType READ activeScheduledAudienceAdMediaType NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QString activeScheduledAudienceAdText READ activeScheduledAudienceAdText NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QString activeScheduledAudienceAdMediaPath READ activeScheduledAudienceAdMediaPath NOTIFY scheduledAudienceAdChanged)
    Q_PRIVATE_PROPERTY(ads, QUrl activeScheduledAudienceAdMediaUrl READ activeScheduledAudienceAdMediaUrl NOTIFY scheduledAudienceAdChanged)

    // Tonight bar
    Q_PRIVATE_PROPERTY(tonightBar, QVariantList tonightBarRows READ tonightBarRows NOTIFY tonightBarRowsChanged)

    // Session history
    Q_PRIVATE_PROPERTY(sessionHistory, bool auditAdminGateVisible READ auditAdminGateVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, bool auditAdminVisible READ auditAdminVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, bool auditAdminUnlocked READ auditAdminUnlocked NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, bool auditAdminPasswordSet READ auditAdminPasswordSet NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QVariantList auditSessionRows READ auditSessionRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QString auditSessionSearchText READ auditSessionSearchText NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QString auditSessionDatePreset READ auditSessionDatePreset NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QString auditSessionProfileFilter READ auditSessionProfileFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QString auditSessionFromDate READ auditSessionFromDate NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QString auditSessionToDate READ auditSessionToDate NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, int auditSessionMinimumSingers READ auditSessionMinimumSingers NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, int auditSessionMinimumSongs READ auditSessionMinimumSongs NOTIFY changed)
    Q_PRIVATE_PROPERTY(sessionHistory, QVariantList auditActionRows READ auditActionRows NOTIFY auditSelectionChanged)
    Q_PRIVATE_PROPERTY(sessionHistory, QVariantList auditReportMatchRows READ auditReportMatchRows NOTIFY auditSelectionChanged)
    Q_PRIVATE_PROPERTY(sessionHistory, int selectedAuditSessionIndex READ selectedAuditSessionIndex NOTIFY auditSelectionChanged)

    // History
    Q_PRIVATE_PROPERTY(history, bool historyDialogVisible READ historyDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(history, QStringList history READ history NOTIFY changed)
    Q_PRIVATE_PROPERTY(history, QVariantList historyRows READ historyRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(history, int historyRowsRevision READ historyRowsRevision NOTIFY changed)
    Q_PRIVATE_PROPERTY(history, int historyRowsKept READ historyRowsKept NOTIFY changed)

    // Statistics
    Q_PRIVATE_PROPERTY(statistics, bool statisticsDialogVisible READ statisticsDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsPlayCount READ statisticsPlayCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsUniqueSingerCount READ statisticsUniqueSingerCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsUniqueSongCount READ statisticsUniqueSongCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsUniqueArtistCount READ statisticsUniqueArtistCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QVariantList statisticsTopSingerRows READ statisticsTopSingerRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QVariantList statisticsTopSongRows READ statisticsTopSongRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QVariantList statisticsTopArtistRows READ statisticsTopArtistRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QVariantMap statisticsPerformanceCalendar READ statisticsPerformanceCalendar NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QVariantList statisticsSnapshotRows READ statisticsSnapshotRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, QString statisticsSnapshotMonths READ statisticsSnapshotMonths NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsRevision READ statisticsRevision NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, bool statisticsPersistenceEnabled READ statisticsPersistenceEnabled WRITE setStatisticsPersistenceEnabled NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, bool statisticsSaveSingers READ statisticsSaveSingers WRITE setStatisticsSaveSingers NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, bool statisticsSaveSongs READ statisticsSaveSongs WRITE setStatisticsSaveSongs NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, bool statisticsSaveArtists READ statisticsSaveArtists WRITE setStatisticsSaveArtists NOTIFY changed)
    Q_PRIVATE_PROPERTY(statistics, int statisticsSnapshotLimit READ statisticsSnapshotLimit WRITE setStatisticsSnapshotLimit NOTIFY changed)

    // Recovery
    Q_PRIVATE_PROPERTY(recovery, bool automaticallyLoadLastSession READ automaticallyLoadLastSession WRITE setAutomaticallyLoadLastSession NOTIFY changed)
    Q_PRIVATE_PROPERTY(recovery, bool saveSessionOnQuit READ saveSessionOnQuit WRITE setSaveSessionOnQuit NOTIFY changed)
    Q_PRIVATE_PROPERTY(recovery, QVariantList recoveryArchiveRows READ recoveryArchiveRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(recovery, int recoveryArchiveRevision READ recoveryArchiveRevision NOTIFY changed)
    Q_PRIVATE_PROPERTY(recovery, QString recoveryStatus READ recoveryStatus NOTIFY recoveryStateChanged)
    Q_PRIVATE_PROPERTY(recovery, bool recoveryAvailable READ recoveryAvailable NOTIFY recoveryStateChanged)
    Q_PRIVATE_PROPERTY(recovery, bool recoveryProtected READ recoveryProtected NOTIFY recoveryStateChanged)
    Q_PRIVATE_PROPERTY(recovery, bool recoveryNeedsMediaFolder READ recoveryNeedsMediaFolder NOTIFY recoveryStateChanged)
    Q_PRIVATE_PROPERTY(recovery, QString recoveryWarning READ recoveryWarning NOTIFY recoveryStateChanged)
    Q_PRIVATE_PROPERTY(recovery, bool ownsEvent READ ownsEvent CONSTANT)

    // Diagnostics
    Q_PRIVATE_PROPERTY(diagnostics, bool diagnosticsVisible READ diagnosticsVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(diagnostics, QStringList diagnosticsRows READ diagnosticsRows NOTIFY diagnosticsChanged)
    Q_PRIVATE_PROPERTY(diagnostics, QVariantList diagnosticsStatusRows READ diagnosticsStatusRows NOTIFY diagnosticsChanged)
    Q_PRIVATE_PROPERTY(diagnostics, QVariantList timingRows READ timingRows NOTIFY diagnosticsChanged)
    Q_PRIVATE_PROPERTY(diagnostics, bool diagnosticsEnabled READ diagnosticsEnabled WRITE setDiagnosticsEnabled NOTIFY changed)
    Q_PRIVATE_PROPERTY(diagnostics, bool diagnosticCrashDumpsEnabled READ diagnosticCrashDumpsEnabled WRITE setDiagnosticCrashDumpsEnabled NOTIFY changed)
    Q_PRIVATE_PROPERTY(diagnostics, bool diagnosticCapabilitiesAtStartup READ diagnosticCapabilitiesAtStartup WRITE setDiagnosticCapabilitiesAtStartup NOTIFY changed)
    Q_PRIVATE_PROPERTY(diagnostics, bool debuggingMode READ debuggingMode WRITE setDebuggingMode NOTIFY changed)
    Q_PRIVATE_PROPERTY(diagnostics, QString diagnosticsFolder READ diagnosticsFolder NOTIFY changed)

    // Probe
    Q_PRIVATE_PROPERTY(probe, bool performanceProbeRunning READ performanceProbeRunning NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbePhase READ performanceProbePhase NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbeStatus READ performanceProbeStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbePayloadLabel READ performanceProbePayloadLabel NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbeWriteRate READ performanceProbeWriteRate NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbeReadRate READ performanceProbeReadRate NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbeTotalDuration READ performanceProbeTotalDuration NOTIFY changed)
    Q_PRIVATE_PROPERTY(probe, QString performanceProbeExportPath READ performanceProbeExportPath NOTIFY changed)

    // Shell layout
    Q_PRIVATE_PROPERTY(shellLayout, double mainSingerColumnFraction READ mainSingerColumnFraction WRITE setMainSingerColumnFraction NOTIFY shellLayoutChanged)
    Q_PRIVATE_PROPERTY(shellLayout, double mainQueueColumnFraction READ mainQueueColumnFraction WRITE setMainQueueColumnFraction NOTIFY shellLayoutChanged)
    Q_PRIVATE_PROPERTY(shellLayout, bool karaokePanelCollapsed READ karaokePanelCollapsed WRITE setKaraokePanelCollapsed NOTIFY shellLayoutChanged)
    Q_PRIVATE_PROPERTY(shellLayout, bool fillerPanelCollapsed READ fillerPanelCollapsed WRITE setFillerPanelCollapsed NOTIFY shellLayoutChanged)
    Q_PRIVATE_PROPERTY(shellLayout, bool utilityPanelCollapsed READ utilityPanelCollapsed WRITE setUtilityPanelCollapsed NOTIFY shellLayoutChanged)

    // Hotkeys
    Q_PRIVATE_PROPERTY(hotkeys, bool shortcutsDialogVisible READ shortcutsDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(hotkeys, QVariantList hotkeyRows READ hotkeyRows NOTIFY hotkeysChanged)
    Q_PRIVATE_PROPERTY(hotkeys, QVariantList functionKeyHotbarRows READ functionKeyHotbarRows NOTIFY hotkeysChanged)
    Q_PRIVATE_PROPERTY(hotkeys, bool functionKeyHotbarVisible READ functionKeyHotbarVisible WRITE setFunctionKeyHotbarVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(hotkeys, bool functionKeyHotbarVisibleAtStartup READ functionKeyHotbarVisibleAtStartup WRITE setFunctionKeyHotbarVisibleAtStartup NOTIFY changed)

    // Action keys
    Q_PRIVATE_PROPERTY(actionKeys, bool actionKeyCalibrationVisible READ actionKeyCalibrationVisible NOTIFY actionKeyCalibrationChanged)
    Q_PRIVATE_PROPERTY(actionKeys, QString actionKeyCalibrationSequence READ actionKeyCalibrationSequence NOTIFY actionKeyCalibrationChanged)
    Q_PRIVATE_PROPERTY(actionKeys, QString actionKeyCalibrationLabel READ actionKeyCalibrationLabel NOTIFY actionKeyCalibrationChanged)
    Q_PRIVATE_PROPERTY(actionKeys, bool actionKeyLearningVisible READ actionKeyLearningVisible NOTIFY actionKeyLearningChanged)
    Q_PRIVATE_PROPERTY(actionKeys, QString actionKeyLearningTarget READ actionKeyLearningTarget NOTIFY actionKeyLearningChanged)
    Q_PRIVATE_PROPERTY(actionKeys, QString actionKeyLearningProgress READ actionKeyLearningProgress NOTIFY actionKeyLearningChanged)
    Q_PRIVATE_PROPERTY(actionKeys, int actionKeyAliasCount READ actionKeyAliasCount NOTIFY actionKeyLearningChanged)
    // clang-format on

public:
    explicit KestQtQuickOperatorState(QObject *parent = nullptr);
    /// `arrange` may change the order in which the features start: none may count on it.
    explicit KestQtQuickOperatorState(const std::function<void(std::vector<Feature *> &)> &arrange,
                                      QObject *parent = nullptr);
    ~KestQtQuickOperatorState() override;

    /// Quiets the object while the application still runs; every call after the first does nothing.
    void beginShutdown();

    /// Background work on the media library is under way.
    bool isBusy() const;

    QIODevice *fillerDeckAMediaDevice() const override;
    QIODevice *fillerDeckBMediaDevice() const override;

    // clang-format off
    // Windows
    Q_PRIVATE_SLOT(windows, void toggleKaraokePanelMode())
    Q_PRIVATE_SLOT(windows, void showSettingsDialog())
    Q_PRIVATE_SLOT(windows, void hideSettingsDialog())
    Q_PRIVATE_SLOT(windows, void showAboutDialog())
    Q_PRIVATE_SLOT(windows, void hideAboutDialog())
    Q_PRIVATE_SLOT(windows, void openStartupWindows())
    Q_PRIVATE_SLOT(windows, QVariantList chooserPlaces())
    Q_PRIVATE_SLOT(windows, QString pathKind(const QString &path))
    Q_PRIVATE_SLOT(windows, QObject *newFolderListing(QObject *owner))
    Q_PRIVATE_SLOT(windows, void bringAllWindowsToFront())
    Q_PRIVATE_SLOT(windows, void setStartupOpenWindow(const QString &key, bool enabled))
    Q_PRIVATE_SLOT(windows, bool startupOpenWindowEnabled(const QString &key))
    Q_PRIVATE_SLOT(windows, void showEqualizer())
    Q_PRIVATE_SLOT(windows, void keepTypingFromQuestion(bool open))

    // Session
    Q_PRIVATE_SLOT(session, void confirmSessionReady())
    Q_PRIVATE_SLOT(session, bool renameSession(const QString &name))
    Q_PRIVATE_SLOT(session, void showSessionDialog())
    Q_PRIVATE_SLOT(session, void hideSessionDialog())

    // Timeline
    Q_PRIVATE_SLOT(timeline, void undo())
    Q_PRIVATE_SLOT(timeline, void redo())

    // Rotation
    Q_PRIVATE_SLOT(rotation, bool addSinger(const QString &name))
    Q_PRIVATE_SLOT(rotation, void renameSinger(int index, const QString &name))
    Q_PRIVATE_SLOT(rotation, void moveSinger(int index, int direction))
    Q_PRIVATE_SLOT(rotation, void moveSingerBefore(int sourceIndex, int targetIndex))
    Q_PRIVATE_SLOT(rotation, void updateSingerState(int index, const QString &state))

    // Removed singers
    Q_PRIVATE_SLOT(removedSingers, int restorableSingerQueueCount(const QString &name))
    Q_PRIVATE_SLOT(removedSingers, void addSingerWithRestore(const QString &name, bool restoreQueuedSongs))
    Q_PRIVATE_SLOT(removedSingers, void deleteSinger(int index))
    Q_PRIVATE_SLOT(removedSingers, void clearSingerQueue(int index))

    // Queueing
    Q_PRIVATE_SLOT(queueing, void addSongsToSinger(const QVariantList &paths, int singerIndex))
    Q_PRIVATE_SLOT(queueing, void queueSongById(int songId, int singerIndex))
    Q_PRIVATE_SLOT(queueing, void queueSongBefore(int songId, int targetQueueIndex))
    Q_PRIVATE_SLOT(queueing, void queueSearchResult(int resultIndex, int singerIndex))
    Q_PRIVATE_SLOT(queueing, void queueSearchResults(const QVariantList &resultIndexes, int singerIndex))

    // Duplicates
    Q_PRIVATE_SLOT(duplicates, void confirmDuplicateQueueAction())
    Q_PRIVATE_SLOT(duplicates, void cancelDuplicateQueueAction())

    // Activation
    Q_PRIVATE_SLOT(activation, void activateQueueEntry(int index))
    Q_PRIVATE_SLOT(activation, void confirmQueueActivation())
    Q_PRIVATE_SLOT(activation, void cancelQueueActivation())

    // Queue
    Q_PRIVATE_SLOT(queue, void removeQueueEntry(int index))
    Q_PRIVATE_SLOT(queue, void removeQueueEntries(const QVariantList &queueIds))
    Q_PRIVATE_SLOT(queue, void moveQueueEntry(int index, int direction))
    Q_PRIVATE_SLOT(queue, void moveQueueEntries(const QVariantList &queueIds, int direction))
    Q_PRIVATE_SLOT(queue, void moveQueueEntryBefore(int sourceIndex, int targetIndex))
    Q_PRIVATE_SLOT(queue, void moveQueueEntriesBefore(const QVariantList &queueIds, int targetIndex))
    Q_PRIVATE_SLOT(queue, void moveQueueEntryToTop(int index))
    Q_PRIVATE_SLOT(queue, void moveQueueEntriesToTop(const QVariantList &queueIds))
    Q_PRIVATE_SLOT(queue, void moveQueueEntriesToBottom(const QVariantList &queueIds))
    Q_PRIVATE_SLOT(queue, void moveQueueEntryToSinger(int index, int singerIndex))
    Q_PRIVATE_SLOT(queue, void revealQueueEntry(int index))
    Q_PRIVATE_SLOT(queue, void revealQueueEntries(const QVariantList &queueIds))
    Q_PRIVATE_SLOT(queue, void clearQueue())

    // Next performance
    Q_PRIVATE_SLOT(nextPerformance, void previousPerformance())

    // Wait times
    Q_PRIVATE_SLOT(waitTimes, QString queueEntryDurationText(const QString &path))

    // Transport
    Q_PRIVATE_SLOT(transport, void playQueueEntryNow(int index))
    Q_PRIVATE_SLOT(currentSong, QIODevice *openVideo(const QUrl &file))
    Q_PRIVATE_SLOT(transport, void playPause())
    Q_PRIVATE_SLOT(transport, void activatePrimaryPlaybackControl())
    Q_PRIVATE_SLOT(transport, void activateNextControl())
    Q_PRIVATE_SLOT(transport, void confirmPrimaryPlaybackAction())
    Q_PRIVATE_SLOT(transport, void cancelPrimaryPlaybackAction())
    Q_PRIVATE_SLOT(transport, void stopPlayback())
    Q_PRIVATE_SLOT(transport, void finishCurrentPlayback())
    Q_PRIVATE_SLOT(transport, void reportPlaybackError(const QString &message))
    Q_PRIVATE_SLOT(transport, void nextPerformance())

    // Seeking
    Q_PRIVATE_SLOT(seeking, void updatePlaybackProgress(double positionMilliseconds, double durationMilliseconds))
    Q_PRIVATE_SLOT(seeking, void seekPlayback(double positionMilliseconds))
    Q_PRIVATE_SLOT(seeking, void requestPlaybackSeek(double positionMilliseconds, bool finalPosition = false))
    Q_PRIVATE_SLOT(seeking, void jogPlayback(double seconds))

    // Volumes
    Q_PRIVATE_SLOT(volumes, void setMainAudioRouteVolume(double volume))

    // Lyrics
    Q_PRIVATE_SLOT(lyrics, void showLyrics())

    // Audio outputs
    Q_PRIVATE_SLOT(audioOutputs, void setAudioOutputDeviceId(const QString &deviceId))
    Q_PRIVATE_SLOT(audioOutputs, void refreshAudioOutputDevices())

    // Equalizer
    Q_PRIVATE_SLOT(equalizer, void setEqualizerBandGain(int index, double gainDb))
    Q_PRIVATE_SLOT(equalizer, void resetEqualizer())
    Q_PRIVATE_SLOT(equalizer, void saveCurrentEqualizerAsSingerDefault())
    Q_PRIVATE_SLOT(equalizer, void loadSingerDefaultEqualizer())
    Q_PRIVATE_SLOT(equalizer, void resetSingerDefaultEqualizer())

    // Effects
    Q_PRIVATE_SLOT(effects, void tapEffectsTempo())
    Q_PRIVATE_SLOT(effects, void startEffectsTapOverride())
    Q_PRIVATE_SLOT(effects, void resetEffectsTapTempo())
    Q_PRIVATE_SLOT(effects, void armEffectPattern(const QString &effect))
    Q_PRIVATE_SLOT(effects, void finishArmedEffectPattern())
    Q_PRIVATE_SLOT(effects, void tapArmedEffectPattern())
    Q_PRIVATE_SLOT(effects, void clearEffectPattern())
    Q_PRIVATE_SLOT(effects, void resetEffects())

    // Key and tempo
    Q_PRIVATE_SLOT(keyAndTempo, void resetPlaybackAdjustments())

    // Media folders
    Q_PRIVATE_SLOT(mediaFolders, void scanMediaFolder(const QString &folderPath))
    Q_PRIVATE_SLOT(mediaFolders, void addMediaFolderSource(const QString &folderPath))
    Q_PRIVATE_SLOT(mediaFolders, void updateMediaFolderSource(int index, const QString &folderPath))
    Q_PRIVATE_SLOT(mediaFolders, void removeMediaFolderSource(int index))
    Q_PRIVATE_SLOT(mediaFolders, void setMediaFolderSourceActive(int index, bool active))
    Q_PRIVATE_SLOT(mediaFolders, void rebuildActiveMediaFolders(bool fullRefresh))

    // Media index
    Q_PRIVATE_SLOT(mediaIndex, void rebuildMediaIndex(const QString &folderPath, bool fullRefresh))

    // Song search
    Q_PRIVATE_SLOT(songSearch, void copySearchResultText(int resultIndex))
    Q_PRIVATE_SLOT(songSearch, void copySearchResultPath(int resultIndex))
    Q_PRIVATE_SLOT(songSearch, void revealSearchResult(int resultIndex))
    Q_PRIVATE_SLOT(songSearch, void searchLibrary(const QString &query))
    Q_PRIVATE_SLOT(songSearch, void cycleSongSearchFieldFilter(const QString &query))
    Q_PRIVATE_SLOT(songSearch, void cycleSongSearchWordFilter(const QString &query))
    Q_PRIVATE_SLOT(songSearch, void cycleSongSearchRecentFilter(const QString &query))
    Q_PRIVATE_SLOT(songSearch, void cycleSongSearchVenueFilter(const QString &query))

    // Library pages
    Q_PRIVATE_SLOT(libraryPages, void showLibraryDialog())
    Q_PRIVATE_SLOT(libraryPages, void hideLibraryDialog())
    Q_PRIVATE_SLOT(libraryPages, void searchLibraryPage(const QString &query, bool resetPage))
    Q_PRIVATE_SLOT(libraryPages, void goToLibraryPage(int page))
    Q_PRIVATE_SLOT(libraryPages, void queueLibraryResult(int resultIndex, int singerIndex))
    Q_PRIVATE_SLOT(libraryPages, void queueLibraryResults(const QVariantList &resultIndexes, int singerIndex))
    Q_PRIVATE_SLOT(libraryPages, void playLibraryResultNow(int resultIndex, int singerIndex))
    Q_PRIVATE_SLOT(libraryPages, void copyLibraryResultText(int resultIndex))
    Q_PRIVATE_SLOT(libraryPages, void copyLibraryResultPath(int resultIndex))
    Q_PRIVATE_SLOT(libraryPages, void revealLibraryResult(int resultIndex))

    // Preflight
    Q_PRIVATE_SLOT(preflight, void runMediaPreflight())
    Q_PRIVATE_SLOT(preflight, void showMediaPreflightIssues())
    Q_PRIVATE_SLOT(preflight, void hideMediaPreflightIssues())
    Q_PRIVATE_SLOT(preflight, void revealMediaPreflightIssue(int index))

    // Tag editor
    Q_PRIVATE_SLOT(tagEditor, void showFileEditor())
    Q_PRIVATE_SLOT(tagEditor, void hideFileEditor())
    Q_PRIVATE_SLOT(tagEditor, void loadFileEditorFolder(const QString &folderUrl))
    Q_PRIVATE_SLOT(tagEditor, void selectFileEditorFile(int rowIndex))
    Q_PRIVATE_SLOT(tagEditor, QString fileEditorTagPreview(int rowIndex))
    Q_PRIVATE_SLOT(tagEditor, bool saveFileEditorTag(const QString &title, const QString &artist, const QString &album, const QString &year, const QString &track, const QString &genre, const QString &comment))

    // Filename cache
    Q_PRIVATE_SLOT(filenameCache, void rebuildCommonSearchCache())

    // Music
    Q_PRIVATE_SLOT(music, void cycleFillerDeckView())
    Q_PRIVATE_SLOT(equalizer, void setFillerDeckEqualizerBandGain(bool deckB, int index, double gainDb))
    Q_PRIVATE_SLOT(equalizer, void resetFillerDeckEqualizer(bool deckB))
    Q_PRIVATE_SLOT(sound, void setFillerAudioRouteVolume(bool deckA, double volume))
    Q_PRIVATE_SLOT(music, void showFillerDialog())
    Q_PRIVATE_SLOT(music, void hideFillerDialog())
    Q_PRIVATE_SLOT(music, void selectFillerTrack(int index))
    Q_PRIVATE_SLOT(music, void loadFillerTrackToDeck(int index, bool deckA))
    Q_PRIVATE_SLOT(music, void ejectFillerDeck(bool deckA))
    Q_PRIVATE_SLOT(music, void previousFillerTrack())
    Q_PRIVATE_SLOT(music, void nextFillerTrack())
    Q_PRIVATE_SLOT(music, void previousFillerTrackForDeck(bool deckA))
    Q_PRIVATE_SLOT(music, void nextFillerTrackForDeck(bool deckA))
    Q_PRIVATE_SLOT(music, void loadFillerPlaylistTrackForDeck(int playlistIndex, bool deckA))
    Q_PRIVATE_SLOT(music, void toggleFillerAutoplay())
    Q_PRIVATE_SLOT(music, void toggleFillerDeckAutoFade(bool deckA))
    Q_PRIVATE_SLOT(music, void playPauseFillerDeckA())
    Q_PRIVATE_SLOT(music, void playPauseFillerDeckB())
    Q_PRIVATE_SLOT(music, void stopFillerDecks())
    Q_PRIVATE_SLOT(music, void stopFillerDeck(bool deckA))
    Q_PRIVATE_SLOT(music, void updateFillerDeckProgress(bool deckA, double positionMilliseconds, double durationMilliseconds))
    Q_PRIVATE_SLOT(music, void finishFillerDeck(bool deckA))
    Q_PRIVATE_SLOT(music, void completeFillerFadeOut(bool deckA))
    Q_PRIVATE_SLOT(music, void reportFillerError(bool deckA, const QString &message))

    // Playlists
    Q_PRIVATE_SLOT(playlists, void addFillerTrack(const QString &path))
    Q_PRIVATE_SLOT(playlists, void addFillerPath(const QString &path))
    Q_PRIVATE_SLOT(playlists, void addFillerPathToDeck(const QString &path, bool deckA))
    Q_PRIVATE_SLOT(playlists, void addFillerFolder(const QString &path))
    Q_PRIVATE_SLOT(playlists, void selectFillerPlaylist(const QString &name))
    Q_PRIVATE_SLOT(playlists, void createFillerPlaylist(const QString &name))
    Q_PRIVATE_SLOT(playlists, void renameFillerPlaylist(const QString &name))
    Q_PRIVATE_SLOT(playlists, void deleteFillerPlaylist())
    Q_PRIVATE_SLOT(playlists, void removeFillerTrack(int index))
    Q_PRIVATE_SLOT(playlists, void removeFillerTracks(const QVariantList &indexes))
    Q_PRIVATE_SLOT(playlists, void moveFillerTrack(int index, int direction))
    Q_PRIVATE_SLOT(playlists, void moveFillerTrackBefore(int index, int target))
    Q_PRIVATE_SLOT(playlists, int fillerTrackRow(const QString &path))

    // Soundboard clips
    Q_PRIVATE_SLOT(soundboardClips, QString soundboardClipPath(int index))
    Q_PRIVATE_SLOT(soundboardClips, bool saveSoundboardSet(const QString &name))
    Q_PRIVATE_SLOT(soundboardClips, void selectSoundboardSet(int index))
    Q_PRIVATE_SLOT(soundboardClips, void createSoundboardSet())
    Q_PRIVATE_SLOT(soundboardClips, void discardSoundboardChanges())
    Q_PRIVATE_SLOT(soundboardClips, void editSoundboardClip(int index, const QString &name, const QString &fileUrl))
    Q_PRIVATE_SLOT(soundboardClips, void deleteSoundboardClip(int index))
    Q_PRIVATE_SLOT(soundboardClips, void moveSoundboardClip(int from, int to))
    Q_PRIVATE_SLOT(soundboardClips, void playSoundboardClip(int index))
    Q_PRIVATE_SLOT(soundboardClips, void stopSoundboard())
    Q_PRIVATE_SLOT(soundboardClips, void finishSoundboardClip())
    Q_PRIVATE_SLOT(soundboardClips, void reportSoundboardError(const QString &message))
    Q_PRIVATE_SLOT(soundboardClips, void showSoundboardDialog())
    Q_PRIVATE_SLOT(soundboardClips, void hideSoundboardDialog())
    Q_PRIVATE_SLOT(soundboardClips, void refreshSoundboardClips())
    Q_PRIVATE_SLOT(soundboardClips, void openSoundboardFolder())
    Q_PRIVATE_SLOT(soundboardClips, void browseSoundboardCatalog())

    // Recordings
    Q_PRIVATE_SLOT(recordings, void showRecordingDialog())
    Q_PRIVATE_SLOT(recordings, void hideRecordingDialog())
    Q_PRIVATE_SLOT(recordings, void setRecordingDestinationFolderUrl(const QString &url))
    Q_PRIVATE_SLOT(recordings, void resetRecordingDestinationFolder())
    Q_PRIVATE_SLOT(recordings, void openRecordingDestinationFolder())
    Q_PRIVATE_SLOT(recordings, void startRecording())
    Q_PRIVATE_SLOT(recordings, void stopRecording())
    Q_PRIVATE_SLOT(recordings, void openRecordingPreview())

    // Remote
    Q_PRIVATE_SLOT(remoteRequests, void showRemoteRequests())
    Q_PRIVATE_SLOT(remoteRequests, void showRemoteQueue())
    Q_PRIVATE_SLOT(remoteRequests, void hideRemoteQueue())
    Q_PRIVATE_SLOT(remote, void startRemoteQueue())
    Q_PRIVATE_SLOT(remote, void stopRemoteQueue())
    Q_PRIVATE_SLOT(remoteRequests, void clearRemoteQueueRequests())
    Q_PRIVATE_SLOT(remoteRequests, void removeRemoteQueueRequest(int index))
    Q_PRIVATE_SLOT(remoteRequests, void acceptRemoteQueueRequest(int index))
    Q_PRIVATE_SLOT(remoteRequests, void denyRemoteQueueRequest(int index))
    Q_PRIVATE_SLOT(remoteRequests, void retryRemoteQueueRequest(int index))

    // Remote singers
    Q_PRIVATE_SLOT(remoteSingers, void showRemoteSingerManagement())
    Q_PRIVATE_SLOT(remoteSingers, void showRemoteSingerManagementForSinger(const QString &singerName))
    Q_PRIVATE_SLOT(remoteSingers, void clearRemoteSingerManagementFocus())
    Q_PRIVATE_SLOT(remoteSingers, void hideRemoteSingerManagement())
    Q_PRIVATE_SLOT(remoteSingers, void resetRemoteSingerCode(int index, const QString &code, const QString &confirmCode))
    Q_PRIVATE_SLOT(remoteSingers, void setRemoteSingerVenueRegular(int index, bool regular))
    Q_PRIVATE_SLOT(remoteSingers, void setRemoteSingerTags(int index, const QString &tags))
    Q_PRIVATE_SLOT(remoteSingers, void deleteRemoteSinger(int index))

    // Request log
    Q_PRIVATE_SLOT(requestLog, void flushNetworkRequestLog())

    // Profiles
    Q_PRIVATE_SLOT(profiles, void showProfilesDialog())
    Q_PRIVATE_SLOT(profiles, void hideProfilesDialog())
    Q_PRIVATE_SLOT(profiles, void completeStartupProfileSelection())
    Q_PRIVATE_SLOT(profiles, void createDJProfile(const QString &name, const QString &password))
    Q_PRIVATE_SLOT(profiles, void renameDJProfile(int index, const QString &name, const QString &currentPassword))
    Q_PRIVATE_SLOT(profiles, void saveDJProfile(int index, const QString &name, const QString &password, const QString &currentPassword))
    Q_PRIVATE_SLOT(profiles, bool loadDJProfile(int index, const QString &password))
    Q_PRIVATE_SLOT(profiles, void deleteDJProfile(int index, const QString &password))
    Q_PRIVATE_SLOT(profiles, void exportDJProfile(int index, const QString &path))
    Q_PRIVATE_SLOT(profiles, QVariantMap preflightDJProfileImport(const QString &path))
    Q_PRIVATE_SLOT(profiles, bool importDJProfile(const QString &path, bool createNewProfile = false, const QString &newProfileName = {}))
    Q_PRIVATE_SLOT(profiles, QString suggestedDJProfileImportName(const QString &importedName))

    // Venues
    Q_PRIVATE_SLOT(venues, QVariantList djVenueRows(int profileIndex))
    Q_PRIVATE_SLOT(venues, void createDJVenue(int profileIndex, const QString &name, const QString &currentPassword))
    Q_PRIVATE_SLOT(venues, void saveDJVenue(int profileIndex, int venueIndex, const QString &name, const QString &currentPassword))
    Q_PRIVATE_SLOT(venues, bool loadDJVenue(int profileIndex, int venueIndex, const QString &currentPassword))
    Q_PRIVATE_SLOT(venues, bool loadActiveDJVenue(int venueIndex))
    Q_PRIVATE_SLOT(venues, void deleteDJVenue(int profileIndex, int venueIndex, const QString &currentPassword))
    Q_PRIVATE_SLOT(venues, void setDJVenueShared(int profileIndex, int venueIndex, bool shared, const QString &currentPassword))
    Q_PRIVATE_SLOT(venues, void setDefaultDJVenue(int profileIndex, int venueIndex, const QString &currentPassword))

    // Appearance
    Q_PRIVATE_SLOT(appearance, double contrastRatio(const QString &foreground, const QString &background))
    Q_PRIVATE_SLOT(appearance, QString themeTextColor(const QString &preferred))
    Q_PRIVATE_SLOT(appearance, QString surfaceTextColor(const QString &background))
    Q_PRIVATE_SLOT(appearance, QString contrastColor(const QString &preferred, const QString &background, double minimum = 4.55))
    Q_PRIVATE_SLOT(appearance, QVariantMap themeDefinitionFor(const QString &preset))
    Q_PRIVATE_SLOT(appearance, void setCustomSkinColor(const QString &token, const QString &value))
    Q_PRIVATE_SLOT(appearance, void importClassicWinampSkin(const QUrl &url))
    Q_PRIVATE_SLOT(appearance, void buildMonochromaticSkin())
    Q_PRIVATE_SLOT(appearance, void resetCustomSkin())
    Q_PRIVATE_SLOT(appearance, void saveThemeEditorSettings())
    Q_PRIVATE_SLOT(appearance, void setThemeEffectValue(const QString &group, const QString &key, double value))
    Q_PRIVATE_SLOT(appearance, void setThemeComponentMetric(const QString &component, const QString &key, double value))
    Q_PRIVATE_SLOT(appearance, void resetThemeMaterialOverrides())

    // Audience
    Q_PRIVATE_SLOT(audience, void showAudience())
    Q_PRIVATE_SLOT(audience, void hideAudience())
    Q_PRIVATE_SLOT(audience, void toggleAudience())
    Q_PRIVATE_SLOT(audience, void toggleAudienceFullscreen())
    Q_PRIVATE_SLOT(audience, void setAudienceTextField(int index, const QString &text))
    Q_PRIVATE_SLOT(audience, void setAudienceTextFieldFontSize(int index, double value))
    Q_PRIVATE_SLOT(audience, void setAudienceTextFieldPosition(int index, double x, double y, bool persist))
    Q_PRIVATE_SLOT(audience, void resetAudienceTextFieldPosition(int index))
    Q_PRIVATE_SLOT(audience, void setAudienceTextFieldColor(int index, const QString &value))
    Q_PRIVATE_SLOT(audience, void setAudienceTextFieldBackgroundColor(int index, const QString &value))
    Q_PRIVATE_SLOT(audience, void setAudienceTextFieldBorderColor(int index, const QString &value))
    Q_PRIVATE_SLOT(audience, void setAudienceBackgroundImage(const QString &path))
    Q_PRIVATE_SLOT(audience, void clearAudienceBackgroundImage())
    Q_PRIVATE_SLOT(audience, void cycleAudienceDisplay())
    Q_PRIVATE_SLOT(audience, void resetAudienceSettings())

    // Ads
    Q_PRIVATE_SLOT(ads, void setScheduledAudienceAds(const QVariantList &ads))
    Q_PRIVATE_SLOT(ads, void setScheduledAudienceAdsJson(const QString &json))
    Q_PRIVATE_SLOT(ads, void reportAudienceAdError(const QString &message))
    Q_PRIVATE_SLOT(ads, void setScheduledAudienceAdIntervalSeconds(int value))
    Q_PRIVATE_SLOT(ads, void setScheduledAudienceAdDurationSeconds(int value))

    // Session history
    Q_PRIVATE_SLOT(sessionHistory, void showAuditAdmin())
    Q_PRIVATE_SLOT(sessionHistory, void hideAuditAdmin())
    Q_PRIVATE_SLOT(sessionHistory, bool unlockAuditAdmin(const QString &password))
    Q_PRIVATE_SLOT(sessionHistory, void lockAuditAdmin())
    Q_PRIVATE_SLOT(sessionHistory, bool setAuditAdminPassword(const QString &password, const QString &confirmPassword))
    Q_PRIVATE_SLOT(sessionHistory, bool clearAuditAdminPassword(const QString &password))
    Q_PRIVATE_SLOT(sessionHistory, void selectAuditSession(int index))
    Q_PRIVATE_SLOT(sessionHistory, void refreshAuditSessions())
    Q_PRIVATE_SLOT(sessionHistory, void setAuditSessionFilters(const QString &searchText, const QString &datePreset, int minimumSingers = 0, int minimumSongs = 0, const QString &profileFilter = {}))
    Q_PRIVATE_SLOT(sessionHistory, void clearAuditSessionFilters())
    Q_PRIVATE_SLOT(sessionHistory, QString auditExportDefaultFolder())
    Q_PRIVATE_SLOT(sessionHistory, QString auditExportDefaultName())
    Q_PRIVATE_SLOT(sessionHistory, QString fileReplacedByAuditExport(const QString &folderPath, const QString &fileName, const QString &format))
    Q_PRIVATE_SLOT(sessionHistory, void exportSelectedAuditSessionReport(const QString &folderPath, const QString &fileName, const QString &format))

    // History
    Q_PRIVATE_SLOT(history, void replayHistoryEntry(int historyIndex, int singerIndex))
    Q_PRIVATE_SLOT(history, void reAddHistoryEntry(int historyIndex, int singerIndex))
    Q_PRIVATE_SLOT(history, void revealHistoryEntry(int historyIndex))
    Q_PRIVATE_SLOT(history, void showHistoryDialog())
    Q_PRIVATE_SLOT(history, void hideHistoryDialog())
    Q_PRIVATE_SLOT(history, void exportHistoryText(const QString &path))
    Q_PRIVATE_SLOT(history, void exportHistoryCsv(const QString &path))
    Q_PRIVATE_SLOT(history, void exportHistoryPdf(const QString &path, bool twoColumns, bool landscape))

    // Statistics
    Q_PRIVATE_SLOT(statistics, void showStatisticsDialog())
    Q_PRIVATE_SLOT(statistics, void hideStatisticsDialog())
    Q_PRIVATE_SLOT(statistics, void captureStatisticsSnapshotNow())
    Q_PRIVATE_SLOT(statistics, void clearStatisticsSnapshots())
    Q_PRIVATE_SLOT(statistics, void exportStatisticsText(const QString &path))
    Q_PRIVATE_SLOT(statistics, void exportStatisticsCsv(const QString &path))
    Q_PRIVATE_SLOT(statistics, void exportStatisticsPdf(const QString &path, bool twoColumns, bool landscape))

    // Library exports
    Q_PRIVATE_SLOT(libraryExports, void exportLibraryText(const QString &path))
    Q_PRIVATE_SLOT(libraryExports, void exportLibraryCsv(const QString &path))
    Q_PRIVATE_SLOT(libraryExports, void exportLibraryPdf(const QString &path, bool twoColumns, bool landscape))
    Q_PRIVATE_SLOT(libraryExports, QString fileReplacedByExport(const QString &path, const QString &defaultSuffix))

    // Recovery
    Q_PRIVATE_SLOT(recovery, void saveEventRecovery())
    Q_PRIVATE_SLOT(recovery, void restoreEventRecovery())
    Q_PRIVATE_SLOT(recovery, void restoreWithoutMediaFolder())
    Q_PRIVATE_SLOT(recovery, bool importLegacySession(const QString &path))
    Q_PRIVATE_SLOT(recovery, void discardEventRecovery())
    Q_PRIVATE_SLOT(recovery, void refreshRecoveryArchives())
    Q_PRIVATE_SLOT(recovery, void archiveCurrentSessionAndStartFresh())
    Q_PRIVATE_SLOT(recovery, void restoreRecoveryArchive(int index))
    Q_PRIVATE_SLOT(recovery, void openRecoveryArchivesFolder())
    Q_PRIVATE_SLOT(recovery, void startNewEvent())

    // Diagnostics
    Q_PRIVATE_SLOT(diagnostics, void showDiagnostics())
    Q_PRIVATE_SLOT(diagnostics, void hideDiagnostics())
    Q_PRIVATE_SLOT(diagnostics, void refreshDiagnostics())
    Q_PRIVATE_SLOT(diagnostics, void resetTimingMetrics())
    Q_PRIVATE_SLOT(diagnostics, void writeDiagnosticDump())
    Q_PRIVATE_SLOT(diagnostics, void openDiagnosticsFolder())

    // Probe
    Q_PRIVATE_SLOT(probe, void runPerformanceProbe())

    // Settings
    Q_PRIVATE_SLOT(settings, void flushControlSettings())

    // Shell layout
    Q_PRIVATE_SLOT(shellLayout, void persistShellLayout())
    Q_PRIVATE_SLOT(shellLayout, void resetShellLayout())

    // Hotkeys
    Q_PRIVATE_SLOT(hotkeys, void showShortcutsDialog())
    Q_PRIVATE_SLOT(hotkeys, void hideShortcutsDialog())
    Q_PRIVATE_SLOT(hotkeys, QString hotkeySequence(const QString &actionId))
    Q_PRIVATE_SLOT(hotkeys, QStringList shortcutSequences(const QVariant &sequences, bool aliasesOnly = false))
    Q_PRIVATE_SLOT(hotkeys, void setHotkeySequence(const QString &actionId, const QString &sequence))
    Q_PRIVATE_SLOT(hotkeys, void resetHotkeySequence(const QString &actionId))
    Q_PRIVATE_SLOT(hotkeys, void resetAllHotkeys())
    Q_PRIVATE_SLOT(hotkeys, void toggleFunctionKeyHotbar())

    // Action keys
    Q_PRIVATE_SLOT(actionKeys, QStringList functionKeyCalibrationChoices())
    Q_PRIVATE_SLOT(actionKeys, void assignActionKeyAlias(const QString &functionKey, bool remember))
    Q_PRIVATE_SLOT(actionKeys, void dismissActionKeyCalibration())
    Q_PRIVATE_SLOT(actionKeys, void startActionKeyLearning())
    Q_PRIVATE_SLOT(actionKeys, void cancelActionKeyLearning())
    Q_PRIVATE_SLOT(actionKeys, void clearActionKeyAliases())
    // clang-format on

private:
    void createFeatures();

    std::unique_ptr<OperatorEventFilter> m_eventFilter;
    QObject *libraryController = nullptr;
};

} // namespace kest::qtquick
