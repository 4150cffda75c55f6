#pragma once
#include <QDateTime>
#include <QJsonObject>
#include <QVariant>

#include <optional>

namespace kest::qtquick {

/// What happened in one session, a sentence a row. Any thread may ask.

/// A time of a session document, without its fraction; nothing when none was recorded.
std::optional<qint64> recordedTime(const QJsonValue &time);
/// Seconds since 1970 as a local time; invalid for what `recordedTime` refuses.
QDateTime recordedSeconds(const QJsonValue &time);
QString auditSongText(const QJsonObject &entry);
/// As "m:ss"; empty when the performance has no duration.
QString historyDurationText(const QJsonObject &entry);

/// The singers, the loaded song, the queue, then the performances by their time. A session in which nothing happened
/// says so in one row, at the fallback time.
QVariantList buildAuditTimelineRows(const QJsonObject &document, bool live, const QDateTime &fallbackTime);
/// The timeline of the session stored in a folder; empty when its file cannot be read.
QVariantList readStoredSessionTimeline(const QString &folder);
/// The only row of a stored session that did not validate.
QVariantMap auditIssueRow(const QString &detail);

QString normalizedAuditSearchText(const QString &text);
/// The numbers of the rows that hold any word of the search.
QVariantList auditReportMatchIndexes(const QVariantList &rows, const QString &searchText);

/// A JSON value for display. Arrays and null show as an empty object.
QString jsonValueText(const QJsonValue &value);

} // namespace kest::qtquick
