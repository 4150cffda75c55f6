#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

struct PdfReport;

/// A feature that writes reports. They differ in their data and their words; the way to the file is one.
class ExportingFeature : public Feature
{
public:
    using Feature::Feature;

protected:
    struct ExportKind
    {
        QString suffix; ///< For a name that has none.
        QString started;
        QString done; ///< "%1" stands for the number of rows.
        QString failed;
    };
    /// Runs in the background and carries its data. Answers the number of rows, or nothing when no file was written.
    using ReportWriter = std::function<std::optional<int>(const QString &path, const std::atomic_bool &cancelled)>;

    /// A blank path does nothing, and a file of the library is refused.
    void exportReport(const QString &rawPath, const ExportKind &kind, ReportWriter write);
    void exportLines(const QString &rawPath, const ExportKind &kind, const QStringList &lines);
    void exportPdf(const QString &rawPath, const ExportKind &kind, const PdfReport &report);

    static std::optional<int> rowsIf(bool written, qsizetype rows)
    {
        return written ? std::optional(int(rows)) : std::nullopt;
    }
};

} // namespace kest::qtquick
