// The selected session as a report file. It is written within the call, and replaces a file of its name: the window
// asks before.
#include "base/Feedback.h"
#include "platform/LocalPaths.h"
#include "reports/ReportFiles.h"
#include "reports/SessionHistory.h"
#include "reports/SessionReport.h"

#include <QDir>
#include <QStandardPaths>

namespace kest::qtquick {

QString SessionHistory::auditExportDefaultFolder() const
{
    for (const auto place : {QStandardPaths::HomeLocation, QStandardPaths::DocumentsLocation}) {
        if (const QString folder = QStandardPaths::writableLocation(place); !folder.isEmpty())
            return folder;
    }
    return QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
}

QString SessionHistory::auditExportDefaultName() const
{
    return auditReportDefaultName(m_sessionRows.value(m_selectedIndex).toMap().value(u"name"_s).toString());
}

QDir SessionHistory::exportFolder(const QString &typed) const
{
    const QString folder = localPathFromUrlText(typed);
    return QDir(folder.isEmpty() ? auditExportDefaultFolder() : folder);
}

QString SessionHistory::fileReplacedByAuditExport(const QString &folderPath, const QString &fileName,
                                                  const QString &format) const
{
    const std::optional<ReportFormat> asked = reportFormatOf(format);
    if (!asked)
        return {};
    QList<ReportFormat> possible{*asked};
    if (asked == ReportFormat::Auto)
        possible = {ReportFormat::Json, ReportFormat::Gcf};
    for (const ReportFormat one : std::as_const(possible)) {
        const QString name = auditReportFileName(fileName, auditExportDefaultName(), one);
        if (exportFolder(folderPath).exists(name))
            return name;
    }
    return {};
}

void SessionHistory::exportSelectedAuditSessionReport(const QString &folderPath, const QString &fileName,
                                                      const QString &format)
{
    if (!m_unlocked || m_timelineRows.isEmpty())
        return tell(u"No Session History report to export"_s);
    const std::optional<ReportFormat> asked = reportFormatOf(format);
    if (!asked)
        return tell(u"Unsupported Session History export format"_s);

    const SessionReport report{m_sessionRows.value(m_selectedIndex).toMap(), m_timelineRows};
    std::optional<EncodedReport> encoded;
    if (asked == ReportFormat::Json || asked == ReportFormat::Gcf || asked == ReportFormat::Auto)
        encoded = encodeAuditReportDocument(report, *asked);
    if (encoded && encoded->bytes.isEmpty())
        return tell(u"Session History report could not be encoded"_s);

    const QDir folder = exportFolder(folderPath);
    if (!QDir().mkpath(folder.absolutePath()))
        return tell(u"Session History export folder unavailable"_s);

    const QString name = auditReportFileName(fileName, auditExportDefaultName(), encoded ? encoded->format : *asked);
    const QString path = folder.absoluteFilePath(name);
    if (!isExportDestinationAllowed(path, m_features.core.get()) ||
        !(encoded ? writeReportBytes(path, encoded->bytes) : writeAuditReportFile(path, report, *asked)))
        return tell(u"Session History export failed"_s);
    m_features.feedback->showToast(u"%1 exported to %2"_s.arg(name, QDir::toNativeSeparators(folder.absolutePath())));
    tell(u"Session History exported: %1"_s.arg(name));
}

} // namespace kest::qtquick
