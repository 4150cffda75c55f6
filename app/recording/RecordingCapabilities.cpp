#include "recording/RecordingCapabilities.h"

#include "base/Literals.h"
#include "platform/AudioInputWatch.h"
#include "recording/RecordingTracks.h"

#include <QSysInfo>

#include <algorithm>

namespace kest::qtquick {

namespace {

using Codec = QMediaFormat::AudioCodec;

QJsonObject targetFacts(const RecordingFormatTarget &target)
{
    return {{u"id"_s, target.id},
            {u"extension"_s, target.extension},
            {u"container"_s, target.container},
            {u"audioCodec"_s, target.audioCodec},
            {u"lossless"_s, target.lossless},
            {u"preferred"_s, target.preferred},
            {u"supported"_s, isFormatTargetSupported(target)}};
}

QJsonObject deviceTrackCapability(const QAudioDevice &device, bool isDefault, int ordinal)
{
    return {{u"id"_s, QString::fromUtf8(device.id())},
            {u"name"_s, device.description()},
            {u"kind"_s, u"deviceInput"_s},
            {u"sourceKind"_s, u"microphoneOrLineInput"_s},
            {u"default"_s, isDefault},
            {u"recordable"_s, !device.isNull()},
            {u"minimumChannelCount"_s, device.minimumChannelCount()},
            {u"maximumChannelCount"_s, device.maximumChannelCount()},
            {u"minimumSampleRate"_s, device.minimumSampleRate()},
            {u"maximumSampleRate"_s, device.maximumSampleRate()},
            {u"trackOrdinal"_s, ordinal}};
}

QJsonObject appSourceTrackCapability(const AppAudioSource &source, int ordinal)
{
    return {{u"id"_s, source.id},
            {u"name"_s, source.name},
            {u"kind"_s, u"appAudioSource"_s},
            {u"sourceKind"_s, source.sourceKind},
            {u"foundationOnly"_s, true},
            {u"recordable"_s, true},
            {u"minimumChannelCount"_s, 1},
            {u"maximumChannelCount"_s, 2},
            {u"minimumSampleRate"_s, 44100},
            {u"maximumSampleRate"_s, 48000},
            {u"trackOrdinal"_s, ordinal}};
}

} // namespace

const QList<RecordingFormatTarget> &recordingFormatTargets()
{
    static const QList<RecordingFormatTarget> targets{
        {bundleFormatId, u"kest"_s, u"Kest Recording Bundle"_s, u"PCM + original assets"_s,
         QMediaFormat::UnspecifiedFormat, Codec::Unspecified, true, true},
        {flacFormatId, u"flac"_s, u"FLAC"_s, u"FLAC"_s, QMediaFormat::FLAC, Codec::FLAC, true, true},
        {u"m4a-aac"_s, u"m4a"_s, u"MPEG-4 Audio"_s, u"AAC"_s, QMediaFormat::Mpeg4Audio, Codec::AAC, false, true},
        {u"mp3"_s, u"mp3"_s, u"MP3"_s, u"MP3"_s, QMediaFormat::MP3, Codec::MP3, false, true},
        {u"ogg-opus"_s, u"ogg"_s, u"Ogg"_s, u"Opus"_s, QMediaFormat::Ogg, Codec::Opus, false, true},
        {u"ogg-vorbis"_s, u"ogg"_s, u"Ogg"_s, u"Vorbis"_s, QMediaFormat::Ogg, Codec::Vorbis, false, false},
        {u"aac"_s, u"aac"_s, u"AAC"_s, u"AAC"_s, QMediaFormat::AAC, Codec::AAC, false, false},
        {u"wma"_s, u"wma"_s, u"WMA"_s, u"WMA"_s, QMediaFormat::WMA, Codec::WMA, false, false},
        {u"m4a-alac"_s, u"m4a"_s, u"MPEG-4 Audio"_s, u"ALAC"_s, QMediaFormat::Mpeg4Audio, Codec::ALAC, true, false},
    };
    return targets;
}

QString normalizeRecordingFormatId(const QString &id)
{
    const auto &targets = recordingFormatTargets();
    const auto named = std::ranges::find(targets, id.trimmed(), &RecordingFormatTarget::id);
    return named == targets.end() ? QString(bundleFormatId) : named->id;
}

bool isRecordableFormat(const QString &id)
{
    return id == bundleFormatId || id == flacFormatId;
}

bool isFormatTargetSupported(const RecordingFormatTarget &target)
{
    if (target.id == bundleFormatId)
        return true;
    QMediaFormat format(target.qtFileFormat);
    format.setAudioCodec(target.qtAudioCodec);
    return QMediaFormat().supportedFileFormats(QMediaFormat::Encode).contains(target.qtFileFormat) &&
           QMediaFormat().supportedAudioCodecs(QMediaFormat::Encode).contains(target.qtAudioCodec) &&
           format.isSupported(QMediaFormat::Encode);
}

QJsonObject formatTargetJson(const RecordingFormatTarget &target)
{
    QJsonObject json = targetFacts(target);
    if (target.qtFileFormat != QMediaFormat::UnspecifiedFormat)
        json.insert(u"qtFileFormat"_s, QMediaFormat::fileFormatName(target.qtFileFormat));
    if (target.qtAudioCodec != Codec::Unspecified)
        json.insert(u"qtAudioCodec"_s, QMediaFormat::audioCodecName(target.qtAudioCodec));
    return json;
}

QVariantList recordingFormatOptionRows()
{
    QVariantList rows;
    for (const RecordingFormatTarget &target : recordingFormatTargets()) {
        const bool recordable = isRecordableFormat(target.id);
        QVariantMap row = targetFacts(target).toVariantMap();
        row.insert(u"label"_s,
                   u"%1 (.%2)%3"_s.arg(target.container, target.extension, recordable ? QString() : u" - future"_s));
        row.insert(u"activeRecorderFormat"_s, recordable);
        rows.append(row);
    }
    return rows;
}

QJsonObject recordingCapabilities()
{
    QJsonArray devices, sources, formats;
    const QByteArray defaultId = AudioInputWatch::defaultInput().id();
    for (const QAudioDevice &input : AudioInputWatch::inputs())
        devices.append(deviceTrackCapability(input, input.id() == defaultId, int(devices.size())));
    for (const AppAudioSource &source : appAudioSources())
        sources.append(appSourceTrackCapability(source, int(devices.size() + sources.size())));
    int supported = 0;
    QString preferredId;
    for (const RecordingFormatTarget &target : recordingFormatTargets()) {
        formats.append(formatTargetJson(target));
        if (!isFormatTargetSupported(target))
            continue;
        ++supported;
        if (target.preferred && preferredId.isEmpty())
            preferredId = target.id;
    }
    const QJsonObject multiTrack{
        {u"deviceTrackCount"_s, devices.size()},
        {u"sourceTrackCount"_s, sources.size()},
        {u"maximumPlannedTracks"_s, devices.size() + sources.size()},
        {u"supported"_s, true},
        {u"trackPlan"_s, u"one track per detected audio input plus one track per app audio source"_s}};
    return {{u"activeRecorderFormatId"_s, bundleFormatId},
            {u"activeRecorderReady"_s, true},
            {u"backend"_s, AudioInputWatch::backendName()},
            {u"deviceInputAvailable"_s, !devices.isEmpty()},
            {u"deviceTracks"_s, devices},
            {u"enabled"_s, false},
            {u"formatTargets"_s, formats},
            {u"foundationReady"_s, true},
            {u"multiTrack"_s, multiTrack},
            {u"platform"_s, QSysInfo::productType()},
            {u"preferredSupportedFormatId"_s, preferredId},
            {u"reason"_s, u"Recording bundle storage is available; app-source tracks remain reserved until playback "
                          "taps feed the recorder"_s},
            {u"sourceTracks"_s, sources},
            {u"supportedFormatCount"_s, supported}};
}

} // namespace kest::qtquick
