#include "audience/TonightBar.h"

#include "audience/AudienceDisplay.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteService.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"
#include "sound/AudioOutputs.h"

#include <QGuiApplication>

namespace kest::qtquick {

namespace {

/// The chip and its button lead to the same place.
QVariantMap chip(const char *id, const char *label, const QString &value, const char *state, const char *target,
                 const char *fixLabel, bool fixVisible)
{
    return {{u"id"_s, QLatin1String(id)},
            {u"label"_s, QLatin1String(label)},
            {u"value"_s, value},
            {u"state"_s, QLatin1String(state)},
            {u"target"_s, QLatin1String(target)},
            {u"fixTarget"_s, QLatin1String(target)},
            {u"fixLabel"_s, QLatin1String(fixLabel)},
            {u"fixVisible"_s, fixVisible}};
}

} // namespace

QVariantList TonightBar::tonightBarRows() const
{
    return {identityRow(), libraryRow(), mediaRow(), audioRow(), audienceRow(), remoteRow(), recoveryRow(), nextRow()};
}

QVariantMap TonightBar::identityRow() const
{
    const QString profile = m_features.profiles->profileName();
    if (profile.isEmpty())
        return chip("identity", "Tonight", u"No profile"_s, "warn", "profiles", "Fix", true);
    const QString venue = m_features.venues->activeDJVenueName();
    return chip("identity", "Tonight", venue.isEmpty() ? profile : profile + u" / "_s + venue, "ok", "profiles", "Fix",
                false);
}

QVariantMap TonightBar::libraryRow() const
{
    const MediaIndexing &index = *m_features.mediaIndex;
    const QString value = index.mediaIndexing() ? index.mediaIndexProgressText() : u"%1 songs"_s.arg(index.songCount());
    return index.songCount() < 1 ? chip("library", "Library", value, "warn", "media-settings", "Add", true)
                                 : chip("library", "Library", value, "ok", "library", "Open", false);
}

/// Says what the media check knows. Songs that nobody has looked for are not ready.
QVariantMap TonightBar::mediaRow() const
{
    const auto settings = [](const QString &value) {
        return chip("media", "Media", value, "warn", "media-settings", "Fix", true);
    };
    const auto check = [](const QString &value, const char *state) {
        return chip("media", "Media", value, state, "media-preflight-run", "Check", false);
    };
    const MediaFolders &folders = *m_features.mediaFolders;
    const bool hasSongs = m_features.mediaIndex->songCount() > 0;
    if (!hasSongs && folders.activeFolders().isEmpty())
        return settings(u"Needs folder"_s);
    if (!folders.mediaFolder().isEmpty() && !folders.mediaFolderAvailable())
        return settings(u"Folder missing"_s);
    if (m_features.mediaIndex->mediaIndexing())
        return check(u"Indexing"_s, "busy");
    if (m_features.preflight->mediaPreflightInProgress())
        return check(u"Checking"_s, "busy");
    if (const int issues = m_features.preflight->issueCount(); issues > 0)
        return chip("media", "Media", issues == 1 ? u"1 issue"_s : u"%1 issues"_s.arg(issues), "warn",
                    "media-preflight-issues", "Review", true);
    if (!hasSongs)
        return settings(u"No songs"_s);
    return m_features.preflight->isChecked() ? check(u"Ready"_s, "ok") : check(u"Not checked"_s, "neutral");
}

QVariantMap TonightBar::audioRow() const
{
    if (!m_features.audioOutputs->hasOutput())
        return chip("audio", "Audio", u"No output"_s, "warn", "audio-settings", "Fix", true);
    const QString device = m_features.audioOutputs->audioOutputDeviceName();
    const double volume = m_features.volumes->appVolume();
    const QString value =
        u"%1 / App %2%"_s.arg(device.isEmpty() ? u"System Default"_s : device, QString::number(qRound(volume * 100)));
    return volume > 0 ? chip("audio", "Audio", value, "ok", "audio-settings", "Set", false)
                      : chip("audio", "Audio", value, "warn", "audio-settings", "Fix", true);
}

QVariantMap TonightBar::audienceRow() const
{
    const AudienceDisplay &room = *m_features.audience;
    const AudienceTonightItem item =
        buildAudienceTonightItem(room.audienceVisible(), room.audienceFullscreen(), room.audienceScreenIndex(),
                                 room.audienceScreenNames(), int(QGuiApplication::screens().size()));
    return chip("audience", "Audience", item.value, item.state.toLatin1(), item.target.toLatin1(),
                item.fixLabel.toLatin1(), item.fixVisible);
}

QVariantMap TonightBar::remoteRow() const
{
    const RemoteService &remote = *m_features.remote;
    if (!remote.remoteQueueEnabled())
        return chip("remote", "Remote", u"Closed"_s, "neutral", "remote-settings", "Set", false);
    return chip("remote", "Remote", u"Live"_s, remote.remoteQueueReachesPhones() ? "ok" : "warn", "remote-queue",
                "Open", false);
}

QVariantMap TonightBar::recoveryRow() const
{
    const QString status = m_features.recovery->recoveryStatus();
    const bool unsaved = !m_features.recovery->recoveryWarning().isEmpty();
    return chip("recovery", "Recovery", status.isEmpty() ? u"Ready"_s : status, unsaved ? "warn" : "ok",
                "recovery-sessions", "Open", false);
}

QVariantMap TonightBar::nextRow() const
{
    if (const auto next = m_features.nextPerformance->songToStart())
        return chip("next", "Next", next->singer.name + u" ready"_s, "ok", "queue", "Queue", false);
    if (m_features.rotation->selectedSingerIndex() < 0)
        return chip("next", "Next", u"Choose singer"_s, "neutral", "add-singer", "Singer", true);
    return chip("next", "Next", u"Choose song"_s, "neutral", "search", "Song", true);
}

} // namespace kest::qtquick
