#include "playback/PlaybackRules.h"

#include "base/Literals.h"

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

PrimaryPlaybackDecision decidePrimaryPlaybackAction(const PrimaryPlaybackState &state)
{
    const auto text = [&](const QString &start, const QString &stop, const QString &next) {
        return state.action == PlaybackAction::Start ? start : state.action == PlaybackAction::Stop ? stop : next;
    };
    if (!state.safetyMode)
        return {};
    if (state.protection == u"confirmation") {
        return {.needsConfirmation = true,
                .statusText = text(u"Confirm starting playback"_s, u"Confirm stopping playback"_s,
                                   u"Confirm the change to the next singer"_s)};
    }
    if (state.protection == u"doubleClick" && state.armed != state.action) {
        return {.armSecondActivation = true,
                .statusText = text(u"Activate Play again"_s, u"Activate Stop again"_s, u"Activate Next again"_s)};
    }
    return {};
}

QString joinedSingerAndTitle(const QString &singer, const QString &title)
{
    return singer.isEmpty() || title.isEmpty() ? singer + title : u"%1 - %2"_s.arg(singer, title);
}

QString primaryPlaybackTitle(bool stopAction, bool armed, const QString &singer, const QString &title)
{
    const QString name = joinedSingerAndTitle(singer, title);
    if (name.isEmpty()) {
        if (stopAction)
            return armed ? u"Stop again"_s : u"Stop"_s;
        return armed ? u"Play again"_s : u"Load next"_s;
    }
    return (stopAction ? u"Stop "_s : u"Start "_s) + name + (armed ? u" again"_s : QString());
}

QString playbackErrorText(const QString &playerMessage)
{
    const QString reason = playerMessage.trimmed();
    return reason.isEmpty() ? u"Could not play the selected media"_s : u"Playback error: %1"_s.arg(reason);
}

PlaybackProgressUpdate computePlaybackProgress(const PlaybackProgress &before, double position, double duration,
                                               double lastSavedPosition)
{
    constexpr double visibleProgress = 0.002;
    constexpr double autosaveDistance = 3000;
    PlaybackProgressUpdate update;
    if (!(duration > 0) || !std::isfinite(duration) || !std::isfinite(position)) {
        update.now.position = std::isfinite(position) ? std::max(position, 0.0) : 0;
        update.changed = before.position != update.now.position || before.duration != 0 || before.progress != 0;
        return update;
    }
    update.now = {std::clamp(position, 0.0, duration), duration, std::clamp(position / duration, 0.0, 1.0)};
    update.changed = update.now.position != before.position || duration != before.duration ||
                     std::abs(update.now.progress - before.progress) >= visibleProgress;
    update.autosaveDue = std::abs(update.now.position - lastSavedPosition) >= autosaveDistance;
    return update;
}

double effectiveVolumeFactor(const FadeInputs &in)
{
    const double base = in.appVolume * in.musicVolume;
    if (!in.playing || (!in.singerFades && !in.deckFading))
        return base;
    double factor = 1;
    const double intro = (in.singerFades ? in.introSeconds : 1) * 1000;
    if (intro > 0) {
        factor = std::min(factor, in.position / intro);
        if (in.sincePlay >= 0)
            factor = std::min(factor, in.sincePlay / intro);
    }
    const double outro = in.singerFades ? in.outroSeconds * 1000 : 0;
    if (outro > 0 && in.duration > 0)
        factor = std::min(factor, (in.duration - in.position) / outro);
    return std::clamp(base * std::clamp(factor, 0.0, 1.0), 0.0, 1.0);
}

CdgFrameTime cdgFrameForPosition(double position, int syncOffset)
{
    const double time = std::isfinite(position) ? std::clamp(position + syncOffset, 0.0, 86400000.0) : 0;
    return {time, int(std::floor(time * 30 / 1000))};
}

} // namespace kest::qtquick
