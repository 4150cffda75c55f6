#pragma once
#include <QJsonObject>
#include <QList>
#include <QMediaFormat>
#include <QVariant>

namespace kest::qtquick {

inline constexpr QLatin1StringView bundleFormatId("kest-bundle");
inline constexpr QLatin1StringView flacFormatId("flac");

/// A format that may be chosen for takes.
struct RecordingFormatTarget
{
    QString id;
    QString extension;
    QString container;
    QString audioCodec;
    QMediaFormat::FileFormat qtFileFormat;
    QMediaFormat::AudioCodec qtAudioCodec;
    bool lossless;
    bool preferred;
};
const QList<RecordingFormatTarget> &recordingFormatTargets();

/// The id when it names a format, else that of the bundle.
QString normalizeRecordingFormatId(const QString &id);
/// The recorder writes bundles and FLAC files, whatever the system's encoder could do.
bool isRecordableFormat(const QString &id);
/// What the system's encoder says.
bool isFormatTargetSupported(const RecordingFormatTarget &target);
QJsonObject formatTargetJson(const RecordingFormatTarget &target);
/// The formats as rows of a combo box.
QVariantList recordingFormatOptionRows();

/// The inputs that are there now, the program's own sources and the formats.
QJsonObject recordingCapabilities();

} // namespace kest::qtquick
