#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Past sessions, behind the owner's password.
class SessionHistory : public Feature
{
public:
    using Feature::Feature;

    bool auditAdminGateVisible() const { return m_auditAdminGateVisible; }
    bool auditAdminVisible() const { return m_auditAdminVisible; }
    bool auditAdminUnlocked() const { return m_auditAdminUnlocked; }
    bool auditAdminPasswordSet() const { return !settings.adminPasswordHash.isEmpty(); }
    QVariantList auditSessionRows() const { return m_auditSessionRows; }
    QString auditSessionSearchText() const { return m_auditSessionSearchText; }
    QString auditSessionDatePreset() const { return m_auditSessionDatePreset; }
    QString auditSessionProfileFilter() const { return m_auditSessionProfileFilter; }
    QString auditSessionFromDate() const { return m_auditSessionFromDate; }
    QString auditSessionToDate() const { return m_auditSessionToDate; }
    int auditSessionMinimumSingers() const { return m_auditSessionMinimumSingers; }
    int auditSessionMinimumSongs() const { return m_auditSessionMinimumSongs; }
    QVariantList auditActionRows() const { return m_auditActionRows; }
    QVariantList auditReportMatchRows() const { return m_auditReportMatchRows; }
    int selectedAuditSessionIndex() const { return m_selectedAuditSessionIndex; }

    void showAuditAdmin();
    void hideAuditAdmin();
    bool unlockAuditAdmin(const QString &password);
    void lockAuditAdmin();
    bool setAuditAdminPassword(const QString &password, const QString &confirmPassword);
    bool clearAuditAdminPassword(const QString &password);
    void selectAuditSession(int index);
    void refreshAuditSessions();
    void setAuditSessionFilters(const QString &searchText, const QString &datePreset, int minimumSingers = 0,
                                int minimumSongs = 0, const QString &profileFilter = {});
    void clearAuditSessionFilters();
    QString auditExportDefaultFolder();
    QString auditExportDefaultName();
    void exportSelectedAuditSessionReport(const QString &folderPath, const QString &fileName, const QString &format);

    /// What stays between nights.
    struct Settings
    {
        QString adminPasswordHash; ///< Of the owner's password; empty without one.
    } settings;

private:
    bool m_auditAdminGateVisible = false;
    bool m_auditAdminVisible = false;
    bool m_auditAdminUnlocked = false;
    QVariantList m_auditSessionRows;
    QString m_auditSessionSearchText;
    QString m_auditSessionDatePreset = QStringLiteral("all");
    QString m_auditSessionProfileFilter = QStringLiteral("all");
    QString m_auditSessionFromDate;
    QString m_auditSessionToDate;
    int m_auditSessionMinimumSingers = 0;
    int m_auditSessionMinimumSongs = 0;
    QVariantList m_auditActionRows;
    QVariantList m_auditReportMatchRows;
    int m_selectedAuditSessionIndex = 0;
};

} // namespace kest::qtquick
