#pragma once
#include "base/Feature.h"
#include "reports/SessionHistoryLock.h"
#include "reports/SessionHistoryRows.h"

#include <QDir>
#include <QHash>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The running session and the stored ones, behind the owner's password: a list, and the timeline of the selected row.
/// Both are as of the last refresh; they do not follow the night.
class SessionHistory : public Feature
{
public:
    using Feature::Feature;

    // The lock
    bool auditAdminGateVisible() const { return m_gateVisible; }
    bool auditAdminVisible() const { return m_panelVisible; }
    bool auditAdminUnlocked() const { return m_unlocked; }
    bool auditAdminPasswordSet() const { return !settings.adminPasswordHash.isEmpty(); }
    void showAuditAdmin();
    void hideAuditAdmin();
    bool unlockAuditAdmin(const QString &password);
    void lockAuditAdmin();
    /// Another DJ has the desk: a window that is open stays so, and shows nothing. The caller announces `changed`.
    void forgetUnlock();
    bool setAuditAdminPassword(const QString &password, const QString &confirmPassword);
    bool clearAuditAdminPassword(const QString &password);

    // The list
    QVariantList auditSessionRows() const { return m_unlocked ? m_sessionRows : QVariantList(); }
    /// The running session is there at once; the stored ones follow when they are listed.
    void refreshAuditSessions();
    QString auditSessionSearchText() const { return m_filters.searchText; }
    QString auditSessionDatePreset() const { return m_filters.datePreset; }
    QString auditSessionProfileFilter() const { return m_filters.profile; }
    QString auditSessionFromDate() const { return m_filteredDays.first.toString(Qt::ISODate); }
    QString auditSessionToDate() const { return m_filteredDays.second.toString(Qt::ISODate); }
    int auditSessionMinimumSingers() const { return m_filters.minimumSingers; }
    int auditSessionMinimumSongs() const { return m_filters.minimumSongs; }
    void setAuditSessionFilters(const QString &searchText, const QString &datePreset, int minimumSingers = 0,
                                int minimumSongs = 0, const QString &profileFilter = {});
    void clearAuditSessionFilters();

    // The selected session
    int selectedAuditSessionIndex() const { return m_selectedIndex; }
    void selectAuditSession(int index);
    QVariantList auditActionRows() const { return m_unlocked ? m_timelineRows : QVariantList(); }
    /// The numbers of the timeline's rows that the search text marks.
    QVariantList auditReportMatchRows() const { return m_unlocked ? m_matchRows : QVariantList(); }
    QString auditExportDefaultFolder() const;
    QString auditExportDefaultName() const;
    /// The name of the file whose place the report would take; empty when there is none.
    QString fileReplacedByAuditExport(const QString &folderPath, const QString &fileName, const QString &format) const;
    void exportSelectedAuditSessionReport(const QString &folderPath, const QString &fileName, const QString &format);

    // Stored sessions, by their place in the listing of the archives
    /// A new listing begins; what was read before is read again.
    void forgetStoredSessions();
    void storedSessionsListed();
    /// Names the folder as it is now; empty for an index outside the listing.
    QString recoveryArchiveCacheKey(int index) const;
    /// Read once and kept. Empty when the file cannot be read, which is tried again the next time.
    QVariantList loadAuditSessionTimeline(int index);
    /// Reads the timelines of long nights in the background, so that choosing one does not wait. Answers how many.
    int prefetchSessionHistoryTimelines();

    /// What stays between nights.
    struct Settings
    {
        QString adminPasswordHash; ///< Of the owner's password; empty without one.
    } settings;

private:
    AuditAdminState lockState() const;
    QDir exportFolder(const QString &typed) const;
    bool apply(const AuditAdminTransition &transition);

    void followLiveSession();
    void rebuildAuditSessionRows();
    void applyAuditSessionFilters(const QVariantList &sourceRows);
    void clearSessions();
    void buildAuditSessionDetail();
    void applyAuditActionFilter();
    void clearDetail();

    bool m_gateVisible = false;
    bool m_panelVisible = false;
    bool m_unlocked = false;

    AuditSessionFilters m_filters;
    std::pair<QDate, QDate> m_filteredDays; ///< As of the day on which the filters were set.
    QVariantList m_sessionRows;
    struct LiveSession
    {
        int revision = -1; ///< Of the published state, when it was read.
        QVariant row;
        QVariantList timeline;
    } m_live;
    // Of the last listing. They stay while the next one is made, so that the list does not flicker.
    QVariantList m_storedRows;
    QStringList m_storedFolders;

    int m_selectedIndex = 0;
    int m_selectedSourceIndex = 0; ///< 0 is the running session, n the n-th stored one.
    QString m_selectionKey;
    QVariantList m_timelineRows;
    QVariantList m_matchRows;

    QHash<QString, QVariantList> m_timelineCache;
    QHash<QString, QVariantList> m_matchCache;
    LatestJob m_prefetch;
};

} // namespace kest::qtquick
