#include "music/MusicFiles.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/FolderContent.h"

namespace kest::qtquick {

namespace {

void appendTracks(QStringList &tracks, const QString &folder, const QRegularExpression &names,
                  const std::atomic_bool &cancel)
{
    for (const auto &[file, isFolder] : readFolder(folder, names)) {
        if (cancel || tracks.size() >= kest_core_limit_10000())
            return;
        if (file.isSymLink())
            continue;
        if (isFolder)
            appendTracks(tracks, file.filePath(), names, cancel);
        else if (file.isReadable())
            tracks.append(file.absoluteFilePath());
    }
}

} // namespace

QStringList fillerAudioNameFilters()
{
    QStringList filters;
    for (int i = 0; i < kest_filler_audio_extension_count(); ++i)
        filters.append(u"*."_s + QString::fromUtf8(kest_filler_audio_extension(i)));
    return filters;
}

FoundTracks checkFillerTrack(const QString &path)
{
    const QFileInfo file(path);
    if (path.isEmpty() || !file.isFile() || file.isSymLink() || !file.isReadable())
        return {{}, u"Music track is unavailable"_s};
    if (!fillerAudioNameFilters().contains(u"*."_s + file.suffix(), Qt::CaseInsensitive))
        return {{}, u"Unsupported Music audio format"_s};
    return {{file.absoluteFilePath()}, {}};
}

FoundTracks scanFillerFolder(const QString &folder, const std::atomic_bool &cancel)
{
    if (!QFileInfo(folder).isDir())
        return {{}, u"Music folder is unavailable"_s};
    FoundTracks found;
    appendTracks(found.tracks, folder, fileNames(fillerAudioNameFilters()), cancel);
    return found;
}

} // namespace kest::qtquick
