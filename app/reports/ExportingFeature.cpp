#include "reports/ExportingFeature.h"

#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"

namespace kest::qtquick {

void ExportingFeature::exportReport(const QString &rawPath, const ExportKind &kind, ReportWriter write)
{
    const QString path = exportTargetPath(rawPath, kind.suffix);
    if (path.isEmpty())
        return;
    if (!isExportDestinationAllowed(path, m_features.core.get()))
        return tell(u"Export destination is part of the media library"_s);
    tell(kind.started);
    inBackground<std::optional<int>>(
        [path, write = std::move(write)](const std::atomic_bool &cancelled) { return write(path, cancelled); },
        [this, kind](std::optional<int> rows) {
            tell(rows ? QString(kind.done).replace(u"%1"_s, QString::number(*rows)) : kind.failed);
        },
        [this, kind](const QString &) { tell(kind.failed); });
}

void ExportingFeature::exportLines(const QString &rawPath, const ExportKind &kind, const QStringList &lines)
{
    exportReport(rawPath, kind, [lines](const QString &path, const std::atomic_bool &) {
        return rowsIf(writeReportLines(path, lines), lines.size());
    });
}

void ExportingFeature::exportPdf(const QString &rawPath, const ExportKind &kind, const PdfReport &report)
{
    exportReport(rawPath, kind, [report](const QString &path, const std::atomic_bool &cancelled) {
        return rowsIf(writePdfReport(path, report, cancelled), report.lines.size());
    });
}

} // namespace kest::qtquick
