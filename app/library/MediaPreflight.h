#pragma once
#include "operator/Feature.h"

#include <QHash>
#include <QString>
#include <QThreadPool>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

struct PreflightResult
{
    quint64 libraryGeneration = 0; ///< The library that was looked at.
    qint64 checked = 0;
    int issueCount = 0;
    QVariantList issues; ///< The first ones, in library order.
    QHash<int, QString> issueBySongId;
};

/// Looks for the files of every song. Of the songs with an issue, at most so many are kept.
PreflightResult checkMediaForPreflight(kest_core *core, int issueLimit, const std::function<bool()> &stopped);
QString mediaPreflightSummaryText(const PreflightResult &result);

/// Checks that the library's files are there and complete.
class MediaPreflight : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    bool mediaPreflightInProgress() const { return m_inProgress; }
    QString mediaPreflightSummary() const { return m_summary; }
    int mediaPreflightIssueCount() const { return int(m_issueRows.size()); }
    QVariantList mediaPreflightIssueRows() const { return m_issueRows; }
    bool mediaPreflightIssuesVisible() const { return m_issuesVisible; }

    void runMediaPreflight();
    void showMediaPreflightIssues();
    void hideMediaPreflightIssues();
    void revealMediaPreflightIssue(int index);

    /// The word that the library window shows beside a song.
    QString mediaStatusForSong(int songId, const QString &cdgPath) const;
    /// Another library: what was found out no longer holds.
    void resetMediaPreflight();

private:
    void forgetIssues();
    void applyMediaPreflightResult(const PreflightResult &result);

    QThreadPool m_pool;
    bool m_inProgress = false;
    std::weak_ptr<kest_core> m_checkedCore;
    QString m_summary = QStringLiteral("Media files not checked");
    QVariantList m_issueRows;
    QHash<int, QString> m_issueBySongId;
    bool m_issuesVisible = false;
};

} // namespace kest::qtquick
