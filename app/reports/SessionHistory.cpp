#include "reports/SessionHistory.h"

namespace kest::qtquick {

void SessionHistory::showAuditAdmin() {}

void SessionHistory::hideAuditAdmin() {}

bool SessionHistory::unlockAuditAdmin(const QString &)
{
    return {};
}

void SessionHistory::lockAuditAdmin() {}

bool SessionHistory::setAuditAdminPassword(const QString &, const QString &)
{
    return {};
}

bool SessionHistory::clearAuditAdminPassword(const QString &)
{
    return {};
}

void SessionHistory::selectAuditSession(int) {}

void SessionHistory::refreshAuditSessions() {}

void SessionHistory::setAuditSessionFilters(const QString &, const QString &, int, int, const QString &) {}

void SessionHistory::clearAuditSessionFilters() {}

QString SessionHistory::auditExportDefaultFolder()
{
    return {};
}

QString SessionHistory::auditExportDefaultName()
{
    return {};
}

void SessionHistory::exportSelectedAuditSessionReport(const QString &, const QString &, const QString &) {}

} // namespace kest::qtquick
