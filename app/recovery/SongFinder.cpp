#include "recovery/SongFinder.h"

#include "base/EventReader.h"
#include "kest_absent_song.h"
#include "platform/FileReveal.h"

#include <QFileInfo>

#include <algorithm>

namespace kest::qtquick {

bool SongFinder::canBeRead(const QString &path)
{
    const QFileInfo file(path);
    return file.isFile() && !file.isSymLink() && file.isReadable();
}

int SongFinder::find(const QJsonObject &entry)
{
    const QString path = entry[u"path"].toString();
    if (path.isEmpty()) {
        const int id = entry[u"songId"].toInt();
        return kest_core_song_index_for_id(m_core, id) >= 0 ? id : 0;
    }
    if (const int id = kest_core_song_id_for_path(m_core, path.toUtf8()); id > 0)
        return id;
    const QFileInfo file(path);
    if (const int id = findByFileName(file.fileName(), entry[u"karaokeProvider"]); id > 0)
        return id;
    if (m_adding == Adding::MediaOnly && !hasMediaType(file))
        return 0;
    const bool isThere = m_isThere(path);
    const int id = isThere ? add(file, entry) : addAbsent(m_core, entry);
    if (id < 1)
        return 0;
    note(path, {id, entry[u"karaokeProvider"].toString().toUpper()});
    if (!isThere)
        m_absentFiles.append(path);
    return id;
}

int SongFinder::findByFileName(const QString &fileName, const QJsonValue &provider)
{
    if (m_byFileName.isEmpty()) {
        for (int i = 0, count = kest_core_song_count(m_core); i < count; ++i)
            note(coreText(kest_core_song_path(m_core, i)),
                 {kest_core_song_id(m_core, i), coreText(kest_core_song_karaoke_provider(m_core, i))});
    }
    const auto songs = m_byFileName.constFind(fileName.toCaseFolded());
    if (fileName.isEmpty() || songs == m_byFileName.cend())
        return 0;
    const QString wanted = provider.toString().toUpper();
    const auto song = std::find_if(songs->begin(), songs->end(), [&](const Candidate &candidate) {
        return provider.isUndefined() || candidate.provider == wanted;
    });
    return song == songs->end() ? 0 : song->id;
}

int SongFinder::add(const QFileInfo &file, const QJsonObject &entry)
{
    const QJsonValue provider = entry[u"karaokeProvider"];
    const QByteArray code = provider.toString().toUtf8();
    return kest_core_add_song_with_metadata(m_core, file.filePath().toUtf8(), entry[u"title"].toString().toUtf8(),
                                            entry[u"artist"].toString().toUtf8(), file.suffix().toUtf8(),
                                            provider.isUndefined() ? nullptr : code.constData());
}

int SongFinder::addAbsent(kest_core *core, const QJsonObject &entry)
{
    const QFileInfo file(entry[u"path"].toString());
    return kest_core_add_absent_song(
        core, file.filePath().toUtf8(), entry[u"title"].toString().toUtf8(), entry[u"artist"].toString().toUtf8(),
        file.suffix().toUtf8(), entry[u"cdgPath"].toString().toUtf8(), entry[u"karaokeProvider"].toString().toUtf8());
}

void SongFinder::note(const QString &path, const Candidate &song)
{
    m_byFileName[QFileInfo(path).fileName().toCaseFolded()].append(song);
}

} // namespace kest::qtquick
