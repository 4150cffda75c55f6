#pragma once
#include "base/Feature.h"

#include <QString>

namespace kest::qtquick {

/// The song list as text, table and print.
class LibraryExports : public Feature
{
public:
    using Feature::Feature;

    void exportLibraryText(const QString &path);
    void exportLibraryCsv(const QString &path);
    void exportLibraryPdf(const QString &path, bool twoColumns, bool landscape);
};

} // namespace kest::qtquick
