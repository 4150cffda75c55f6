#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Position in the song: progress, seek and jog.
class Seeking : public Feature
{
public:
    using Feature::Feature;

    int jogSeconds() const { return settings.jogSeconds; }
    void setJogSeconds(int value);
    double playbackPositionMilliseconds() const { return m_playbackPositionMilliseconds; }
    double playbackDurationMilliseconds() const { return m_playbackDurationMilliseconds; }
    double audiencePlaybackProgress() const { return m_audiencePlaybackProgress; }

    void updatePlaybackProgress(double positionMilliseconds, double durationMilliseconds);
    void seekPlayback(double positionMilliseconds);
    void requestPlaybackSeek(double positionMilliseconds, bool finalPosition = false);
    void jogPlayback(double seconds);

    void clearProgressWhenStopped();
    /// Back to the beginning of a song whose length is not known yet.
    void resetProgress();

    void cancelPendingSeek();
    /// The player goes back to the beginning of the song, picture included.
    void returnToStart();

    /// What stays between nights.
    struct Settings
    {
        int jogSeconds = 5;
    } settings;

private:
    double m_playbackPositionMilliseconds = 0;
    double m_playbackDurationMilliseconds = 0;
    double m_audiencePlaybackProgress = 0;
};

} // namespace kest::qtquick
