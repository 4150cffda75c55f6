#pragma once
#include "base/Feature.h"
#include "library/RowListModel.h"

#include <QHash>
#include <QString>
#include <QThreadPool>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

struct PreflightResult
{
    qint64 checked = 0;
    int issueCount = 0;
    QStringList issuePaths;            ///< The media files of `issues`.
    QVariantList issues;               ///< The first ones, in library order.
    QHash<int, QString> issueBySongId; ///< All of them.
};

/// Looks for the files of every song. Of the songs with an issue, at most so many get a row.
PreflightResult checkMediaForPreflight(kest_core *core, int issueLimit, const std::function<bool()> &stopped);
QString mediaPreflightSummaryText(const PreflightResult &result);

/// Checks that the library's files are there and complete.
class MediaPreflight : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    bool mediaPreflightInProgress() const { return m_abandoned != nullptr; }
    QString mediaPreflightSummary() const { return m_summary; }
    int mediaPreflightIssueCount() const { return int(m_result.issues.size()); }
    QVariantList mediaPreflightIssueRows() const { return m_result.issues; }
    QObject *issueModel() { return &m_issueModel; }
    bool mediaPreflightIssuesVisible() const { return m_issuesVisible; }

    void runMediaPreflight();
    /// The same on the next turn of the event loop, unless a check is under way by then.
    void runSoon();
    void showMediaPreflightIssues();
    void hideMediaPreflightIssues();
    void revealMediaPreflightIssue(int index);

    /// The word that the library window shows beside a song.
    QString mediaStatusForSong(int songId, const QString &cdgPath) const;
    /// Another library: what was found out no longer holds, and a check that is under way begins again.
    void resetMediaPreflight();

private:
    void startCheck();
    void applyMediaPreflightResult(PreflightResult result);
    void keep(PreflightResult result);
    void discard(PreflightResult result);

    QThreadPool m_pool; ///< Its own, because a check of a large library would hold a lane for minutes.
    KestMediaWorkQueue::CancelFlag m_abandoned; ///< Of the check that is under way.
    QString m_summary = u"Media files not checked"_s;
    PreflightResult m_result;
    RowListModel m_issueModel;
    bool m_checked = false;
    bool m_issuesVisible = false;
};

} // namespace kest::qtquick
