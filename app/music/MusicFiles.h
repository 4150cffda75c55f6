#pragma once
#include <QStringList>

#include <atomic>

namespace kest::qtquick {

/// "*.mp3" and its like: the files that the Music decks can play.
QStringList fillerAudioNameFilters();

/// The absolute paths that a chosen file or folder stands for, or why there are none.
struct FoundTracks
{
    QStringList tracks;
    QString error;
};

// Both touch the disk and are for a worker thread. Neither follows or accepts a symbolic link.
FoundTracks checkFillerTrack(const QString &path);
/// Subfolders included, in the order of the file system, up to the limit of a playlist.
FoundTracks scanFillerFolder(const QString &folder, const std::atomic_bool &cancel);

} // namespace kest::qtquick
