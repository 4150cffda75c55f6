#pragma once
#include "base/EventReader.h"

#include <QString>

#include <optional>

namespace kest::qtquick {

/// What a protected button does.
enum class PlaybackAction { Start, Stop, Next };

/// What one press of a protected button means.
struct PrimaryPlaybackDecision
{
    bool needsConfirmation = false;
    bool armSecondActivation = false;
    QString statusText; ///< Only with one of the two above; otherwise the action is taken.
};
struct PrimaryPlaybackState
{
    PlaybackAction action = PlaybackAction::Start;
    bool safetyMode = false;
    QString protection;
    std::optional<PlaybackAction> armed; ///< Pressed once already, and the time for a second press is not over.
};
PrimaryPlaybackDecision decidePrimaryPlaybackAction(const PrimaryPlaybackState &state);
/// "Stop Ann - Hey", "Start Ann - Hey again", "Load next".
QString primaryPlaybackTitle(bool stopAction, bool armed, const QString &singer, const QString &title);
QString joinedSingerAndTitle(const QString &singer, const QString &title);
QString playbackErrorText(const QString &playerMessage);

/// A position report of the player, and what it sets in motion.
struct PlaybackProgress
{
    double position = 0;
    double duration = 0;
    double progress = 0; ///< 0 to 1.
};
struct PlaybackProgressUpdate
{
    PlaybackProgress now;
    bool changed = false;
    bool autosaveDue = false;
};
PlaybackProgressUpdate computePlaybackProgress(const PlaybackProgress &before, double position, double duration,
                                               double lastSavedPosition);

struct FadeInputs
{
    double appVolume = 0, musicVolume = 0;
    bool playing = false, singerFades = false, deckFading = false;
    double introSeconds = 0, outroSeconds = 0;
    double position = 0, duration = 0;
    double sincePlay = -1; ///< Milliseconds since Play from a stop; negative when it did not start from one.
};
/// How loud the karaoke song is right now.
double effectiveVolumeFactor(const FadeInputs &inputs);

struct CdgFrameTime
{
    double milliseconds = 0;
    int index = 0; ///< 30 a second.
};
CdgFrameTime cdgFrameForPosition(double position, int syncOffset);

} // namespace kest::qtquick
