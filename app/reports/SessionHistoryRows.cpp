#include "reports/SessionHistoryRows.h"

#include "recovery/SessionDocument.h"
#include "reports/SessionHistoryTimeline.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString unknown = QStringLiteral("—");
const QString everything = QStringLiteral("all");

QString text(const QVariantMap &row, const char *key, const QString &fallback = {})
{
    return row.value(QLatin1StringView(key), fallback).toString();
}

int number(const QVariantMap &row, const char *key)
{
    return row.value(QLatin1StringView(key)).toInt();
}

QVariantMap rangeFields(const QDateTime &start, const QDateTime &end)
{
    return {{QStringLiteral("sessionDate"), start.date().toString(Qt::ISODate)},
            {QStringLiteral("sessionStart"), auditTimestampText(start)},
            {QStringLiteral("sessionEnd"), auditTimestampText(end)}};
}

QVariantMap countFields(int singers, int queued, int recorded, int failed)
{
    const int performed = std::max(recorded - failed, 0);
    const QString summary = QStringLiteral("%1 singers, %2 queued, %3 performed, %4 failed")
                                .arg(singers)
                                .arg(queued)
                                .arg(performed)
                                .arg(failed);
    return {{QStringLiteral("summary"), summary},          {QStringLiteral("singerCount"), singers},
            {QStringLiteral("pendingCount"), queued},      {QStringLiteral("recordedCount"), recorded},
            {QStringLiteral("performedCount"), performed}, {QStringLiteral("failedCount"), failed}};
}

QVariantMap unknownCountFields()
{
    QVariantMap fields = countFields(0, 0, 0, 0);
    std::fill(fields.begin(), fields.end(), unknown);
    fields[QStringLiteral("summary")] = QStringLiteral("Needs attention");
    return fields;
}

bool isOfProfile(const QVariantMap &row, const QString &profile, const QVariantList &profileRows)
{
    if (profile == everything || text(row, "profileId") == profile)
        return true;
    const auto known = std::ranges::find_if(
        profileRows, [&](const QVariant &candidate) { return text(candidate.toMap(), "id") == profile; });
    const QString name = known == profileRows.end() ? QString() : text(known->toMap(), "name");
    return !name.isEmpty() && name.compare(text(row, "profileName"), Qt::CaseInsensitive) == 0;
}

bool mentions(const QVariantMap &row, const QString &search)
{
    if (search.isEmpty())
        return true;
    const QStringList texts{text(row, "name"), text(row, "summary"), text(row, "detail"), text(row, "date"),
                            text(row, "searchIndex")};
    return texts.join(u' ').contains(search, Qt::CaseInsensitive);
}

} // namespace

std::pair<QDateTime, QDateTime> auditSessionRange(const QJsonArray &history, const QDateTime &fallback)
{
    qint64 first = -1, last = -1;
    for (const QJsonValue &entry : history) {
        if (const std::optional<qint64> time = recordedTime(entry[u"playedAt"])) {
            first = first < 0 ? *time : std::min(first, *time);
            last = std::max(last, *time);
        }
    }
    if (first >= 0)
        return {QDateTime::fromSecsSinceEpoch(first), QDateTime::fromSecsSinceEpoch(last)};
    const QDateTime time = fallback.isValid() ? fallback : QDateTime::currentDateTime();
    return {time, time};
}

QString auditTimestampText(const QDateTime &time)
{
    return time.isValid() ? time.toString(QStringLiteral("yyyy-MM-dd h:mm AP")) : unknown;
}

