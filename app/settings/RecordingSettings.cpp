#include "settings/RecordingSettings.h"

#include "base/Features.h"
#include "base/Literals.h"
#include "platform/LocalPaths.h"
#include "recording/RecordingCapabilities.h"
#include "recording/Recordings.h"

#include <QDir>

namespace kest::qtquick {

namespace {

/// Empty is the usual folder.
QString absoluteFolder(const QString &folder)
{
    const QString path = folder.trimmed();
    return path.isEmpty() || QDir::isRelativePath(path) ? QString() : QDir::cleanPath(path);
}

SettingRow destinationFolder(QString &member)
{
    const QString place = u"recording/destinationFolder"_s;
    const QString ours = onThisPlatform("recording/destinationFoldersByPlatform");
    SettingRow row = setting(member, place, {}, absoluteFolder);
    row.apply = [&member, place, ours](const QJsonObject &document) {
        const QString any = jsonMember(findInDocument(document, place), member);
        const QString folder = jsonMember(findInDocument(document, ours), any).trimmed();
        if (folder.isEmpty() || isLocalAbsolutePath(folder))
            member = absoluteFolder(folder);
    };
    row.put = [&member, place, ours](QVariantMap &document) {
        putInDocument(document, place, member);
        putInDocument(document, ours, member);
    };
    return row;
}

} // namespace

SettingsTable recordingSettings(Features &features)
{
    auto &recording = features.recordings->settings;
    const auto both = [](auto &member, const QString &name, const auto &...rule) {
        return setting(member, "recording/" + name, "recording/" + name, rule...);
    };
    return {destinationFolder(recording.recordingDestinationFolder),
            both(recording.recordingDefaultFormat, "defaultFormat", normalizeRecordingFormatId),
            both(recording.recordingSplitTracks, "splitTracks"),
            both(recording.recordingIncludeDeviceInputs, "includeDeviceInputs"),
            both(recording.recordingIncludeAppSources, "includeAppSources"),
            both(recording.recordingAutoStartWithPerformance, "autoStartWithPerformance"),
            both(recording.recordingOpenFolderAfterStop, "openFolderAfterStop")};
}

} // namespace kest::qtquick
