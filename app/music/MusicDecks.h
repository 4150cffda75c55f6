#pragma once
#include "base/Feature.h"
#include "music/DeckRules.h"
#include "playback/MediaBuffer.h"

#include <QTimer>
#include <QUrl>
#include <QVariantAnimation>

namespace kest::qtquick {

struct MediaRead;

/// Background music on decks A and B. The rules decide each step and this applies it; the players in the window follow.
class MusicDecks : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    // --- The decks ---
    const Deck &deck(DeckId id) const { return m_decks[id]; }
    bool isAnyDeckRunning() const { return m_decks.a.isRunning() || m_decks.b.isRunning(); }
    /// Empty for a deck without a track.
    QString trackPath(DeckId id) const;
    /// The track that plays or would play next.
    QString currentTrackPath() const { return trackPath(trackPath(DeckId::A).isEmpty() ? DeckId::B : DeckId::A); }

    QString fillerDeckATitle() const;
    QString fillerDeckBTitle() const;
    QString fillerDeckAPath() const { return trackPath(DeckId::A); }
    QString fillerDeckBPath() const { return trackPath(DeckId::B); }
    int fillerDeckAIndex() const { return m_decks.a.index; }
    int fillerDeckBIndex() const { return m_decks.b.index; }
    QString fillerDeckAStatus() const { return deckStatusText(m_decks.a.status); }
    QString fillerDeckBStatus() const { return deckStatusText(m_decks.b.status); }
    double fillerDeckAPositionMilliseconds() const { return m_decks.a.positionMilliseconds; }
    double fillerDeckBPositionMilliseconds() const { return m_decks.b.positionMilliseconds; }
    double fillerDeckADurationMilliseconds() const { return m_decks.a.durationMilliseconds; }
    double fillerDeckBDurationMilliseconds() const { return m_decks.b.durationMilliseconds; }
    bool fillerAutomaticTransitionInProgress() const { return m_crossfade.has_value(); }

    // By the operator's hand
    void loadFillerTrackToDeck(int index, bool deckA);
    void selectFillerTrack(int index) { loadFillerTrackToDeck(index, true); }
    /// By its row in the deck's own list.
    void loadFillerPlaylistTrackForDeck(int playlistIndex, bool deckA);
    void playPauseFillerDeckA() { playPause(DeckId::A); }
    void playPauseFillerDeckB() { playPause(DeckId::B); }
    void previousFillerTrack() { previousFillerTrackForDeck(true); }
    void nextFillerTrack() { nextFillerTrackForDeck(true); }
    void previousFillerTrackForDeck(bool deckA);
    void nextFillerTrackForDeck(bool deckA);
    void stopFillerDeck(bool deckA);
    void stopFillerDecks();
    void ejectFillerDeck(bool deckA);
    void toggleFillerAutoplay();

    // Around a singer
    void fadeOutForKaraoke();
    /// Fills the time between two singers when the Music mode asks for it.
    void startBetweenSingers();

    // What the players report
    void updateFillerDeckProgress(bool deckA, double positionMilliseconds, double durationMilliseconds);
    void finishFillerDeck(bool deckA);
    void completeFillerFadeOut(bool deckA);
    /// The track cannot be played.
    void reportFillerError(bool deckA, const QString &message);
    /// The deck's sound has nowhere to go, whatever the track.
    void reportOutputError(DeckId id, const QString &message);

    // For edits of the playlist. These announce nothing, and `followTracks` ends them.
    void silence();
    /// The decks' rows in the playlist.
    void cueTracks(int deckAIndex, int deckBIndex);
    /// Deck B gets the next track after deck A's that it has not used up, unless it sounds.
    void cueFillerDeckB();
    /// Music that is off comes on: between singers with its first track, else by hand.
    void switchOn(bool forTheFirstTrack);
    void followTracks();
    /// Takes over a playlist, a current track and modes that were stored. A deck plays on if its track is still there
    /// and the modes let it.
    void followSettings();

    // --- What the players read: never the disk ---
    QIODevice *fillerDeckAMediaDevice() const { return media(DeckId::A).device(); }
    QIODevice *fillerDeckBMediaDevice() const { return media(DeckId::B).device(); }
    QUrl fillerDeckAMediaUrl() const { return QUrl::fromLocalFile(media(DeckId::A).path()); }
    QUrl fillerDeckBMediaUrl() const { return QUrl::fromLocalFile(media(DeckId::B).path()); }
    const MediaBuffer &media(DeckId id) const { return m_feeds[id].buffer; }
    /// The files that the decks are reading for themselves.
    QStringList tracksBeingRead() const;
    void scheduleFillerMediaPreloads();
    void takePreloadedTrack(const QString &path);

