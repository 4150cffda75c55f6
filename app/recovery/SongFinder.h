#pragma once
#include "kest_core.h"

#include <QHash>
#include <QJsonObject>

class QFileInfo;

namespace kest::qtquick {

/// Finds the song that a saved entry means. Paths change when a drive is plugged in elsewhere, so the file name is the
/// second way; both are look-ups, because a night holds thousands of entries and a library a hundred thousand songs.
class SongFinder
{
public:
    /// Which files from outside the library join it. An entry that may be a stranger's brings only media.
    enum class Adding { Nothing, AnyFile, MediaOnly };

    SongFinder(kest_core *core, Adding adding) : m_core(core), m_adding(adding) {}

    /// The song's id in the event, 0 when there is none.
    int find(const QJsonObject &entry);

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
    QHash<QString, QList<Candidate>> m_byFileName; ///< In library order; filled when it is first needed.
};

} // namespace kest::qtquick