QVariantMap auditSessionSummaryRow(const QJsonObject &document, const QString &profileId, const QString &profileName)
{
    const QJsonArray history = document[u"history"].toArray();
    const QJsonObject current = document[u"current"].toObject();
    const auto [start, end] = auditSessionRange(history, {});
    const QString detail =
        current.isEmpty()
            ? QStringLiteral("Snapshot-only · no current song loaded")
            : QStringLiteral("Snapshot-only · loaded: %1").arg(current[u"title"].toString(QStringLiteral("Untitled")));
    QVariantMap row{
        {QStringLiteral("name"), auditTimestampText(start)},
        {QStringLiteral("date"), QStringLiteral("Live")},
        {QStringLiteral("profileId"), profileId.isEmpty() ? QStringLiteral("default") : profileId},
        {QStringLiteral("profileName"), profileName},
        {QStringLiteral("detail"), detail},
        {QStringLiteral("live"), true},
        {QStringLiteral("sourceIndex"), 0},
        {QStringLiteral("searchIndex"), sessionSearchIndex(document, profileName)},
    };
    row.insert(rangeFields(start, end));
    row.insert(countFields(int(document[u"singers"].toArray().size()), int(document[u"queue"].toArray().size()),
                           int(history.size()), countFailedPerformances(history)));
    return row;
}

QVariantMap auditStoredSessionRow(const QVariantMap &archive, int sourceIndex)
{
    const bool valid = archive[QStringLiteral("valid")].toBool();
    QVariantMap row{
        {QStringLiteral("name"), text(archive, "date")},
        {QStringLiteral("date"), text(archive, "source")},
        {QStringLiteral("profileId"), text(archive, "profileId", QStringLiteral("default"))},
        {QStringLiteral("profileName"), text(archive, "profileName", QStringLiteral("Default"))},
        {QStringLiteral("detail"), QStringLiteral("%1 · %2").arg(text(archive, "coverage"), text(archive, "preview"))},
        {QStringLiteral("live"), false},
        {QStringLiteral("valid"), valid},
        {QStringLiteral("sourceIndex"), sourceIndex},
        {QStringLiteral("searchIndex"), text(archive, "searchIndex")},
    };
    const QDateTime start = archive[QStringLiteral("startedAt")].toDateTime();
    row.insert(rangeFields(start, archive[QStringLiteral("endedAt")].toDateTime()));
    if (!start.isValid())
        row[QStringLiteral("sessionDate")] = text(archive, "sessionDate");
    row.insert(valid ? countFields(number(archive, "singers"), number(archive, "queue"), number(archive, "history"),
                                   number(archive, "failed"))
                     : unknownCountFields());
    return row;
}

QString normalizedAuditDatePreset(const QString &preset)
{
    return auditDatePresetRange(preset, QDate::currentDate()).first.isValid() ? preset : everything;
}

QString normalizedAuditProfileFilter(const QString &profile)
{
    const QString id = profile.trimmed();
    return id.isEmpty() ? everything : id;
}

std::pair<QDate, QDate> auditDatePresetRange(const QString &preset, QDate today)
{
    if (preset == u"today")
        return {today, today};
    if (preset == u"yesterday")
        return {today.addDays(-1), today.addDays(-1)};
    if (preset == u"pastWeek")
        return {today.addDays(-6), today};
    if (preset == u"thisMonth")
        return {QDate(today.year(), today.month(), 1), today};
    if (preset == u"thisYear")
        return {QDate(today.year(), 1, 1), today};
    return {};
}

bool auditSessionRowMatches(const QVariantMap &row, const AuditSessionFilters &filters, const QVariantList &profileRows,
                            QDate today)
{
    if (!isOfProfile(row, normalizedAuditProfileFilter(filters.profile), profileRows) ||
        number(row, "singerCount") < filters.minimumSingers || number(row, "recordedCount") < filters.minimumSongs ||
        !mentions(row, filters.searchText.trimmed()))
        return false;
    const auto [first, last] = auditDatePresetRange(filters.datePreset, today);
    if (!first.isValid())
        return true;
    const QDate day = QDate::fromString(text(row, "sessionDate"), Qt::ISODate);
    return day.isValid() && day >= first && day <= last;
}

} // namespace kest::qtquick
