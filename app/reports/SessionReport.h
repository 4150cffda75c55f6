#pragma once
#include <QVariant>

#include <optional>

namespace kest::qtquick {

/// One session of the Session History as a file (docs/formats/reports.md).
struct SessionReport
{
    QVariantMap session;
    QVariantList rows;
};

enum class ReportFormat { Csv, Text, Json, Gcf, Auto, Pdf };
/// Blanks around the word and its letter case do not count.
std::optional<ReportFormat> reportFormatOf(const QString &word);

struct EncodedReport
{
    QByteArray bytes; ///< Empty when it could not be encoded.
    ReportFormat format = ReportFormat::Json;
};
/// For JSON and GCF; `Auto` becomes the shorter of the two.
EncodedReport encodeAuditReportDocument(const SessionReport &report, ReportFormat format);
/// For CSV, text and PDF. GUI thread only.
[[nodiscard]] bool writeAuditReportFile(const QString &path, const SessionReport &report, ReportFormat format);

QString auditReportDefaultName(const QString &sessionName);
/// A name that stays in its folder and that a file system takes, with the format's suffix.
QString auditReportFileName(const QString &typed, const QString &defaultName, ReportFormat format);

} // namespace kest::qtquick
