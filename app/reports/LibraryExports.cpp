#include "reports/LibraryExports.h"

namespace kest::qtquick {

void LibraryExports::exportLibraryText(const QString &) {}

void LibraryExports::exportLibraryCsv(const QString &) {}

void LibraryExports::exportLibraryPdf(const QString &, bool, bool) {}

} // namespace kest::qtquick
