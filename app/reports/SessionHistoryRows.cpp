#include "reports/SessionHistoryRows.h"

#include "base/FoldedText.h"
#include "base/Literals.h"
#include "recovery/SessionDocument.h"
#include "reports/SessionHistoryTimeline.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString unknown = u"—"_s;
const QString everything = u"all"_s;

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
    return {{u"sessionDate"_s, start.date().toString(Qt::ISODate)},
            {u"sessionStart"_s, auditTimestampText(start)},
            {u"sessionEnd"_s, auditTimestampText(end)}};
}

QVariantMap countFields(int singers, int queued, int recorded, int failed)
{
    const int performed = std::max(recorded - failed, 0);
    const QString summary =
        u"%1 singers, %2 queued, %3 performed, %4 failed"_s.arg(singers).arg(queued).arg(performed).arg(failed);
    return {{u"summary"_s, summary},        {u"singerCount"_s, singers},      {u"pendingCount"_s, queued},
            {u"recordedCount"_s, recorded}, {u"performedCount"_s, performed}, {u"failedCount"_s, failed}};
}

QVariantMap unknownCountFields()
{
    QVariantMap fields = countFields(0, 0, 0, 0);
    std::fill(fields.begin(), fields.end(), unknown);
    fields[u"summary"_s] = u"Needs attention"_s;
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
    return foldedText(texts.join(u' ')).contains(search);
}

} // namespace

std::pair<QDateTime, QDateTime> auditSessionRange(const QJsonObject &document, const QDateTime &putAway)
{
    const QDateTime began = QDateTime::fromString(document[u"sessionStartedAt"].toString(), Qt::ISODateWithMs);
    const qint64 since = began.isValid() ? began.toSecsSinceEpoch() : 0;
    qint64 first = -1, last = -1;
    for (const QJsonValue &entry : performancesOf(document)) {
        if (const std::optional<qint64> time = recordedTime(entry[u"playedAt"]); time && *time >= since) {
            first = first < 0 ? *time : std::min(first, *time);
            last = std::max(last, *time);
        }
    }
    if (first >= 0)
        return {QDateTime::fromSecsSinceEpoch(first), QDateTime::fromSecsSinceEpoch(last)};
    const QDateTime time = began.isValid() ? began : putAway.isValid() ? putAway : QDateTime::currentDateTime();
    return {time, time};
}

QString auditTimestampText(const QDateTime &time)
{
    return time.isValid() ? time.toString(u"yyyy-MM-dd h:mm AP"_s) : unknown;
}

QVariantMap auditSessionSummaryRow(const QJsonObject &document, const QString &profileId, const QString &profileName)
{
    const QJsonArray history = document[u"history"].toArray();
    const QJsonObject current = document[u"current"].toObject();
    const auto [start, end] = auditSessionRange(document, {});
    const QString detail = current.isEmpty()
                               ? u"Snapshot-only · no current song loaded"_s
                               : u"Snapshot-only · loaded: %1"_s.arg(current[u"title"].toString(u"Untitled"_s));
    QVariantMap row{
        {u"name"_s, auditTimestampText(start)},
        {u"date"_s, u"Live"_s},
        {u"profileId"_s, profileId.isEmpty() ? u"default"_s : profileId},
        {u"profileName"_s, profileName},
        {u"detail"_s, detail},
        {u"live"_s, true},
        {u"sourceIndex"_s, 0},
        {u"searchIndex"_s, sessionSearchIndex(document, profileName)},
    };
    row.insert(rangeFields(start, end));
    row.insert(countFields(int(document[u"singers"].toArray().size()), int(document[u"queue"].toArray().size()),
                           int(history.size()), countFailedPerformances(history)));
    return row;
}

QVariantMap auditStoredSessionRow(const QVariantMap &archive, int sourceIndex)
{
    const bool valid = archive[u"valid"_s].toBool();
    QVariantMap row{
        {u"name"_s, text(archive, "date")},
        {u"date"_s, text(archive, "source")},
        {u"profileId"_s, text(archive, "profileId", u"default"_s)},
        {u"profileName"_s, text(archive, "profileName", u"Default"_s)},
        {u"detail"_s, u"%1 · %2"_s.arg(text(archive, "coverage"), text(archive, "preview"))},
        {u"live"_s, false},
        {u"valid"_s, valid},
        {u"sourceIndex"_s, sourceIndex},
        {u"searchIndex"_s, text(archive, "searchIndex")},
    };
    const QDateTime start = archive[u"startedAt"_s].toDateTime();
    row.insert(rangeFields(start, archive[u"endedAt"_s].toDateTime()));
    if (!start.isValid())
        row[u"sessionDate"_s] = text(archive, "sessionDate");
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
        !mentions(row, foldedText(filters.searchText).trimmed()))
        return false;
    const auto [first, last] = auditDatePresetRange(filters.datePreset, today);
    if (!first.isValid())
        return true;
    const QDate day = QDate::fromString(text(row, "sessionDate"), Qt::ISODate);
    return day.isValid() && day >= first && day <= last;
}

} // namespace kest::qtquick
