#include "library/LibraryPages.h"

namespace kest::qtquick {

void LibraryPages::setLibraryPageSize(int value)
{
    change(settings.libraryPageSize, value, &OperatorSignals::changed);
}

void LibraryPages::showLibraryDialog() {}

void LibraryPages::hideLibraryDialog() {}

void LibraryPages::searchLibraryPage(const QString &, bool) {}

void LibraryPages::goToLibraryPage(int) {}

void LibraryPages::queueLibraryResult(int, int) {}

void LibraryPages::queueLibraryResults(const QVariantList &, int) {}

void LibraryPages::playLibraryResultNow(int, int) {}

void LibraryPages::copyLibraryResultText(int) {}

void LibraryPages::copyLibraryResultPath(int) {}

void LibraryPages::revealLibraryResult(int) {}

void LibraryPages::libraryGrew() {}

} // namespace kest::qtquick
