#include "library/MediaIndexFiles.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "kest_media_folders.h"
#include "platform/DamagedFiles.h"
#include "platform/DriveAccess.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumSmallFile = 1 << 20;

QJsonObject readManifest(const QString &generationFolder)
{
    const QString path = QDir(generationFolder).filePath(u"manifest.json"_s);
    return QJsonDocument::fromJson(readWholeFile(path, maximumSmallFile).bytes).object();
}

/// Opens the track table at its first track; false when there is none.
bool openTracks(QFile &file, const QString &generationFolder)
{
    if (openRegularFile(QDir(generationFolder).filePath(u"tracks.tsv"_s), file) != FileContent::Read)
        return false;
    file.readLine(); // the header
    return !file.atEnd();
}

QStringList indexedFolders(const QString &generationFolder)
{
    const QJsonObject manifest = readManifest(generationFolder);
    QStringList folders = manifest[u"mediaRoots"].toVariant().toStringList();
    if (folders.isEmpty() && manifest.contains(u"mediaRoot"))
        folders.append(manifest[u"mediaRoot"].toString());
    return folders;
}

void keepMediaFolders(kest_core *core, const QStringList &folders)
{
    QByteArrayList texts;
    for (const QString &folder : folders)
        texts.append(folder.toUtf8());
    const QList<const char *> paths(texts.begin(), texts.end());
    kest_core_keep_media_folders(core, paths.data(), int(paths.size()));
}

} // namespace

QString readTrimmedTextFile(const QString &path)
{
    return QString::fromUtf8(readWholeFile(path, maximumSmallFile).bytes).trimmed();
}

QString readCurrentGeneration(const QString &indexFolder)
{
    const QDir folder(indexFolder);
    const QString pointer = readTrimmedTextFile(folder.filePath(u"current.txt"_s));
    return pointer.isEmpty() || pointer.contains(QLatin1String("..")) ? QString() : folder.filePath(pointer);
}

QString resolveIndexGeneration(const QString &indexFolder)
{
    const QString generation = readCurrentGeneration(indexFolder);
    const QDir folder(generation);
    const bool complete = !generation.isEmpty() && folder.exists(u"keys.fst"_s) && folder.exists(u"tracks.tsv"_s);
    return complete ? generation : QString();
}

void setDamagedIndexPointerAside(const QString &indexFolder)
{
    const QString pointer = QDir(indexFolder).filePath(u"current.txt"_s);
    if (QFileInfo::exists(pointer) && resolveIndexGeneration(indexFolder).isEmpty())
        setFileAside(pointer);
}

bool isGenerationWhole(const QString &generationFolder)
{
    constexpr qint64 blockBytes = 1 << 20;
    qint64 rows = 0;
    if (QFile tracks; openTracks(tracks, generationFolder)) {
        for (QByteArray block; !(block = tracks.read(blockBytes)).isEmpty();)
            rows += block.count('\n');
    }
    const QJsonObject manifest = readManifest(generationFolder);
    return manifest[u"mediaRoot"].isString() && manifest[u"tracks"].toInteger(rows) == rows;
}

QString readIndexManifestSummary(const QString &generationFolder)
{
    if (!QFileInfo::exists(QDir(generationFolder).filePath(u"manifest.json"_s)))
        return {};
    const QJsonObject manifest = readManifest(generationFolder);
    const qint64 tracks = manifest[u"tracks"].toInteger();
    if (tracks < 1)
        return u"Kest fuzzy index updated!"_s;
    return u"Kest fuzzy index updated! %1 tracks, %2 keys"_s.arg(tracks).arg(manifest[u"keys"].toInteger());
}

bool indexCoversFolder(const QString &generationFolder, const QString &mediaFolder)
{
    const QStringList roots = indexedFolders(generationFolder);
    const auto covers = [roots, mediaFolder] {
        return std::ranges::find(roots, canonicalOrCleanPath(mediaFolder), canonicalOrCleanPath) != roots.end();
    };
    const QDeadlineTimer answerBy(drivePatience);
    return roots.contains(mediaFolder) ||
           askDrive(covers, [&answerBy] { return answerBy.hasExpired(); }).value_or(false);
}

QString canonicalOrCleanPath(const QString &path)
{
    const QFileInfo info(path);
    const QString canonical = info.canonicalFilePath();
    return canonical.isEmpty() ? QDir::cleanPath(info.absoluteFilePath()) : canonical;
}

QByteArray trackTableFingerprint(const QString &generationFolder)
{
    QFile tracks;
    QCryptographicHash hash(QCryptographicHash::Sha1);
    return openTracks(tracks, generationFolder) && hash.addData(&tracks) ? hash.result() : QByteArray();
}

MediaIndexImport importMediaIndexWork(kest_core *core, const QString &generationFolder)
{
    const Stopwatch clock;
    const quint64 before = kest_core_library_generation(core);
    const QStringList folders = generationFolder.isEmpty() ? QStringList() : indexedFolders(generationFolder);
    MediaIndexImport result{generationFolder};
    if (QFile tracks; !generationFolder.isEmpty() && openTracks(tracks, generationFolder)) {
        result.imported = kest_core_import_media_index_keeping_queue(core, generationFolder.toUtf8());
        if (result.imported < 1)
            result.error = QString::fromUtf8(kest_core_last_error(core));
    } else if (generationFolder.isEmpty() || !folders.isEmpty()) {
        keepMediaFolders(core, folders);
    }
    result.changed = result.error.isEmpty() && kest_core_library_generation(core) != before;
    result.elapsedMilliseconds = clock.elapsedMilliseconds();
    return result;
}

int importMediaIndexForFolder(kest_core *core, const QString &indexFolder, const QString &mediaFolder,
                              QByteArray *tracks)
{
    if (!core || indexFolder.isEmpty() || mediaFolder.isEmpty())
        return 0;
    const QString generation = resolveIndexGeneration(indexFolder);
    if (generation.isEmpty() || !indexCoversFolder(generation, mediaFolder))
        return 0;
    if (tracks)
        *tracks = trackTableFingerprint(generation);
    return importMediaIndexWork(core, generation).imported;
}

} // namespace kest::qtquick
