#pragma once
#include "kest_core.h"

#include <QByteArray>
#include <QString>

namespace kest::qtquick {

/// What the program reads of the folder that kest-indexer writes. All of it may run on any thread.

/// The whole file as text without blanks at its ends; empty when it cannot be read.
QString readTrimmedTextFile(const QString &path);
/// The folder of the generation that current.txt names, or nothing.
QString readCurrentGeneration(const QString &indexFolder);
/// The same, but only when its key map and its track table are there.
QString resolveIndexGeneration(const QString &indexFolder);
/// Before the indexer starts and replaces it: a current.txt that names no generation is set aside.
void setDamagedIndexPointerAside(const QString &indexFolder);
/// Whether its manifest can be read, and its track table is as long as that says.
bool isGenerationWhole(const QString &generationFolder);

/// "Kest fuzzy index updated! 120 tracks, 640 keys"; empty without a manifest.
QString readIndexManifestSummary(const QString &generationFolder);
/// Whether the generation was built over this folder. A folder inside an indexed one does not count.
bool indexCoversFolder(const QString &generationFolder, const QString &mediaFolder);
QString canonicalOrCleanPath(const QString &path);

/// Tells one track table from another; empty when the generation holds no track.
QByteArray trackTableFingerprint(const QString &generationFolder);

struct MediaIndexImport
{
    QString generation;
    int imported = 0;
    bool changed = false; ///< The library is another one.
    QString error;
    double elapsedMilliseconds = 0;
};

/// Makes the generation the event's library. Songs that the queue needs stay. A generation without tracks is what the
/// indexer finds on the mount point of a missing drive: the songs of its folders stay as well, and only those of
/// folders that are no longer in use leave. Without a generation no folder is in use.
MediaIndexImport importMediaIndexWork(kest_core *core, const QString &generationFolder);

/// For the event that is being restored: loads the published index when it belongs to the event's media folder.
/// Answers the number of songs, and to whoever asks the fingerprint of their track table.
int importMediaIndexForFolder(kest_core *core, const QString &indexFolder, const QString &mediaFolder,
                              QByteArray *tracks = nullptr);

} // namespace kest::qtquick
