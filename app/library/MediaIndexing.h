#pragma once
#include "base/Feature.h"
#include "library/SongSearchResults.h"

#include <QJsonObject>
#include <QRandomGenerator>
#include <QString>
#include <QTimer>

#include <functional>

namespace kest::qtquick {

class KestFuzzyIndexController;
struct MediaIndexImport;

/// The line under the library while an index joins it, and its last state otherwise.
QString indexProgressText(bool indexing, quint64 processed, quint64 total, const QString &status);

/// Keeps the library in step with the index that kest-indexer publishes.
class MediaIndexing : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    /// Says what becomes of the index in this run. It depends on whether the last event is being brought back.
    void planStart();
    void shutdown() override;
    /// After that: its drive does not let go of the indexer.
    bool indexerHangs() const;

    bool fullMediaRefreshAtStartup() const { return settings.fullMediaRefreshAtStartup; }
    void setFullMediaRefreshAtStartup(bool value);
    bool skipStartupMediaIndex() const { return settings.skipStartupMediaIndex; }
    void setSkipStartupMediaIndex(bool value);
    /// True while an index joins the library, not while the indexer looks at the folders.
    bool mediaIndexing() const { return m_loadsRunning > 0; }
    quint64 mediaIndexProgressProcessed() const { return m_progress; }
    quint64 mediaIndexProgressTotal() const { return m_progress; }
    QString mediaIndexProgressText() const;
    int songCount() const { return m_songCount; }
    /// Raised by every change of the library; never 0. A run begins at a number of its own, so that a phone that kept a
    /// list of songs from an earlier run does not ask for another song by its id.
    quint64 libraryRevision() const { return m_libraryRevision; }

    void rebuildMediaIndex(const QString &folderPath, bool fullRefresh);
    /// Indexes the active folders, or this one when there is none. False when it was refused; the status tells why.
    bool reindexMediaFolderRoots(const QString &folderPath, bool fullRefresh);
    /// (Re)starts the indexer over these folders. What the operator asked for is announced by toasts.
    bool startMediaIndexing(const QStringList &folders, bool runPreflightAfter, bool announce);
    /// No folder is in use any more: the songs leave the library, except those that the queue needs.
    void leaveLastFolder();
    /// Grows with every start that was not refused.
    int startedRuns() const { return m_run; }
    /// Tells once how the rebuild that was just started ended, or the newer one that took its place.
    void whenRebuilt(std::function<void(const QJsonObject &)> report) { m_rebuildReports.append(std::move(report)); }

    /// Another event is the live one now. It came with the library of this fingerprint.
    void eventRestored(SharedCore replaced, const QByteArray &tracks);
    void raiseLibraryRevision();
    /// The library has other songs, or the same with other ids.
    void libraryReplaced();
    void readSongCount();

    /// Where the indexer writes.
    static QString fuzzyIndexDirectory();

    /// What stays between nights.
    struct Settings
    {
        bool fullMediaRefreshAtStartup = false;
        bool skipStartupMediaIndex = false;
    } settings;

private:
    /// A published generation, and the run of the indexer that it answers.
    struct Generation
    {
        QString folder;
        int run = 0;
    };

    void continueWhereTheLastNightEnded();
    bool rebuildsAtStartup() const { return settings.fullMediaRefreshAtStartup && !settings.skipStartupMediaIndex; }
    bool needsIndexer() const;
    void watchFolders();
    bool refuse(const QString &reason, bool announce);
    void onMediaIndexUpdated(const QString &status);
    void onMediaIndexUnavailable(const QString &status);
    void examineNewestGeneration();
    void onGenerationExamined(const Generation &generation, const QByteArray &tracks);
    void keepLibrary(int run);
    void loadGeneration(const Generation &generation, const QByteArray &tracks);
    void onMediaIndexLoaded(const MediaIndexImport &result, const QByteArray &tracks, int run);
    void releaseInBackground(std::shared_ptr<void> large);
    void finishRun(int run, bool succeeded, int songs);
    void show(const QString &status);

    KestFuzzyIndexController *m_indexer = nullptr;
    QTimer m_skippedScan; ///< Runs from a start without a scan until the next regular one is due.
    QString m_indexStatus = u"Media index not loaded"_s;
    int m_loadsRunning = 0;
    quint64 m_progress = 0; ///< Songs of the last load.
    int m_songCount = 0;
    quint64 m_libraryRevision =
        QRandomGenerator::global()->bounded(Q_UINT64_C(1), Q_UINT64_C(1) << 52); ///< Exact in JSON.
    Generation m_newest;       ///< Without a folder when none is in use.
    QByteArray m_loadedTracks; ///< The fingerprint of the live event's library.

    std::function<void()> m_afterLoad; ///< A wish to index that came during a load.

    // The run that is under way, and what it still owes
    int m_run = 0;
    bool m_preflightAfterLoad = false;
    bool m_announce = false;
    QList<std::function<void(const QJsonObject &)>> m_rebuildReports;
};

} // namespace kest::qtquick
