#include "reports/StatisticsSnapshots.h"

#include "base/Literals.h"
#include "base/StructuredText.h"
#include "platform/DamagedFiles.h"

#include <QDateTime>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QLocale>
#include <QMap>
#include <QSet>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumMonthBytes = 16 << 20;

QDateTime creationTime(const QJsonObject &document)
{
    return QDateTime::fromString(document[u"createdAt"].toString(), Qt::ISODateWithMs);
}

/// The most recently modified first.
QFileInfoList monthFiles(const QDir &folder)
{
    return folder.entryInfoList({u"*.json"_s, u"*.gcf"_s}, QDir::Files | QDir::NoSymLinks, QDir::Time);
}

/// The content tells the form, not the suffix. Nothing for one that cannot be understood.
std::optional<QJsonArray> parseMonth(QByteArray text)
{
    if (QByteArrayView(text).trimmed().startsWith("GCF"))
        text = convertedDocument(text, KEST_VELT_FORMAT_JSON);
    if (text.size() > maximumMonthBytes)
        return std::nullopt;
    const QJsonObject month = QJsonDocument::fromJson(text).object();
    const bool understood = month[u"version"].toInt() == 1 && month[u"snapshots"].isArray();
    return understood ? std::optional(month[u"snapshots"].toArray()) : std::nullopt;
}

FileContent::State readMonth(const QString &path, std::optional<QJsonArray> &month)
{
    return readOrSetAside(path, maximumMonthBytes,
                          [&month](const QByteArray &text) { return (month = parseMonth(text)).has_value(); });
}

/// A busy month takes more snapshots than a file holds. Its oldest give way; empty when not even the newest fits.
QByteArray monthDocument(const QString &month, const QByteArrayList &snapshots)
{
    const QByteArray head = R"({"month":")" + month.toUtf8() + R"(","snapshots":[)", tail = R"(],"version":1})";
    qsizetype size = head.size() + tail.size() - 1, first = snapshots.size();
    while (first > 0 && (size += snapshots[first - 1].size() + 1) <= maximumMonthBytes)
        --first;
    return first == snapshots.size() ? QByteArray() : head + snapshots.mid(first).join(',') + tail;
}

/// The name of the file; empty when it could not be stored.
QString writeMonth(QDir folder, const QString &month, const QByteArrayList &snapshots)
{
    const QByteArray text = convertedDocument(monthDocument(month, snapshots), KEST_VELT_FORMAT_AUTO);
    QString name = month + u".json"_s, other = month + u".gcf"_s;
    if (text.startsWith("GCF"))
        name.swap(other);
    const bool stored = !text.isEmpty() && replaceWholeFile(folder.filePath(name), text) &&
                        (!folder.exists(other) || folder.remove(other));
    return stored ? name : QString();
}

/// A damaged file, or one of a later version, would be overwritten or deleted by the next save.
bool setUnknownFilesAside(const QString &folder)
{
    return std::ranges::all_of(monthFiles(folder), [](const QFileInfo &file) {
        std::optional<QJsonArray> month;
        return readMonth(file.filePath(), month) == FileContent::Missing || month ||
               !setFileAside(file.filePath()).isEmpty();
    });
}

} // namespace

StatisticsSnapshot StatisticsSnapshot::of(const QJsonObject &document)
{
    const QDateTime created = creationTime(document);
    StatisticsSnapshot snapshot;
    snapshot.json = QJsonDocument(document).toJson(QJsonDocument::Compact);
    snapshot.json.squeeze();
    snapshot.createdAt = document[u"createdAt"].toString();
    snapshot.month = created.isValid() ? created.toString(u"yyyy-MM") : u"unknown"_s;
    snapshot.historyCount = document[u"historyCount"].toInt();
    snapshot.lastPlayedAt = document[u"lastPlayedAt"].toDouble();
    snapshot.row = {{u"created"_s, created.isValid() ? QLocale().toString(created.toLocalTime(), QLocale::ShortFormat)
                                                     : u"Unknown"_s},
                    {u"plays"_s, snapshot.historyCount},
                    {u"singers"_s, document[u"uniqueSingers"].toInt()},
                    {u"songs"_s, document[u"uniqueSongs"].toInt()},
                    {u"artists"_s, document[u"uniqueArtists"].toInt()}};
    return snapshot;
}

void keepNewestSnapshots(StatisticsSnapshotList &snapshots, int limit)
{
    snapshots.remove(0, std::max<qsizetype>(0, snapshots.size() - std::max(0, limit)));
}

QVariantList buildStatisticsSnapshotRows(const StatisticsSnapshotList &snapshots)
{
    QVariantList rows;
    rows.reserve(snapshots.size());
    for (auto snapshot = snapshots.crbegin(); snapshot != snapshots.crend(); ++snapshot)
        rows.append(snapshot->row);
    return rows;
}

StatisticsSnapshotList readStatisticsSnapshots(const QString &folder, int limit)
{
    StatisticsSnapshotList snapshots;
    QSet<QString> months;
    for (const QFileInfo &file : monthFiles(folder)) {
        if (months.contains(file.completeBaseName()))
            continue;
        std::optional<QJsonArray> month;
        if (readMonth(file.filePath(), month) != FileContent::Read)
            continue;
        months.insert(file.completeBaseName());
        const qsizetype before = snapshots.size();
        for (const QJsonValue value : std::as_const(*month)) {
            const QJsonObject document = value.toObject();
            if (document[u"historyCount"].toInt(-1) >= 0 && creationTime(document).isValid())
                snapshots.append(StatisticsSnapshot::of(document));
        }
        if (snapshots.size() - before < month->size())
            copyFileAside(file.filePath());
    }
    std::stable_sort(snapshots.begin(), snapshots.end(),
                     [](const auto &a, const auto &b) { return a.createdAt < b.createdAt; });
    keepNewestSnapshots(snapshots, limit);
    return snapshots;
}

bool writeStatisticsSnapshots(const QString &folder, const StatisticsSnapshotList &snapshots)
{
    if (!QDir().mkpath(folder))
        return false;
    QMap<QString, QByteArrayList> months;
    for (const StatisticsSnapshot &snapshot : snapshots)
        months[snapshot.month].append(snapshot.json);
    QStringList stored;
    for (const auto &[month, texts] : months.asKeyValueRange()) {
        stored.append(writeMonth(folder, month, texts));
        if (stored.last().isEmpty())
            return false;
    }
    return std::ranges::all_of(monthFiles(folder), [&stored](const QFileInfo &file) {
        return stored.contains(file.fileName()) || QFile::remove(file.filePath());
    });
}

void StatisticsWriter::want(const StatisticsSnapshotList &snapshots)
{
    const std::lock_guard lock(m_wantedMutex);
    m_wanted = snapshots;
}

bool StatisticsWriter::clear()
{
    want({});
    bool cleared = true;
    for (const QFileInfo &file : monthFiles(m_folder))
        cleared &= QFile::remove(file.filePath()) || !QFile::exists(file.filePath());
    return cleared;
}

bool StatisticsWriter::write()
{
    const std::lock_guard turn(m_writeMutex);
    std::unique_lock lock(m_wantedMutex);
    const std::optional<StatisticsSnapshotList> snapshots = std::exchange(m_wanted, std::nullopt);
    lock.unlock();
    if (snapshots) {
        m_folderChecked = m_folderChecked || setUnknownFilesAside(m_folder);
        m_stored = m_folderChecked && writeStatisticsSnapshots(m_folder, *snapshots);
    }
    return m_stored;
}

} // namespace kest::qtquick
