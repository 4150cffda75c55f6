#pragma once
#include "base/Features.h"
#include "base/OperatorSignals.h"

#include <QVariant>

namespace kest::qtquick {

/// The library in the short names that its window and the song search use. It only forwards.
class KestLibraryController : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PRIVATE_PROPERTY(m_features.libraryPages, bool dialogVisible READ libraryDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaFolders, QString mediaFolder READ mediaFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaFolders, QVariantList mediaFolderSources READ mediaFolderSources NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaFolders, int activeMediaFolderSourceCount READ activeMediaFolderSourceCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaIndex, bool indexing READ mediaIndexing NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaIndex, quint64 indexProgressProcessed READ mediaIndexProgressProcessed NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaIndex, quint64 indexProgressTotal READ mediaIndexProgressTotal NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaIndex, QString indexProgressText READ mediaIndexProgressText NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.preflight, bool preflightInProgress READ mediaPreflightInProgress NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.preflight, QString preflightSummary READ mediaPreflightSummary NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.preflight, int preflightIssueCount READ mediaPreflightIssueCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.preflight, QVariantList preflightIssueRows READ mediaPreflightIssueRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.preflight, QObject *preflightIssueModel READ issueModel CONSTANT)
    Q_PRIVATE_PROPERTY(m_features.preflight, bool preflightIssuesVisible READ mediaPreflightIssuesVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.mediaIndex, int songCount READ songCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, QVariantList rows READ libraryRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, QObject *rowModel READ rowModel CONSTANT)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, int listingNumber READ listingNumber NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, QString pageQuery READ libraryQuery NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, int total READ libraryTotal NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, int page READ libraryPage NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, int pageCount READ libraryPageCount NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, int pageSize READ libraryPageSize WRITE setLibraryPageSize NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, QStringList pageSizeOptions READ libraryPageSizeOptions NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.libraryPages, QString rangeText READ libraryRangeText NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QStringList searchResults READ searchResults NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QString providerFilter READ libraryProviderFilter NOTIFY changed)
    Q_PROPERTY(QVariantList providerOptions READ providerOptions CONSTANT)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QString fieldFilter READ songSearchFieldFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QString wordFilter READ songSearchWordFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QString recentFilter READ songSearchRecentFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, QString venueFilter READ songSearchVenueFilter NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_features.songSearch, int searchDebounceMilliseconds READ operatorSearchDebounceMilliseconds CONSTANT)
    Q_PRIVATE_PROPERTY(m_features.appearance, QString commandLabelMode READ libraryCommandLabelMode WRITE setLibraryCommandLabelMode NOTIFY changed)
    // clang-format on

public:
    KestLibraryController(Features &features, OperatorSignals &notify);

    Q_INVOKABLE void setProviderFilter(const QString &code, const QString &query);
    Q_INVOKABLE void showDialog();
    Q_INVOKABLE void hideDialog();
    Q_INVOKABLE void setPageSize(int value);
    Q_INVOKABLE void search(const QString &query);
    Q_INVOKABLE void searchPage(const QString &query, bool resetPage);
    Q_INVOKABLE void goToPage(int page);
    Q_INVOKABLE void cycleFieldFilter(const QString &query);
    Q_INVOKABLE void cycleWordFilter(const QString &query);
    Q_INVOKABLE void cycleRecentFilter(const QString &query);
    Q_INVOKABLE void cycleVenueFilter(const QString &query);
    Q_INVOKABLE void queueResult(int resultIndex, int singerIndex);
    Q_INVOKABLE void queueResults(const QVariantList &resultIndexes, int singerIndex);
    Q_INVOKABLE void queueSearchResults(const QVariantList &resultIndexes, int singerIndex);
    Q_INVOKABLE void playResultNow(int resultIndex, int singerIndex);
    Q_INVOKABLE void copyResultText(int resultIndex);
    Q_INVOKABLE void copyResultPath(int resultIndex);
    Q_INVOKABLE void revealResult(int resultIndex);
    Q_INVOKABLE void addMediaFolderSource(const QString &folderPath);
    Q_INVOKABLE void removeMediaFolderSource(int index);
    Q_INVOKABLE void setMediaFolderSourceActive(int index, bool active);
    Q_INVOKABLE void rebuildActiveMediaFolders(bool fullRefresh);
    Q_INVOKABLE void exportText(const QString &path);
    Q_INVOKABLE void exportCsv(const QString &path);
    Q_INVOKABLE void exportPdf(const QString &path, bool twoColumns, bool landscape);
    Q_INVOKABLE void runPreflight();
    Q_INVOKABLE void showPreflightIssues();
    Q_INVOKABLE void hidePreflightIssues();
    Q_INVOKABLE void revealPreflightIssue(int index);

    /// What the provider filter offers: {"code", "label"} for all, for songs without a code, and for each provider.
    QVariantList providerOptions() const;

Q_SIGNALS:
    void changed();

private:
    Features &m_features;
};

} // namespace kest::qtquick
