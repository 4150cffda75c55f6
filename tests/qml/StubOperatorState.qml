import QtQuick

/// The part of the operator state that the controls read. The runner gives it the program's own, for the colours.
QtObject {
    id: state

    required property QtObject look
    property var focusedWindow: null
    property int settingsFlushes: 0

    property string themePreset: "default"
    property string appearanceMode: "system"
    onThemePresetChanged: look.themePreset = themePreset
    onAppearanceModeChanged: look.appearanceMode = appearanceMode
    property string animationMode: "subtle"
    property string commandLabelMode: "both"
    property int applicationFontSize: 15
    property int interfacePanelControlFontSize: 19
    property int interfaceCompactControlFontSize: 17
    property int interfaceControlHeight: 41
    property bool showAreaLabels: true
    property string toastMessage: ""
    property int toastSerial: 0
    property int dialogScreenX: 0
    property int dialogScreenY: 0
    property int dialogScreenWidth: 1920
    property int dialogScreenHeight: 1040

    // The karaoke song
    property string playbackStatus: "stopped"
    property string currentPath: ""
    property string currentCdgPath: ""
    property string currentTitle: ""
    property string currentSinger: ""
    property url currentMediaUrl
    property string cdgFrameDataUrl: ""
    property string queuedPreviewCdgFrameDataUrl: ""
    property string selectedSingerPreviewTitle: ""
    property string selectedSingerPreviewSinger: ""
    property string selectedSingerPreviewCdgPath: ""
    property real selectedSingerPreviewDurationMilliseconds: 0
    property bool selectedSingerHasQueuedSong: false
    property bool selectedSingerReadyForPlayback: false
    property real playbackPositionMilliseconds: 0
    property real playbackDurationMilliseconds: 0
    property real playbackTempo: 1
    property int playbackKeySemitones: 0
    property int lyricsSyncMilliseconds: 0
    readonly property int lyricsSyncLimit: 5000
    readonly property int lyricsSyncStep: 50
    property int jogSeconds: 5
    property string primaryPlaybackButtonTitle: "Start Ann - Fernweh"
    property bool showRemainingTime: false
    property real musicVolume: 0.8
    property var mainAudioPipeline: ({peakAmplitude: 0, heardPosition: decoded => decoded, setSpectralMeterEnabled: enabled => spectralMeterEnabled = enabled})
    property bool spectralMeterEnabled: true
    property bool karaokePanelCollapsed: false
    property bool startupProfileSelectionRequired: false
    property bool remoteQueueEnabled: false
    property real interfaceControlWidthScale: 1
    property var recording: null
    property string playbackHotColor: "#D43D3D"
    property string playbackGoColor: "#1DAA58"
    property bool sessionReadyConfirmed: true
    property bool equalizerVisible: false
    property bool remoteRequestsVisible: false
    property var remoteQueueRequestRows: []
    property var equalizerBandFrequencies: [31.5, 50, 80, 125, 200, 315, 500, 800, 1250, 2000, 3150, 5000, 8000, 12500, 16000]
    property var equalizerGains: Array(15).fill(0)
    property var equalizerMeterLevels: Array(15).fill(0)
    property bool equalizerBandsLocked: false

    // The second screen
    property bool audiencePerformanceActive: false
    property bool audienceVisible: false
    property bool audienceFullscreen: false
    property int audienceScreenX: 0
    property int audienceScreenY: 0
    property string audienceNowPlayingLine: ""
    property string audienceUpNextLine: ""
    property string currentArtist: ""
    property string lyricDisplayColor: "#FFFFFF"
    property real lyricDisplayScale: 1
    property string audienceBackgroundColor: "#000000"
    property string audienceBackgroundImagePath: ""
    property url audienceBackgroundImageUrl
    property bool audienceMarqueeEnabled: true
    property bool audienceMarqueeAtTop: false
    property string audienceMarqueeText: ""
    property string audienceMarqueeDirection: "rightToLeft"
    property int audienceMarqueeSpeed: 60
    property string audienceMarqueeBackgroundColor: "#000000"
    property string audienceMarqueeTextColor: "#FFFFFF"
    property string audienceProgressBarPosition: "top"
    property string audienceProgressBarColor: "#FFFFFF"
    property int audienceProgressBarThickness: 4
    property real audiencePlaybackProgress: 0
    property var audienceTextFields: []
    property var audienceTextFieldFontSizes: []
    property var audienceTextFieldXPositions: []
    property var audienceTextFieldYPositions: []
    property var audienceTextColors: []
    property var audienceTextBackgroundColors: []
    property var audienceTextBorderColors: []
    property real audienceTextShadowStrength: 0.7
    property bool activeScheduledAudienceAd: false
    property string activeScheduledAudienceAdPlacement: ""
    property string activeScheduledAudienceAdMediaType: "text"
    property string activeScheduledAudienceAdMediaPath: ""
    property string activeScheduledAudienceAdText: ""
    property var upcomingAudienceAdSlots: []
    property var tonightBarRows: []

    property var calls: [] ///< What was asked for, with its arguments.

    signal playbackControlsChanged()
    signal playbackProgressChanged()
    signal currentMediaSourceChanged()
    signal seekRequested(real positionMilliseconds)

    function note(...call) { calls = calls.concat([call.join(" ")]) }
    function openVideo(file) { return null }
    function showLyrics() { equalizerVisible = remoteRequestsVisible = false }
    function showEqualizer() { equalizerVisible = true; remoteRequestsVisible = false }
    property bool auditAdminGateVisible: false
    property bool auditAdminPasswordSet: false
    function hideAuditAdmin() { auditAdminGateVisible = false }
    function unlockAuditAdmin(password) {
        auditAdminGateVisible = password !== "ok"
        return !auditAdminGateVisible
    }

    function startupOpenWindowEnabled(key) { return false }
    function confirmSessionReady() { sessionReadyConfirmed = true }
    function showAudience() { audienceVisible = true; changed() }
    function hideAudience() { audienceVisible = audienceFullscreen = false; changed() }
    function toggleAudienceFullscreen() { audienceFullscreen = !audienceFullscreen; changed() }
    function moveAudience(x, y) { audienceScreenX = x; audienceScreenY = y; changed() }
    function setAudienceTextFieldPosition(index, x, y, persist) {
        audienceTextFieldXPositions = audienceTextFieldXPositions.map((known, at) => at === index ? x : known)
        audienceTextFieldYPositions = audienceTextFieldYPositions.map((known, at) => at === index ? y : known)
        note("card", index, x, y, persist)
    }
    function toggleKaraokePanelMode() { note("toggle panel") }
    function activatePrimaryPlaybackControl() { note("primary") }
    function jogPlayback(seconds) { note("jog", seconds) }
    function requestPlaybackSeek(position, last = false) { note("seek", Math.round(position), last) }
    function reportPlaybackError(message) { note("error", message) }
    function acceptRemoteQueueRequest(index) { note("accept", index) }
    function denyRemoteQueueRequest(index) { note("deny", index) }
    function resetEqualizer() { equalizerGains = Array(15).fill(0) }
    function setEqualizerBandGain(band, gain) {
        equalizerGains = equalizerGains.map((known, index) => index === band || equalizerBandsLocked ? gain : known)
    }

    readonly property string accentColor: look.accentColor
    readonly property var customSkinColors: look.customSkinColors
    readonly property string chromeTrim: look.chromeTrim
    readonly property string chromeTexture: look.chromeTexture
    readonly property real chromeThickness: look.chromeThickness
    readonly property real chromeShading: look.chromeShading
    readonly property var themeEffects: look.themeEffects
    readonly property var themeComponentMetrics: look.themeComponentMetrics
    readonly property string themeBasePreset: look.themeBasePreset
    readonly property string canvasColor: look.canvasColor
    readonly property string surfaceColor: look.surfaceColor
    readonly property string raisedColor: look.raisedColor
    readonly property string selectionColor: look.selectionColor
    readonly property string borderColor: look.borderColor
    readonly property string textPrimaryColor: look.textPrimaryColor
    readonly property string textSecondaryColor: look.textSecondaryColor
    readonly property string sunkenSurfaceColor: look.sunkenSurfaceColor
    readonly property string chromeTrimColor: look.chromeTrimColor
    readonly property var statusColors: look.statusColors
    readonly property var themePresetOptions: look.themePresetOptions
    readonly property var chromeTextureOptions: look.chromeTextureOptions

    signal appearanceChanged()
    signal changed()

    readonly property Connections lookConnections: Connections {
        target: state.look
        function onAppearanceChanged() { state.appearanceChanged() }
    }

    function themeDefinitionFor(id) { return look.themeDefinitionFor(id) }
    function contrastColor(preferred, background, minimum = 4.55) { return look.contrastColor(preferred, background, minimum) }
    function surfaceTextColor(background) { return look.surfaceTextColor(background) }
    function themeTextColor(color) { return look.themeTextColor(color) }
    function flushControlSettings() { ++settingsFlushes }
}
