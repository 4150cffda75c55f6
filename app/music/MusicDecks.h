#pragma once
#include "base/Feature.h"

#include <QString>
#include <QUrl>

class QIODevice;

namespace kest::qtquick {

/// Background music on decks A and B.
class MusicDecks : public Feature
{
public:
    using Feature::Feature;

    bool fillerDeckAEqualizerVisible() const { return settings.fillerDeckAEqualizerVisible; }
    void setFillerDeckAEqualizerVisible(bool value);
    bool fillerDeckBEqualizerVisible() const { return settings.fillerDeckBEqualizerVisible; }
    void setFillerDeckBEqualizerVisible(bool value);
    bool showFillerDeckEqualizer() const { return settings.showFillerDeckEqualizer; }
    void setShowFillerDeckEqualizer(bool value);
    bool fillerDialogVisible() const { return m_fillerDialogVisible; }
    QString fillerDeckATitle() const { return m_fillerDeckATitle; }
    QString fillerDeckBTitle() const { return m_fillerDeckBTitle; }
    QString fillerDeckAPath() const { return m_fillerDeckAPath; }
    QString fillerDeckBPath() const { return m_fillerDeckBPath; }
    int fillerDeckAIndex() const { return settings.fillerDeckAIndex; }
    int fillerDeckBIndex() const { return m_fillerDeckBIndex; }
    QUrl fillerDeckAMediaUrl() const { return m_fillerDeckAMediaUrl; }
    QUrl fillerDeckBMediaUrl() const { return m_fillerDeckBMediaUrl; }
    QString fillerMode() const { return settings.fillerMode; }
    void setFillerMode(const QString &value);
    bool fillerEnabled() const { return m_fillerEnabled; }
    bool fillerShuffle() const { return settings.fillerShuffle; }
    void setFillerShuffle(bool value);
    QString fillerTrackBehavior() const { return settings.fillerTrackBehavior; }
    void setFillerTrackBehavior(const QString &value);
    QString fillerDeckMode() const { return settings.fillerDeckMode; }
    void setFillerDeckMode(const QString &value);
    QIODevice *fillerDeckAMediaDevice() const { return m_fillerDeckAMediaDevice; }
    QIODevice *fillerDeckBMediaDevice() const { return m_fillerDeckBMediaDevice; }
    QString fillerDeckAStatus() const { return m_fillerDeckAStatus; }
    QString fillerDeckBStatus() const { return m_fillerDeckBStatus; }
    double fillerVolume() const { return settings.fillerVolume; }
    void setFillerVolume(double value);
    double fillerCrossfader() const { return settings.fillerCrossfader; }
    void setFillerCrossfader(double value);
    double fillerDeckAGain() const { return settings.fillerDeckAGain; }
    void setFillerDeckAGain(double value);
    double fillerDeckBGain() const { return settings.fillerDeckBGain; }
    void setFillerDeckBGain(double value);
    double fillerFadeInSeconds() const { return settings.fillerFadeInSeconds; }
    void setFillerFadeInSeconds(double value);
    double fillerFadeOutSeconds() const { return settings.fillerFadeOutSeconds; }
    void setFillerFadeOutSeconds(double value);
    double fillerAutoTransitionSeconds() const { return settings.fillerAutoTransitionSeconds; }
    void setFillerAutoTransitionSeconds(double value);
    bool fillerAutoTransitionEnabled() const { return settings.fillerAutoTransitionEnabled; }
    void setFillerAutoTransitionEnabled(bool value);
    bool fillerDeckAAutoFadeEnabled() const { return settings.fillerDeckAAutoFadeEnabled; }
    void setFillerDeckAAutoFadeEnabled(bool value);
    bool fillerDeckBAutoFadeEnabled() const { return settings.fillerDeckBAutoFadeEnabled; }
    void setFillerDeckBAutoFadeEnabled(bool value);
    QString fillerCrossfaderCurve() const { return settings.fillerCrossfaderCurve; }
    void setFillerCrossfaderCurve(const QString &value);
    bool fillerAutomaticTransitionInProgress() const { return m_fillerAutomaticTransitionInProgress; }
    double fillerDeckAPositionMilliseconds() const { return m_fillerDeckAPositionMilliseconds; }
    double fillerDeckADurationMilliseconds() const { return m_fillerDeckADurationMilliseconds; }
    double fillerDeckBPositionMilliseconds() const { return m_fillerDeckBPositionMilliseconds; }
    double fillerDeckBDurationMilliseconds() const { return m_fillerDeckBDurationMilliseconds; }

