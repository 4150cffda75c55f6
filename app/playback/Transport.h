#pragma once
#include "base/Feature.h"
#include "playback/PlaybackRules.h"

#include <QString>

class QTimer;

namespace kest::qtquick {

/// Play, pause, stop and next, with the protection against a slip of the hand.
class Transport : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    /// "playing", "paused" or "stopped".
    QString playbackStatus() const { return playbackStatusText(m_playbackStatus); }
    void playPause();
    void stopPlayback();
    void nextPerformance();
    void playQueueEntryNow(int index);
    /// The song ended and its last sound was heard.
    void finishCurrentPlayback();
    void reportPlaybackError(const QString &message);
    /// The loaded song cannot be played. It stays loaded for another try, and is not filed as sung.
    void giveUpSong(const QString &status);

    // Every start and every end of a song passes here. The caller announces.
    /// Makes the loaded song sound and Music give way; false when none is loaded.
    bool startSong();
    enum class Ending { Stopped, Finished, Failed, Dropped };
    void endSong(Ending ending);

    // The buttons that start and end a turn
    QString primaryPlaybackButtonTitle() const;
    /// It waits for its second press.
    bool primaryPlaybackArmed() const;
    QString primaryPlaybackConfirmationText() const;
    void activatePrimaryPlaybackControl();
    /// Next, which is protected like Stop while somebody is on stage.
    void activateNextControl();
    /// Next waits for its second press.
    bool nextArmed() const { return m_primaryPlaybackArmed && m_pressed == PlaybackAction::Next; }
    void confirmPrimaryPlaybackAction();
    void cancelPrimaryPlaybackAction();
    QString startStopProtection() const { return settings.startStopProtection; }
    void setStartStopProtection(const QString &value);

    int karaokeSkipSeconds() const { return settings.karaokeSkipSeconds; }
    void setKaraokeSkipSeconds(int value);

    /// Takes over the event's playback status.
    void readStatusFromCore();
    /// The queued song that stands for the loaded one, 0 for none.
    int loadedPerformanceQueueEntryId(int singerId) const;
    /// When Play last started from a stop, in steadyMilliseconds(); -1 after Stop.
    qint64 playbackStartedAt() const { return m_playbackStartedAt; }
    /// A line in the trace that says how things stood when the operator asked for this.
    void traceCommand(const QString &command) const;

    /// What stays between nights.
    struct Settings
    {
        int karaokeSkipSeconds = 3;
        QString startStopProtection = u"doubleClick"_s;
    } settings;

private:
    bool togglePause();
    bool prepareSongToStart();
    bool brokeOff() const;
    PlaybackAction primaryAction() const;
    /// What is armed, or asked about, is a stop.
    bool primaryPlaybackArmedForStop() const { return m_pressed == PlaybackAction::Stop; }
    void press(PlaybackAction action);
    void perform(PlaybackAction action);
    void disarm();
    void publishTransport();
    void fillTheStage();

    PlaybackStatus m_playbackStatus = PlaybackStatus::Stopped; ///< As the window was last told.
    qint64 m_playbackStartedAt = -1;
    bool m_primaryPlaybackArmed = false;
    PlaybackAction m_pressed = PlaybackAction::Start; ///< What is armed, or asked about.
    QTimer *m_playbackSafetyTimer = nullptr;
};

QString normalizeStartStopProtection(const QString &value);

} // namespace kest::qtquick
