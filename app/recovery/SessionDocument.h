#pragma once
#include "base/Features.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QStringList>

namespace kest::qtquick {

/// The running event as the window shows it: "singers", "queue", "history" and "current". The session history treats it
/// like a stored one; it is never saved.
QJsonObject sessionDocument(const Features &features);

/// What was sung in a stored event: its history, and the loaded song once that had ended.
QJsonArray performancesOf(const QJsonObject &document);
/// The performance was aborted, stopped or cancelled.
bool auditPerformanceStopped(const QJsonObject &entry);
int countFailedPerformances(const QJsonArray &history);
/// Orders performances by their time, those without one last.
bool wasPlayedBefore(const QJsonObject &a, const QJsonObject &b);
/// Adds the entry's singer, title and artist.
void appendEntrySearchWords(QStringList &words, const QJsonObject &entry);
/// All names by which a search finds the session.
QString sessionSearchIndex(const QJsonObject &document, const QString &profileName);

} // namespace kest::qtquick
