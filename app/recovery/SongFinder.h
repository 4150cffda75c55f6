#pragma once
#include "kest_core.h"

#include <QHash>
#include <QJsonObject>
#include <QStringList>

#include <functional>

class QFileInfo;

namespace kest::qtquick {

/// Finds the song that a saved entry means. Paths change when a drive is plugged in elsewhere, so the file name is the
/// second way; both are look-ups, because a night holds thousands of entries and a library a hundred thousand songs.
/// A song from outside the library joins it; one whose file is gone joins the queue alone: a guest's stick may come
/// back.
class SongFinder
{
public:
    /// An entry that may be a stranger's brings only media.
    enum class Adding { AnyFile, MediaOnly };

    /// Whether a song's file can be read.
    using Look = std::function<bool(const QString &path)>;

    SongFinder(kest_core *core, Adding adding, Look isThere = canBeRead)
        : m_core(core)
        , m_adding(adding)
        , m_isThere(std::move(isThere))
    {}

    static bool canBeRead(const QString &path);

    /// Adds a song without looking for its file.
    static int addAbsent(kest_core *core, const QJsonObject &entry);

    /// The song's id in the event; 0 when the entry names no file that could be a song.
    int find(const QJsonObject &entry);
    /// The files that were gone.
    const QStringList &absentFiles() const { return m_absentFiles; }

private:
    struct Candidate
    {
        int id;
        QString provider;
    };

    int findByFileName(const QString &fileName, const QJsonValue &provider);
    int add(const QFileInfo &file, const QJsonObject &entry);
    void note(const QString &path, const Candidate &song);

    kest_core *m_core;
    Adding m_adding;
    Look m_isThere;
    QStringList m_absentFiles;
    QHash<QString, QList<Candidate>> m_byFileName; ///< In library order; filled when it is first needed.
};

} // namespace kest::qtquick
