#include "settings/PlaybackSettings.h"

#include "appearance/Appearance.h"
#include "appearance/ColorRules.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "rotation/RotationRules.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "sound/AudioOutputs.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"

#include "kest_core.h"

#include <QJsonDocument>

namespace kest::qtquick {

namespace {

Rule<QString> color(const QString &fallback)
{
    return [fallback](const QString &value) { return normalizeHexColor(value, fallback); };
}

/// A store that names none starts with the volume that was last in use, so this stands below that row.
SettingRow startVolume(Volumes::Settings &volumes)
{
    const QString key = u"playback/masterVolumeAtStartup"_s;
    const auto rule = [&volumes](double value) { return kest_settings_clamp_volume(value, volumes.musicVolume); };
    SettingRow row = setting(volumes.masterVolumeAtStartup, key, key, rule);
    row.load = [&volumes, key, rule](const QSettings &store) {
        bool isNumber = false;
        const double value = store.value(key).toDouble(&isNumber);
        volumes.masterVolumeAtStartup = isNumber ? rule(value) : volumes.musicVolume;
    };
    return row;
}

/// A profile may bring the question back, but not do away with it: the next DJ would be let in unasked.
SettingRow profileQuestion(bool &member)
{
    SettingRow row =
        setting(member, u"application/showProfileChooserAtStartup"_s, u"playback/showProfileChooserAtStartup"_s)
            .inProfiles(u"showProfileChooserAtStartup"_s);
    row.fromProfile = [&member](const DocumentPlace &at) { member = member || jsonMember(at, member); };
    return row;
}

/// The document also says it the old way, as yes or no.
SettingRow startStopProtection(QString &member)
{
    const QStringList modes{u"none"_s, u"confirmation"_s, u"doubleClick"_s};
    const QString key = u"playback/startStopProtection"_s;
    const QString older = u"playback/doubleClickRequiredForPlayStop"_s;
    SettingRow row = setting(member, key, key, oneOf(modes, modes.first()));
    row.apply = [&member, modes, key, older](const QJsonObject &document) {
        const QString mode = findInDocument(document, key).value().toString();
        const QJsonValue doubleClick = findInDocument(document, older).value();
        if (modes.contains(mode))
            member = mode;
        else if (doubleClick.isBool())
            member = doubleClick.toBool() ? modes.last() : modes.first();
    };
    row.put = [&member, modes, key, older](QVariantMap &document) {
        putInDocument(document, key, member);
        putInDocument(document, older, member == modes.last());
    };
    return row;
}

/// Earlier versions kept the opposite, as "proMode".
SettingRow safetyMode(bool &member)
{
    const QString key = u"playback/safetyMode"_s, older = u"playback/proMode"_s;
    SettingRow row = setting(member, key, key);
    row.load = [&member, key, older](const QSettings &store) {
        member = store.contains(key) ? store.value(key).toBool() : !store.value(older, !member).toBool();
    };
    row.apply = [&member, key, older](const QJsonObject &document) {
        const DocumentPlace current = findInDocument(document, key);
        if (current.parent.contains(current.key))
            member = jsonMember(current, member);
        else
            member = !jsonMember(findInDocument(document, older), !member);
    };
    row.fromProfile = [&member](const DocumentPlace &at) {
        member = at.parent.contains(at.key) ? jsonMember(at, member) : !jsonBool(at.parent, u"proMode"_s, !member);
    };
    return row;
}

void overlayGains(const QVariantList &stored, QVariantList &gains)
{
    for (qsizetype band = 0; band < std::min(stored.size(), gains.size()); ++band)
        gains[band] = kest_settings_clamp_equalizer_gain(stored[band].toDouble());
}

SettingRow gains(QVariantList &member, const QString &key)
{
    SettingRow row = setting(member, key, {});
    row.load = [&member, key](const QSettings &store) { overlayGains(store.value(key, member).toList(), member); };
    row.fromProfile = [&member](const DocumentPlace &at) {
        overlayGains(at.value().toArray().toVariantList(), member);
    };
    return row;
}

SettingRow deckGains(QVariantList &member, const QString &key, const QString &place)
{
    SettingRow row = gains(member, key);
    row.apply = [&member, place](const QJsonObject &document) {
        const DocumentPlace at = findInDocument(document, place);
        overlayEqualizerGains(at.parent, at.key, member);
    };
    row.put = [&member, place](QVariantMap &document) { putInDocument(document, place, member); };
    row.fromProfile = [&member](const DocumentPlace &) { member = Equalizer::flatGains(); };
    return row;
}

/// Only older versions read this; the equalizer always starts on the singers.
SettingRow equalizerOnMusic()
{
    SettingRow row{u"equalizer/appliesToFiller"_s};
    row.stored = [] { return QVariant(false); };
    return row;
}

/// The equalizer's window reads and writes these itself, and would write over a text that it cannot take apart.
SettingRow customEqualizerPresets()
{
    SettingRow row{u"EqualizerDialog/customPresetsJson"_s};
    row.fits = [](const QVariant &found) { return QJsonDocument::fromJson(found.toString().toUtf8()).isArray(); };
    return row;
}

} // namespace

void overlayEqualizerGains(const QJsonObject &section, const QString &key, QVariantList &gains)
{
    const QJsonArray stored = section.value(key).toArray();
    for (qsizetype band = 0; band < std::min(stored.size(), gains.size()); ++band) {
        if (stored[band].isDouble())
            gains[band] = kest_settings_clamp_equalizer_gain(stored[band].toDouble());
    }
}

SettingsTable playbackSettings(Features &features)
{
    auto &tempo = features.keyAndTempo->settings;
    auto &volumes = features.volumes->settings;
    auto &transport = features.transport->settings;
    auto &look = features.appearance->settings;
    auto &windows = features.windows->settings;
    auto &rotation = features.rotation->settings;
    auto &equalizer = features.equalizer->settings;
    const Rule<int> fade = kest_settings_clamp_intro_outro_fade_seconds;
    constexpr int mostBands = 20;
    const auto gain = [](int, double value) { return kest_settings_clamp_equalizer_gain(value); };
    // clang-format off
    return {
        setting(tempo.playbackTempo, "playback/tempo", "", kest_settings_clamp_tempo),
        setting(tempo.playbackKeySemitones, "playback/keySemitones", "playback/playbackKeySemitones", kest_settings_clamp_key_semitones),
        volumeSetting(volumes.appVolume, "playback/appVolume", [&volumes](double value) { return kest_settings_clamp_volume(value, volumes.appVolume); }).inProfilesWithoutDefault("appVolume").checked(check::number(11, 0, 1)).onlyBuiltIn(),
        volumeSetting(volumes.musicVolume, "playback/musicVolume", [](double value) { return kest_settings_clamp_volume(value, kest_core_default_music_volume()); }).inProfiles("musicVolume").checked(check::number(12, 0, 1)),
        startVolume(volumes).inProfiles("masterVolumeAtStartup").checked(check::number(13, 0, 1)),
        setting(features.audioOutputs->settings.audioOutputDeviceId, "audio/outputDeviceId", "audio/outputDeviceId", trimmedText()),
        setting(features.seeking->settings.jogSeconds, "playback/jogSeconds", "playback/jogSeconds", kest_settings_clamp_jog_seconds).inProfiles("jogSeconds").checked(check::wholeNumber(9)),
        setting(transport.karaokeSkipSeconds, "playback/karaokeSkipSeconds", "playback/karaokeSkipSeconds", within(0, 10)).inProfiles("karaokeSkipSeconds").checked(check::wholeNumber(10)),
        setting(windows.showRemainingTime, "playback/showRemainingTime", "playback/showRemainingTime").inProfiles("showRemainingTime"),
        startStopProtection(transport.startStopProtection).inProfiles("startStopProtection").checked(check::choice(4, {"none", "confirmation", "doubleClick"})),
        setting(look.playbackGoColor, "playback/goColor", "playback/goColor", color("#18A957")).inProfiles("playbackGoColor").checked(check::color(2)),
        setting(look.playbackNoGoColor, "playback/noGoColor", "playback/noGoColor", color("#D33F3F")).inProfiles("playbackNoGoColor").checked(check::color(3)),
        setting(look.playbackHotColor, "playback/hotColor", "playback/hotColor", color("#D33F3F")).inProfiles("playbackHotColor").checked(check::color(4)),
        setting(windows.quitProtectionEnabled, "application/quitProtection", "playback/quitProtectionEnabled").inProfiles("quitProtectionEnabled"),
        profileQuestion(features.profiles->settings.showProfileChooserAtStartup),
        setting(rotation.moveSingerToBottomWhenLive, "playback/moveSingerOnStart", "playback/moveSingerToBottomWhenLive").inProfiles("moveSingerToBottomWhenLive"),
        setting(rotation.singerRotationInsertMode, "workflow/singerRotationInsertMode", "playback/singerRotationInsertMode", normalizeSingerRotationInsertMode).inProfiles("singerRotationInsertMode").checked(check::choice(5, {"half", "fair", "alwaysLast"})),
        setting(features.queue->settings.queueRemovesLoadedSongs, "playback/queueRemovesLoadedSongs", "playback/queueRemovesLoadedSongs").inProfiles("queueRemovesLoadedSongs"),
        safetyMode(windows.safetyMode).inProfiles("safetyMode"),
        SettingRow().toleratedInProfiles("proMode").checked(check::boolean()),
        setting(rotation.autoOpenSongPickerAfterSingerAdd, "workflow/autoOpenSongPicker", "playback/autoOpenSongPickerAfterSingerAdd").inProfiles("autoOpenSongPickerAfterSingerAdd"),
        setting(features.queueing->settings.closeSongPickerAfterQueue, "workflow/closeSongPickerAfterQueue", "playback/closeSongPickerAfterQueue").inProfiles("closeSongPickerAfterQueue"),
        setting(rotation.titleCaseSingerNames, "workflow/titleCaseSingerNames", "playback/titleCaseSingerNames").inProfiles("titleCaseSingerNames"),
        setting(volumes.crossfadeEnabled, "playback/crossfadeEnabled", "playback/crossfadeEnabled").inProfiles("crossfadeEnabled"),
        setting(volumes.introFadeSeconds, "playback/introFadeSeconds", "playback/introFadeSeconds", fade).inProfiles("introFadeSeconds").checked(check::wholeNumber(17)),
        setting(volumes.outroFadeSeconds, "playback/outroFadeSeconds", "playback/outroFadeSeconds", fade).inProfiles("outroFadeSeconds").checked(check::wholeNumber(18)),
        setting(equalizer.equalizerProfilesPersist, "equalizer/profilesPersist", "playback/equalizerProfilesPersist").inProfiles("equalizerProfilesPersist"),
        setting(equalizer.equalizerResetOnProfileChange, "equalizer/resetOnProfileChange", "playback/equalizerResetOnProfileChange").inProfiles("equalizerResetOnProfileChange"),
        setting(equalizer.equalizerBandsLocked, "equalizer/bandsLocked", "").inProfiles("equalizerBandsLocked"),
        customEqualizerPresets(),
        equalizerOnMusic().inProfiles("equalizerAppliesToFiller").checked(check::boolean()),
        gains(equalizer.equalizerGains, "equalizer/gains").inProfiles("equalizerGains").checked(check::numberList(7, mostBands, gain)),
        deckGains(equalizer.fillerDeckAEqualizerGains, "equalizer/fillerDeckAGains", "filler/deckAEqualizerGains").inProfiles("fillerDeckAEqualizerGains").checked(check::numberList(8, mostBands, gain)),
        deckGains(equalizer.fillerDeckBEqualizerGains, "equalizer/fillerDeckBGains", "filler/deckBEqualizerGains").inProfiles("fillerDeckBEqualizerGains").checked(check::numberList(9, mostBands, gain)),
    };
    // clang-format on
}

} // namespace kest::qtquick
