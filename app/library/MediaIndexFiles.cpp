#include "library/MediaIndexFiles.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "platform/DamagedFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QTemporaryDir>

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

QByteArray trackField(const char *text)
{
    return QByteArray(text).replace('\\', "\\\\").replace('\t', "\\t").replace('\n', "\\n").replace('\r', "\\r");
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
    const QJsonObject manifest = readManifest(generationFolder);
    QJsonArray roots = manifest[u"mediaRoots"].toArray();
    if (roots.isEmpty() && manifest.contains(u"mediaRoot"))
        roots.append(manifest[u"mediaRoot"]);
    const QString wanted = canonicalOrCleanPath(mediaFolder);
    return std::any_of(roots.begin(), roots.end(),
                       [&](const QJsonValue &root) { return canonicalOrCleanPath(root.toString()) == wanted; });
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
    int imported = 0;
    QString error;
    if (QFile tracks; openTracks(tracks, generationFolder)) {
        imported = kest_core_import_media_index_keeping_queue(core, generationFolder.toUtf8());
        if (imported < 1)
            error = QString::fromUtf8(kest_core_last_error(core));
    }
    return {generationFolder, imported, error, clock.elapsedMilliseconds()};
}

MediaIndexImport removeMediaFolderWork(kest_core *core, const QString &mediaFolder)
{
    const Stopwatch clock;
    const QByteArray root = canonicalOrCleanPath(mediaFolder).toUtf8() + '/';
    QByteArray rows = "ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n";
    for (int i = 0, ordinal = 0; i < kest_core_song_count(core); ++i) {
        if (QByteArray(kest_core_song_path(core, i)).startsWith(root))
            continue;
        rows += QByteArray::number(ordinal++);
        for (const auto textOf : {kest_core_song_path, kest_core_song_cdg_path, kest_core_song_artist,
                                  kest_core_song_title, kest_core_song_karaoke_provider})
            rows += '\t' + trackField(textOf(core, i));
        rows += '\n';
    }
    const QTemporaryDir folder; // an index of the other songs
    QFile manifest(folder.filePath(u"manifest.json"_s)), tracks(folder.filePath(u"tracks.tsv"_s));
    if (!manifest.open(QFile::WriteOnly) || manifest.write(R"({"mediaRoot": "/"})") < 0 || !manifest.flush() ||
        !tracks.open(QFile::WriteOnly) || tracks.write(rows) < 0 || !tracks.flush())
        return {{}, 0, tracks.errorString()};
    const int left = kest_core_import_media_index_keeping_queue(core, folder.path().toUtf8());
    return {{}, left, QString::fromUtf8(kest_core_last_error(core)), clock.elapsedMilliseconds()};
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
