#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Checks that the library's files are there and complete.
class MediaPreflight : public Feature
{
public:
    using Feature::Feature;

    bool mediaPreflightInProgress() const { return m_mediaPreflightInProgress; }
    QString mediaPreflightSummary() const { return m_mediaPreflightSummary; }
    int mediaPreflightIssueCount() const { return m_mediaPreflightIssueCount; }
    QVariantList mediaPreflightIssueRows() const { return m_mediaPreflightIssueRows; }
    bool mediaPreflightIssuesVisible() const { return m_mediaPreflightIssuesVisible; }

    void runMediaPreflight();
    void showMediaPreflightIssues();
    void hideMediaPreflightIssues();
    void revealMediaPreflightIssue(int index);

private:
    bool m_mediaPreflightInProgress = false;
    QString m_mediaPreflightSummary = QStringLiteral("Media files not checked");
    int m_mediaPreflightIssueCount = 0;
    QVariantList m_mediaPreflightIssueRows;
    bool m_mediaPreflightIssuesVisible = false;
};

} // namespace kest::qtquick
