#include "recording/Recordings.h"

#include <QStringList>

namespace kest::qtquick {

QString normalizeRecordingFormatId(const QString &id)
{
    static const QStringList formats{u"kest-bundle"_s, u"flac"_s, u"m4a-aac"_s, u"mp3"_s,     u"ogg-opus"_s,
                                     u"ogg-vorbis"_s,  u"aac"_s,  u"wma"_s,     u"m4a-alac"_s};
    const QString trimmed = id.trimmed();
    return formats.contains(trimmed) ? trimmed : formats.first();
}

void Recordings::setRecordingDestinationFolder(const QString &value)
{
    change(settings.recordingDestinationFolder, value, &OperatorSignals::changed);
}

void Recordings::setRecordingDefaultFormat(const QString &value)
{
    change(settings.recordingDefaultFormat, value, &OperatorSignals::changed);
}

void Recordings::setRecordingSplitTracks(bool value)
{
    change(settings.recordingSplitTracks, value, &OperatorSignals::changed);
}

void Recordings::setRecordingIncludeDeviceInputs(bool value)
{
    change(settings.recordingIncludeDeviceInputs, value, &OperatorSignals::changed);
}

void Recordings::setRecordingIncludeAppSources(bool value)
{
    change(settings.recordingIncludeAppSources, value, &OperatorSignals::changed);
}

void Recordings::setRecordingAutoStartWithPerformance(bool value)
{
    change(settings.recordingAutoStartWithPerformance, value, &OperatorSignals::changed);
}

void Recordings::setRecordingOpenFolderAfterStop(bool value)
{
    change(settings.recordingOpenFolderAfterStop, value, &OperatorSignals::changed);
}

void Recordings::showRecordingDialog() {}

void Recordings::hideRecordingDialog() {}

void Recordings::setRecordingDestinationFolderUrl(const QString &) {}

void Recordings::resetRecordingDestinationFolder() {}

void Recordings::openRecordingDestinationFolder() {}

void Recordings::startRecording() {}

void Recordings::stopRecording() {}

void Recordings::openRecordingPreview() {}

} // namespace kest::qtquick
