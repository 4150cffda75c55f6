#pragma once
#include "base/Feature.h"
#include "playback/PlaybackRules.h"

#include <QDeadlineTimer>

class QTimer;

namespace kest::qtquick {

/// Position in the song: progress, seek and jog. The player moves when seekRequested says so.
class Seeking : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    double playbackPositionMilliseconds() const { return m_progress.position; }
    double playbackDurationMilliseconds() const { return m_progress.duration; }
    double audiencePlaybackProgress() const { return m_progress.progress; }

    void updatePlaybackProgress(double positionMilliseconds, double durationMilliseconds);
    void seekPlayback(double positionMilliseconds);
    /// For a slider that is dragged: seeks at most every 40 ms, and at once when it is let go.
    void requestPlaybackSeek(double positionMilliseconds, bool finalPosition = false);
    void jogPlayback(double seconds);
    int jogSeconds() const { return settings.jogSeconds; }
    void setJogSeconds(int value);

    void cancelPendingSeek();
    /// Where a karaoke track starts, behind its silent beginning.
    void rewindToSongStart();
    void returnToStart();
    /// The same for a song that begins, unless it came back with a saved event: that one goes on where it was.
    void beginSong();
    /// Back to the beginning of a song whose length is not known yet.
    void resetProgress();
    void clearProgressWhenStopped();
    /// Takes over the position of a restored song; the player goes there once it can.
    void restorePosition(double positionMilliseconds);

    /// What stays between nights.
    struct Settings
    {
        int jogSeconds = 5;
    } settings;

private:
    void movePlayer(double position);

    PlaybackProgress m_progress;
    double m_pendingSeekMilliseconds = 0;
    QDeadlineTimer m_nextPublication;
    bool m_positionRestored = false; ///< Until the first Play.
    double m_autosavePositionMilliseconds = 0;
    QTimer *m_seekTimer = nullptr;
};

} // namespace kest::qtquick
