#include "recovery/LegacySession.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecoveryDocument.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSet>

#include <limits>

namespace kest::qtquick {

namespace {

LegacySession refusal(const QString &error)
{
    return {.error = error};
}

/// To Qt, a path into the program's own resources is absolute too.
bool isAbsolute(const QString &path)
{
    return QDir::isAbsolutePath(path) && !path.startsWith(u':');
}

bool isNumberWithin(const QJsonValue &value, double least, double most)
{
    return value.isDouble() && value.toDouble() >= least && value.toDouble() <= most;
}

/// The first thing that is wrong outside the lists' elements; empty when nothing is.
QString frameError(const QJsonObject &legacy)
{
    if (const int version = legacy[u"version"].toInt(); version != 1 && version != 2)
        return u"Unsupported native Mac session version"_s;
    if (const QString folder = legacy[u"mediaFolderPath"].toString(); !folder.isEmpty() && !isAbsolute(folder))
        return u"The session media folder must be absolute"_s;
    for (const QString &list : {u"singers"_s, u"queue"_s, u"history"_s, u"fillerTracks"_s}) {
        if (!legacy[list].isArray())
            return u"Missing session list: "_s + list;
    }
    if (!isNumberWithin(legacy[u"playbackPosition"], 0, std::numeric_limits<double>::max()))
        return u"Invalid saved playback position"_s;
    if (!isNumberWithin(legacy[u"musicVolume"], 0, 1) || !isNumberWithin(legacy[u"fillerVolume"], 0, 1))
        return u"Invalid saved volume"_s;
    return {};
}

/// Converts singers and entries, and keeps the first error.
class Converter
{
public:
    explicit Converter(const QJsonObject &legacy)
        : m_states(legacy[u"singerStates"].toObject())
        , m_mediaFolder(legacy[u"mediaFolderPath"].toString())
        , m_hasRelativePaths(legacy[u"version"].toInt() >= 2)
    {}

    QString error;

    QJsonArray singers(const QJsonArray &legacy)
    {
        QJsonArray converted;
        for (const QJsonValue &value : legacy) {
            QJsonObject singer = value.toObject();
            const int id = singer.value(u"id").toInt();
            if (id < 1 || m_singerIds.contains(id) || singer.value(u"name").toString().trimmed().isEmpty())
                fail(u"Invalid or duplicate singer"_s);
            m_singerIds.insert(id);
            singer[u"state"] = m_states[QString::number(id)].toString(u"Ready"_s);
            converted.append(singer);
        }
        return converted;
    }

    QJsonArray entries(const QJsonArray &legacy, bool sung)
    {
        QJsonArray converted;
        for (const QJsonValue &value : legacy)
            converted.append(convertLegacySessionEntry(value.toObject(), sung));
        return converted;
    }

    /// The singer of a sung song may have left.
    QJsonObject convertLegacySessionEntry(QJsonObject entry, bool sung)
    {
        const int singerId = entry.value(u"singerId").toInt(-1);
        const QString path = entry.take(u"songPath").toString();
        const QJsonValue relative = entry.take(u"songRelativePath");
        if (singerId < 0 || (!sung && !m_singerIds.contains(singerId)) || !isAbsolute(path))
            fail(u"Invalid singer or media reference in session"_s);
        if (m_hasRelativePaths && !relative.isNull() && !relative.isUndefined() && !agree(path, relative.toString()))
            fail(u"Inconsistent relative media path in session"_s);
        entry[u"path"] = path;
        return entry;
    }

    void fail(const QString &why)
    {
        if (error.isEmpty())
            error = why;
    }

private:
    bool agree(const QString &path, const QString &relative) const
    {
        return !relative.isEmpty() && QDir::isRelativePath(relative) && !relative.split(u'/').contains(u".."_s) &&
               !m_mediaFolder.isEmpty() && QDir::cleanPath(path) == QDir::cleanPath(m_mediaFolder + u'/' + relative);
    }

    const QJsonObject m_states;
    const QString m_mediaFolder;
    const bool m_hasRelativePaths;
    QSet<int> m_singerIds;
};

/// In the system's own words.
QString whyUnreadable(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? u"Session file could not be read"_s : file.errorString();
}

} // namespace

LegacySession convertLegacySession(const QJsonObject &legacy)
{
    if (const QString error = frameError(legacy); !error.isEmpty())
        return refusal(error);
    QJsonObject document = legacy;
    document.remove(u"version");
    document[u"schemaVersion"] = 2;
    document[u"mediaFolder"] = legacy[u"mediaFolderPath"].toString();
    document[u"playbackPositionMilliseconds"] = legacy[u"playbackPosition"].toDouble() * 1000;

    Converter convert(legacy);
    document[u"singers"] = convert.singers(legacy[u"singers"].toArray());
    document[u"queue"] = convert.entries(legacy[u"queue"].toArray(), false);
    document[u"history"] = convert.entries(legacy[u"history"].toArray(), true);
    if (const QJsonValue current = legacy[u"current"]; current.isObject())
        document[u"current"] = convert.convertLegacySessionEntry(current.toObject(), false);
    else if (!current.isNull() && !current.isUndefined())
        convert.fail(u"Invalid loaded performance"_s);
    return convert.error.isEmpty() ? LegacySession{.document = document} : refusal(convert.error);
}

LegacySession readLegacySession(const QString &path)
{
    const FileContent content = readWholeFile(QFileInfo(path).canonicalFilePath(), kest_core_max_json_file_bytes());
    if (content.state == FileContent::TooLarge)
        return refusal(u"Session file is too large"_s);
    if (content.state == FileContent::Refused)
        return refusal(u"Session file is not a regular file"_s);
    if (content.state != FileContent::Read)
        return refusal(whyUnreadable(path));
    const QJsonDocument legacy = QJsonDocument::fromJson(content.bytes);
    if (!legacy.isObject())
        return refusal(u"Invalid session JSON"_s);
    const LegacySession session = convertLegacySession(legacy.object());
    if (session.error.isEmpty() && !isValidEventRecoveryDocument(session.document))
        return refusal(u"Invalid session data"_s);
    return session;
}

} // namespace kest::qtquick
