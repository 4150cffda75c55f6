#pragma once
#include <QAudioDevice>
#include <QJsonArray>
#include <QJsonObject>
#include <QList>

namespace kest::qtquick {

/// One mono channel of a take: an input of the machine, or a place kept for a sound of the program.
struct RecordingTrack
{
    QString id;
    QString label;
    QAudioDevice device;
    bool deviceInput = false;
    bool captured = false; ///< Its input was opened; any other track is silent.

    QString kind() const;
};

struct AppAudioSource
{
    QString id;
    QString name;
    QString sourceKind;

    RecordingTrack track() const { return {.id = id, .label = name, .device = {}}; }
};
/// The program's own sounds in the order of their tracks, the mix of all of them last.
const QList<AppAudioSource> &appAudioSources();

/// `position` among the inputs names one that has no name of its own.
RecordingTrack deviceTrack(const QAudioDevice &device, int position);

QJsonObject recordingTrackJson(const RecordingTrack &track, int ordinal);
QJsonArray recordingTracksJson(const QList<RecordingTrack> &tracks);

} // namespace kest::qtquick
