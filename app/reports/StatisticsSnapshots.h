#pragma once
#include <QByteArray>
#include <QJsonObject>
#include <QList>
#include <QString>
#include <QVariant>

#include <mutex>
#include <optional>

namespace kest::qtquick {

/// A statistics document, frozen. It is held as text: parsed, its calendar would take several times the memory, and
/// there are hundreds of them.
struct StatisticsSnapshot
{
    static StatisticsSnapshot of(const QJsonObject &document);

    QByteArray json;
    QString createdAt;
    QString month; ///< "yyyy-MM", or "unknown".
    int historyCount = 0;
    double lastPlayedAt = 0;
    QVariantMap row;
};
using StatisticsSnapshotList = QList<StatisticsSnapshot>; ///< Oldest first.

void keepNewestSnapshots(StatisticsSnapshotList &snapshots, int limit);
/// Newest first.
QVariantList buildStatisticsSnapshotRows(const StatisticsSnapshotList &snapshots);

/// One file a month (docs/formats/statistics.md). What cannot be understood is passed over.
StatisticsSnapshotList readStatisticsSnapshots(const QString &folder, int limit);
/// Afterwards the folder holds these snapshots and no others.
bool writeStatisticsSnapshots(const QString &folder, const StatisticsSnapshotList &snapshots);

/// Keeps the writers of the folder in order: whichever thread writes, and however late, it writes what was wanted last.
class StatisticsWriter
{
public:
    explicit StatisticsWriter(const QString &folder) : m_folder(folder) {}

    /// Does not wait.
    void want(const StatisticsSnapshotList &snapshots);
    /// Deletes the files at once and does not wait either: after a write that is under way, another one is due.
    /// False when a file stays.
    [[nodiscard]] bool clear();
    /// Waits for a running write, then writes what is still wanted. False when the last write failed. Files that cannot
    /// be understood are set aside first.
    bool write();

private:
    const QString m_folder;

    std::mutex m_wantedMutex;
    std::optional<StatisticsSnapshotList> m_wanted;

    std::mutex m_writeMutex;
    bool m_folderChecked = false;
    bool m_stored = true;
};

} // namespace kest::qtquick