    void cycleFillerDeckView();
    void showFillerDialog();
    void hideFillerDialog();
    void selectFillerTrack(int index);
    void loadFillerTrackToDeck(int index, bool deckA);
    void ejectFillerDeck(bool deckA);
    void previousFillerTrack();
    void nextFillerTrack();
    void previousFillerTrackForDeck(bool deckA);
    void nextFillerTrackForDeck(bool deckA);
    void loadFillerPlaylistTrackForDeck(int playlistIndex, bool deckA);
    void toggleFillerAutoplay();
    void toggleFillerDeckAutoFade(bool deckA);
    void playPauseFillerDeckA();
    void playPauseFillerDeckB();
    void stopFillerDecks();
    void stopFillerDeck(bool deckA);
    void updateFillerDeckProgress(bool deckA, double positionMilliseconds, double durationMilliseconds);
    void finishFillerDeck(bool deckA);
    void completeFillerFadeOut(bool deckA);
    void reportFillerError(bool deckA, const QString &message);

    /// Fills the time between two singers when the Music mode asks for it.
    void startBetweenSingers();

    /// Which tracks of the playlist the decks play next.
    void cueTracks(int deckAIndex, int deckBIndex)
    {
        settings.fillerDeckAIndex = deckAIndex;
        m_fillerDeckBIndex = deckBIndex;
    }
    /// Deck B gets the next track after deck A's that it has not used up.
    void cueDeckB();
    /// The track that plays or would play next; empty for none.
    QString currentTrackPath() const { return m_fillerDeckAPath.isEmpty() ? m_fillerDeckBPath : m_fillerDeckAPath; }
    /// Makes room when the karaoke song begins.
    void fadeOutForKaraoke();
    void scheduleFillerMediaPreloads();
    /// Music held in memory, running reads included.
    qint64 bytesInMemory() const { return 0; }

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
        double fillerVolume = 0.45;
        double fillerCrossfader = 0;
        double fillerDeckAGain = 1.0;
        double fillerDeckBGain = 1.0;
        double fillerFadeInSeconds = 0;
        double fillerFadeOutSeconds = 0;
        double fillerAutoTransitionSeconds = 4;
        bool fillerAutoTransitionEnabled = true;
        bool fillerDeckAAutoFadeEnabled = true;
        bool fillerDeckBAutoFadeEnabled = true;
        QString fillerCrossfaderCurve = u"equalPower"_s;
        int fillerDeckAIndex = -1; ///< The current track of the playlist.
    } settings;

private:
    bool m_fillerDialogVisible = false;
    QString m_fillerDeckATitle;
    QString m_fillerDeckBTitle;
    QString m_fillerDeckAPath;
    QString m_fillerDeckBPath;
    int m_fillerDeckBIndex = -1;
    QUrl m_fillerDeckAMediaUrl;
    QUrl m_fillerDeckBMediaUrl;
    bool m_fillerEnabled = false;
    QIODevice *m_fillerDeckAMediaDevice = nullptr;
    QIODevice *m_fillerDeckBMediaDevice = nullptr;
    QString m_fillerDeckAStatus = u"idle"_s;
    QString m_fillerDeckBStatus = u"idle"_s;
    bool m_fillerAutomaticTransitionInProgress = false;
    double m_fillerDeckAPositionMilliseconds = 0;
    double m_fillerDeckADurationMilliseconds = 0;
    double m_fillerDeckBPositionMilliseconds = 0;
    double m_fillerDeckBDurationMilliseconds = 0;
};

} // namespace kest::qtquick
