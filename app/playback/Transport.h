#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Play, pause, stop and next, with the protection against a slip of the hand.
class Transport : public Feature
{
public:
    using Feature::Feature;

    QString playbackStatus() const { return m_playbackStatus; }
    int karaokeSkipSeconds() const { return settings.karaokeSkipSeconds; }
    void setKaraokeSkipSeconds(int value);
    QString primaryPlaybackButtonTitle() const { return m_primaryPlaybackButtonTitle; }
    QString primaryPlaybackConfirmationText() const { return m_primaryPlaybackConfirmationText; }
    QString startStopProtection() const { return settings.startStopProtection; }
    void setStartStopProtection(const QString &value);

    void playQueueEntryNow(int index);
    void playPause();
    void activatePrimaryPlaybackControl();
    void confirmPrimaryPlaybackAction();
    void cancelPrimaryPlaybackAction();
    void stopPlayback();
    void finishCurrentPlayback();
    void reportPlaybackError(const QString &message);
    void nextPerformance();

    /// Takes over the event's playback status.
    void readStatusFromCore();

    /// The queued song that stands for the loaded one, 0 for none.
    int loadedPerformanceQueueEntryId(int singerId) const;

    /// What stays between nights.
    struct Settings
    {
        int karaokeSkipSeconds = 3;
        QString startStopProtection = QStringLiteral("doubleClick");
    } settings;

private:
    QString m_playbackStatus;
    QString m_primaryPlaybackButtonTitle;
    QString m_primaryPlaybackConfirmationText;
};

} // namespace kest::qtquick
