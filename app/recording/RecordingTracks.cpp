#include "recording/RecordingTracks.h"

#include "base/Literals.h"

namespace kest::qtquick {

QString RecordingTrack::kind() const
{
    return deviceInput ? u"deviceInput"_s : u"appAudioSource"_s;
}

const QList<AppAudioSource> &appAudioSources()
{
    static const QList<AppAudioSource> sources{
        {u"karaoke-main"_s, u"Karaoke main mix"_s, u"processedKaraoke"_s},
        {u"filler-deck-a"_s, u"Filler deck A"_s, u"backgroundMusicDeck"_s},
        {u"filler-deck-b"_s, u"Filler deck B"_s, u"backgroundMusicDeck"_s},
        {u"soundboard"_s, u"Soundboard"_s, u"soundEffects"_s},
        {u"program-mix"_s, u"Program mix"_s, u"mixedProgramOutput"_s},
    };
    return sources;
}

RecordingTrack deviceTrack(const QAudioDevice &device, int position)
{
    return {.id = device.id().isEmpty() ? u"device-%1"_s.arg(position) : QString::fromUtf8(device.id()),
            .label = device.description().isEmpty() ? u"Audio input %1"_s.arg(position + 1) : device.description(),
            .device = device,
            .deviceInput = true};
}

QJsonObject recordingTrackJson(const RecordingTrack &track, int ordinal)
{
    return {{u"ordinal"_s, ordinal},
            {u"id"_s, track.id},
            {u"name"_s, track.label},
            {u"kind"_s, track.kind()},
            {u"deviceInput"_s, track.deviceInput},
            {u"captured"_s, track.captured}};
}

QJsonArray recordingTracksJson(const QList<RecordingTrack> &tracks)
{
    QJsonArray rows;
    for (const RecordingTrack &track : tracks)
        rows.append(recordingTrackJson(track, int(rows.size())));
    return rows;
}

} // namespace kest::qtquick
