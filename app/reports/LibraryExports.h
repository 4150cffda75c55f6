#pragma once
#include "reports/ExportingFeature.h"

#include <QString>

namespace kest::qtquick {

/// The song list as text, table and print. The library is read in the background, as it is when the job runs.
class LibraryExports : public ExportingFeature
{
public:
    using ExportingFeature::ExportingFeature;

    void exportLibraryText(const QString &path);
    void exportLibraryCsv(const QString &path);
    void exportLibraryPdf(const QString &path, bool twoColumns, bool landscape);

    /// For every save chooser: the name of the file that an export to this path would replace; empty when none is
    /// there.
    QString fileReplacedByExport(const QString &path, const QString &defaultSuffix) const;
};

} // namespace kest::qtquick