    // --- Mixer, modes and view ---
    double fillerVolume() const { return settings.fillerVolume; }
    void setFillerVolume(double value);
    double fillerCrossfader() const { return settings.fillerCrossfader; }
    void setFillerCrossfader(double value);
    QString fillerCrossfaderCurve() const { return settings.fillerCrossfaderCurve; }
    void setFillerCrossfaderCurve(const QString &value);
    double fillerDeckAGain() const { return settings.fillerDeckAGain; }
    void setFillerDeckAGain(double value) { setGain(settings.fillerDeckAGain, value); }
    double fillerDeckBGain() const { return settings.fillerDeckBGain; }
    void setFillerDeckBGain(double value) { setGain(settings.fillerDeckBGain, value); }
    double fillerFadeInSeconds() const { return settings.fillerFadeInSeconds; }
    void setFillerFadeInSeconds(double value) { setSeconds(settings.fillerFadeInSeconds, value); }
    double fillerFadeOutSeconds() const { return settings.fillerFadeOutSeconds; }
    void setFillerFadeOutSeconds(double value) { setSeconds(settings.fillerFadeOutSeconds, value); }
    /// A fade is heard to its end only so long after it is over: the device still holds it.
    static constexpr int heardLaterMilliseconds() { return 350; }
    double fillerAutoTransitionSeconds() const { return settings.fillerAutoTransitionSeconds; }
    void setFillerAutoTransitionSeconds(double value) { setSeconds(settings.fillerAutoTransitionSeconds, value); }
    bool fillerAutoTransitionEnabled() const { return settings.fillerAutoTransitionEnabled; }
    void setFillerAutoTransitionEnabled(bool value) { changeControl(settings.fillerAutoTransitionEnabled, value); }
    bool fillerDeckAAutoFadeEnabled() const { return settings.fillerDeckAAutoFadeEnabled; }
    void setFillerDeckAAutoFadeEnabled(bool value) { changeControl(settings.fillerDeckAAutoFadeEnabled, value); }
    bool fillerDeckBAutoFadeEnabled() const { return settings.fillerDeckBAutoFadeEnabled; }
    void setFillerDeckBAutoFadeEnabled(bool value) { changeControl(settings.fillerDeckBAutoFadeEnabled, value); }
    void toggleFillerDeckAutoFade(bool deckA);

    QString fillerMode() const { return settings.fillerMode; }
    void setFillerMode(const QString &value);
    bool fillerEnabled() const { return settings.fillerMode != u"off"; }
    QString fillerDeckMode() const { return settings.fillerDeckMode; }
    void setFillerDeckMode(const QString &value);
    bool fillerShuffle() const { return settings.fillerShuffle; }
    void setFillerShuffle(bool value);
    QString fillerTrackBehavior() const { return settings.fillerTrackBehavior; }
    bool consumesTracks() const { return settings.fillerTrackBehavior == u"delete"; }
    void setFillerTrackBehavior(const QString &value);

    bool showFillerDeckEqualizer() const { return settings.showFillerDeckEqualizer; }
    void setShowFillerDeckEqualizer(bool value);
    bool fillerDeckAEqualizerVisible() const { return settings.fillerDeckAEqualizerVisible; }
    void setFillerDeckAEqualizerVisible(bool value);
    bool fillerDeckBEqualizerVisible() const { return settings.fillerDeckBEqualizerVisible; }
    void setFillerDeckBEqualizerVisible(bool value);
    void cycleFillerDeckView();
    bool fillerDialogVisible() const { return m_fillerDialogVisible; }
    void showFillerDialog();
    void hideFillerDialog();

    /// What stays between nights.
    struct Settings
    {
        bool fillerDeckAEqualizerVisible = true;
        bool fillerDeckBEqualizerVisible = true;
        bool showFillerDeckEqualizer = true;
        QString fillerMode = u"off"_s;
        bool fillerShuffle = false;
        QString fillerTrackBehavior = u"retain"_s;
        QString fillerDeckMode = u"dual"_s;
        double fillerVolume = kest_core_default_value_045();
        double fillerCrossfader = kest_core_default_value_0();
        double fillerDeckAGain = kest_core_default_scale();
        double fillerDeckBGain = kest_core_default_scale();
        double fillerFadeInSeconds = 0;
        double fillerFadeOutSeconds = 0;
        double fillerAutoTransitionSeconds = kest_core_default_value_4();
        bool fillerAutoTransitionEnabled = true;
        bool fillerDeckAAutoFadeEnabled = kest_core_default_one();
        bool fillerDeckBAutoFadeEnabled = kest_core_default_one();
        QString fillerCrossfaderCurve = u"equalPower"_s;
        int fillerDeckAIndex = -1; ///< The current track of the playlist, as it is stored.
    } settings;

private:
    /// A deck's track on its way to the player.
    struct Feed
    {
        explicit Feed(QObject &owner) : buffer(owner) {}

        MediaBuffer buffer;
        LatestJob read;
        QString track; ///< What is held, being read or waited for.
    };

    KestFillerState state() const;
    void apply(const DeckStep &step);
    void applyWhenReady(const DeckStep &step);
    void store(const KestFillerTransition &step);
    void saveDecks();
    void playPause(DeckId id);
    void silence(DeckId id);
    void startFillerFadeIn(DeckId id);
    void startCrossfade();
    void stopCrossfade();
    void finishEndedDeck();

    void activateFillerMediaBufferForDeck(DeckId id, DeckMedia request);
    void readTrack(DeckId id);
    void publishTrack(DeckId id, const QByteArray &bytes, const QString &source);
    void reportUnread(DeckId id, const MediaRead &file);

    bool setNumber(double &setting, double value, const QString &status = {});
    void setGain(double &setting, double value);
    void setSeconds(double &setting, double value);

    PerDeck<Deck> m_decks;
    QSet<QString> m_failedTracks;
    Shuffle m_shuffle;
    std::optional<Crossfade> m_crossfade;
    PerDeck<Feed> m_feeds{Feed(m_notify), Feed(m_notify)};
    const PerDeck<QTimer *> m_fadeInTimers{new QTimer(&m_notify), new QTimer(&m_notify)};
    QVariantAnimation *const m_crossfadeAnimation = new QVariantAnimation(&m_notify);
    bool m_fillerDialogVisible = false;
};

} // namespace kest::qtquick
