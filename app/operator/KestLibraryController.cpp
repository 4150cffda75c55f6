#include "operator/KestLibraryController.h"

#include "appearance/Appearance.h"
#include "base/Literals.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"
#include "reports/LibraryExports.h"
#include "rotation/SongQueueing.h"

#include "kest_providers.h"

namespace kest::qtquick {

namespace {

QVariantMap providerOption(const QString &code, const QString &label)
{
    return {{u"code"_s, code}, {u"label"_s, label}};
}

} // namespace

KestLibraryController::KestLibraryController(Features &features, OperatorSignals &notify)
    : QObject(&notify)
    , m_features(features)
{
    connect(&notify, &OperatorSignals::changed, this, &KestLibraryController::changed);
}

QVariantList KestLibraryController::providerOptions() const
{
    QVariantList options{providerOption({}, u"All providers"_s), providerOption(u"?"_s, u"Unknown provider"_s)};
    for (const core::KaraokeProvider &provider : core::karaokeProviders()) {
        const QString code = QString::fromLatin1(provider.code);
        options.append(providerOption(code, u"[%1] %2"_s.arg(code, QString::fromLatin1(provider.name))));
    }
    return options;
}

// clang-format off
void KestLibraryController::setProviderFilter(const QString &code, const QString &query) { m_features.songSearch->setSongSearchProviderFilter(code, query); }
void KestLibraryController::showDialog() { m_features.libraryPages->showLibraryDialog(); }
void KestLibraryController::hideDialog() { m_features.libraryPages->hideLibraryDialog(); }
void KestLibraryController::setPageSize(int value) { m_features.libraryPages->setLibraryPageSize(value); }
void KestLibraryController::search(const QString &query) { m_features.songSearch->searchLibrary(query); }
void KestLibraryController::searchPage(const QString &query, bool resetPage) { m_features.libraryPages->searchLibraryPage(query, resetPage); }
void KestLibraryController::goToPage(int page) { m_features.libraryPages->goToLibraryPage(page); }
void KestLibraryController::cycleFieldFilter(const QString &query) { m_features.songSearch->cycleSongSearchFieldFilter(query); }
void KestLibraryController::cycleWordFilter(const QString &query) { m_features.songSearch->cycleSongSearchWordFilter(query); }
void KestLibraryController::cycleRecentFilter(const QString &query) { m_features.songSearch->cycleSongSearchRecentFilter(query); }
void KestLibraryController::cycleVenueFilter(const QString &query) { m_features.songSearch->cycleSongSearchVenueFilter(query); }
void KestLibraryController::queueResult(int resultIndex, int singerIndex) { m_features.libraryPages->queueLibraryResult(resultIndex, singerIndex); }
void KestLibraryController::queueResults(const QVariantList &resultIndexes, int singerIndex) { m_features.libraryPages->queueLibraryResults(resultIndexes, singerIndex); }
void KestLibraryController::queueSearchResults(const QVariantList &resultIndexes, int singerIndex) { m_features.queueing->queueSearchResults(resultIndexes, singerIndex); }
void KestLibraryController::playResultNow(int resultIndex, int singerIndex) { m_features.libraryPages->playLibraryResultNow(resultIndex, singerIndex); }
void KestLibraryController::copyResultText(int resultIndex) { m_features.libraryPages->copyLibraryResultText(resultIndex); }
void KestLibraryController::copyResultPath(int resultIndex) { m_features.libraryPages->copyLibraryResultPath(resultIndex); }
void KestLibraryController::revealResult(int resultIndex) { m_features.libraryPages->revealLibraryResult(resultIndex); }
void KestLibraryController::addMediaFolderSource(const QString &folderPath) { m_features.mediaFolders->addMediaFolderSource(folderPath); }
void KestLibraryController::removeMediaFolderSource(int index) { m_features.mediaFolders->removeMediaFolderSource(index); }
void KestLibraryController::setMediaFolderSourceActive(int index, bool active) { m_features.mediaFolders->setMediaFolderSourceActive(index, active); }
void KestLibraryController::rebuildActiveMediaFolders(bool fullRefresh) { m_features.mediaFolders->rebuildActiveMediaFolders(fullRefresh); }
void KestLibraryController::exportText(const QString &path) { m_features.libraryExports->exportLibraryText(path); }
void KestLibraryController::exportCsv(const QString &path) { m_features.libraryExports->exportLibraryCsv(path); }
void KestLibraryController::exportPdf(const QString &path, bool twoColumns, bool landscape) { m_features.libraryExports->exportLibraryPdf(path, twoColumns, landscape); }
void KestLibraryController::runPreflight() { m_features.preflight->runMediaPreflight(); }
void KestLibraryController::showPreflightIssues() { m_features.preflight->showMediaPreflightIssues(); }
void KestLibraryController::hidePreflightIssues() { m_features.preflight->hideMediaPreflightIssues(); }
void KestLibraryController::revealPreflightIssue(int index) { m_features.preflight->revealMediaPreflightIssue(index); }
// clang-format on

} // namespace kest::qtquick

#include "moc_KestLibraryController.cpp"
