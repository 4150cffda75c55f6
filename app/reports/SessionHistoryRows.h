#pragma once
#include "base/Literals.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QVariant>

#include <utility>

namespace kest::qtquick {

/// The list of the Session History: one row a session, and the filters that narrow it.

/// The first and the last performance of the event itself: a venue brings those of earlier nights along. Without one
/// that has a time, both are when the event began, or else was put away, or now.
std::pair<QDateTime, QDateTime> auditSessionRange(const QJsonObject &document, const QDateTime &putAway);
QString auditTimestampText(const QDateTime &time);

/// The row of the running event.
QVariantMap auditSessionSummaryRow(const QJsonObject &document, const QString &profileId, const QString &profileName);
/// The row of a stored session, from its row in the listing of the archives.
QVariantMap auditStoredSessionRow(const QVariantMap &archive, int sourceIndex);

struct AuditSessionFilters
{
    QString searchText;
    QString datePreset = u"all"_s;
    QString profile = u"all"_s; ///< Or the id of a DJ profile.
    int minimumSingers = 0;
    int minimumSongs = 0;
};
QString normalizedAuditDatePreset(const QString &preset);
QString normalizedAuditProfileFilter(const QString &profile);
/// The first and the last day; both invalid for "all".
std::pair<QDate, QDate> auditDatePresetRange(const QString &preset, QDate today);
/// The search text must occur in one piece. A profile is also known by its name, since an import gives it a new id.
bool auditSessionRowMatches(const QVariantMap &row, const AuditSessionFilters &filters, const QVariantList &profileRows,
                            QDate today);

} // namespace kest::qtquick
