#include "library/MediaIndexing.h"

#include "base/Clock.h"
#include "base/Feedback.h"
#include "library/FilenameCache.h"
#include "library/KestFuzzyIndexController.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexFiles.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"
#include "platform/DamagedFiles.h"
#include "platform/DataLocations.h"
#include "platform/Heap.h"
#include "recovery/EventRecovery.h"
#include "rotation/SongQueueing.h"
#include "settings/StartupRules.h"

#include <QDir>
#include <QFileInfo>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int sweepSeconds = 300;
constexpr auto retryDelay = 1s;

QJsonObject libraryRebuildJobResult(bool succeeded, int songs, const QString &folder, const QString &message)
{
    const QString state = succeeded ? u"succeeded"_s : u"failed"_s;
    const QJsonObject result{{u"indexed"_s, songs}, {u"rebuilt"_s, true}, {u"path"_s, folder}};
    return {{u"state"_s, state},
            {u"status"_s, state},
            {u"statusCode"_s, succeeded ? 200 : 500},
            {u"resultStatus"_s, succeeded ? u"ok"_s : u"error"_s},
            {u"message"_s, message},
            {u"result"_s, result},
            {u"completedAt"_s, utcStamp()}};
}

} // namespace

QString indexProgressText(bool indexing, quint64 processed, quint64 total, const QString &status)
{
    if (!indexing)
        return status;
    if (total > 0 && total >= processed)
        return u"Loading Kest index: %1 of %2 tracks"_s.arg(processed).arg(total);
    return status.isEmpty() ? u"Kest indexer scanning media folders..."_s : status;
}

void MediaIndexing::start()
{
    freeMemoryWithoutBacklog();
    m_indexer = new KestFuzzyIndexController(&m_notify);
    QObject::connect(m_indexer, &KestFuzzyIndexController::updated, &m_notify,
                     [this](const QString &status) { onMediaIndexUpdated(status); });
    QObject::connect(m_indexer, &KestFuzzyIndexController::unavailable, &m_notify,
                     [this](const QString &status) { onMediaIndexUnavailable(status); });
    m_indexer->whenFoldersAreLeftOut([this](const QString &folders) { m_features.feedback->showToast(folders); });
    m_skippedScan.setInterval(sweepSeconds * 1000);
    QObject::connect(&m_skippedScan, &QTimer::timeout, &m_notify, [this] { watchFolders(); });
    QTimer::singleShot(0, &m_notify, [this] { continueWhereTheLastNightEnded(); });
}

void MediaIndexing::shutdown()
{
    m_indexer->stop();
}

bool MediaIndexing::indexerHangs() const
{
    return m_indexer->isRunning();
}

void MediaIndexing::planStart()
{
    const StartupMediaIndexPlan plan = startupMediaIndexPlan(
        !m_features.mediaFolders->mediaFolder().isEmpty(), m_features.recovery->isPreparingRestore(),
        settings.skipStartupMediaIndex, QFileInfo::exists(QDir(fuzzyIndexDirectory()).filePath(u"current.txt"_s)));
    if (plan.run)
        m_indexStatus = u"The media index is warming up in the background"_s;
    else if (!plan.message.isEmpty())
        m_indexStatus = plan.message;
}

void MediaIndexing::continueWhereTheLastNightEnded()
{
    if (!needsIndexer())
        return;
    setDamagedIndexPointerAside(fuzzyIndexDirectory());
    // Without an index there is nothing to sing, so that scan is never skipped.
    if (m_indexer->adoptExistingIndex(fuzzyIndexDirectory()) && settings.skipStartupMediaIndex)
        return m_skippedScan.start();
    if (rebuildsAtStartup()) {
        ++m_run; // the check follows the scan, not the index that was adopted
        m_preflightAfterLoad = true;
    }
    watchFolders();
}

bool MediaIndexing::needsIndexer() const
{
    return !m_features.shuttingDown && !m_indexer->isRunning() && !m_features.mediaFolders->activeFolders().isEmpty();
}

void MediaIndexing::watchFolders()
{
    m_skippedScan.stop();
    if (needsIndexer())
        m_indexer->start(m_features.mediaFolders->activeFolders(), fuzzyIndexDirectory(), sweepSeconds);
}

QString MediaIndexing::fuzzyIndexDirectory()
{
    return songIndexDirectory();
}

void MediaIndexing::setFullMediaRefreshAtStartup(bool value)
{
    change(settings.fullMediaRefreshAtStartup, value, &OperatorSignals::changed);
}

void MediaIndexing::setSkipStartupMediaIndex(bool value)
{
    change(settings.skipStartupMediaIndex, value, &OperatorSignals::changed);
}

QString MediaIndexing::mediaIndexProgressText() const
{
    return indexProgressText(mediaIndexing(), m_progress, m_progress, m_indexStatus);
}

void MediaIndexing::readSongCount()
{
    m_songCount = event().songCount();
}

void MediaIndexing::raiseLibraryRevision()
{
    ++m_libraryRevision;
}

void MediaIndexing::show(const QString &status)
{
    m_indexStatus = status;
    say(status);
}

// --- Running the indexer ---------------------------------------------------------------------------------------------

void MediaIndexing::rebuildMediaIndex(const QString &folderPath, bool fullRefresh)
{
    const QString folder = normalizedMediaFolderPath(folderPath);
    const MediaFolders::Settings &media = m_features.mediaFolders->settings;
    if (folder.isEmpty() || (media.mediaFolders.contains(folder) && media.activeMediaFolders.contains(folder)))
        reindexMediaFolderRoots(folder, fullRefresh);
    else
        m_features.mediaFolders->addMediaFolderSource(folder);
}

bool MediaIndexing::reindexMediaFolderRoots(const QString &folderPath, bool fullRefresh)
{
    const QStringList active = m_features.mediaFolders->activeFolders();
    return startMediaIndexing(active.isEmpty() ? QStringList{folderPath} : active, fullRefresh, true);
}

bool MediaIndexing::startMediaIndexing(const QStringList &folders, bool runPreflightAfter, bool announce)
{
    if (mediaIndexing()) {
        m_afterLoad = [=, this] { startMediaIndexing(folders, runPreflightAfter, false); };
        return refuse(u"Media indexing is already running"_s, announce);
    }
    if (m_features.shuttingDown || !m_features.core || !m_indexer || m_features.recovery->isPreparingRestore() ||
        m_features.queueing->importedMediaCheckInProgress())
        return refuse(u"Kest media indexer is unavailable"_s, announce);
    const QStringList roots = normalizedMediaFolderList(folders);
    if (std::ranges::none_of(roots, [](const QString &root) { return QFileInfo(root).isDir(); }))
        return refuse(u"Choose existing media folders before rebuilding the Kest index"_s, announce);

    m_progress = 0;
    show(u"Kest indexer scanning media folders..."_s);
    m_announce = false; // the indexer's own report of a failed start is told below
    m_indexer->start(roots, fuzzyIndexDirectory(), sweepSeconds);
    if (!m_indexer->isRunning()) {
        show(m_indexer->statusText());
        return refuse(m_indexer->statusText(), announce);
    }
    ++m_run;
    m_preflightAfterLoad = runPreflightAfter;
    m_announce = announce;
    if (announce)
        m_features.feedback->showToast(u"Media indexing is running in the background"_s);
    Q_EMIT m_notify.changed();
    return true;
}

void MediaIndexing::leaveLastFolder()
{
    m_indexer->stop();
    m_newest = {{}, ++m_run};
    loadGeneration(m_newest, {});
}

bool MediaIndexing::refuse(const QString &reason, bool announce)
{
    if (announce)
        m_features.feedback->showToast(reason);
    tell(reason);
    return false;
}

void MediaIndexing::onMediaIndexUnavailable(const QString &status)
{
    show(status);
    if (m_announce)
        m_features.feedback->showToast(status);
    finishRun(m_run, false, 0);
    Q_EMIT m_notify.changed();
}

// --- Loading what it published ---------------------------------------------------------------------------------------

void MediaIndexing::onMediaIndexUpdated(const QString &status)
{
    const QString folder = m_indexer->liveGenerationPath();
    if (!m_features.core || folder.isEmpty()) {
        show(status);
        Q_EMIT m_notify.changed();
        return;
    }
    m_newest = {folder, m_run};
    examineNewestGeneration();
}

/// Opens its index for the search and finds out which tracks it holds.
void MediaIndexing::examineNewestGeneration()
{
    if (m_newest.folder.isEmpty())
        return loadGeneration(m_newest, {});
    struct Examined
    {
        FuzzyIndexHandle index;
        QByteArray tracks;
        bool damaged = false;
    };
    inBackground<Examined>(
        [folder = m_newest.folder] {
            FuzzyIndexHandle index = openFuzzyIndex(folder);
            const bool damaged = !index || !isGenerationWhole(folder);
            if (damaged)
                noteDamagedFile(folder, u"the song index, which is being made anew"_s);
            return Examined{std::move(index), trackTableFingerprint(folder), damaged};
        },
        [this, generation = m_newest](Examined examined) {
            if (examined.damaged && m_skippedScan.isActive())
                watchFolders();
            if (examined.index && !examined.tracks.isEmpty())
                releaseInBackground(m_features.songSearch->useIndex(std::move(examined.index)));
            onGenerationExamined(generation, examined.tracks);
        },
        [this](const QString &) { QTimer::singleShot(retryDelay, &m_notify, [this] { examineNewestGeneration(); }); },
        Lane::Bulk);
}

/// The indexer publishes every few minutes, mostly the same tracks. Only others are worth a load, which stops edits of
/// the event for a moment.
void MediaIndexing::onGenerationExamined(const Generation &generation, const QByteArray &tracks)
{
    if (m_newest.folder.isEmpty())
        return; // the folders have gone meanwhile
    if (!tracks.isEmpty() && mediaIndexing())
        examineNewestGeneration(); // behind the load, which decides what there is to compare with
    else if (!tracks.isEmpty() && tracks == m_loadedTracks)
        keepLibrary(generation.run);
    else
        loadGeneration(generation, tracks);
}

void MediaIndexing::keepLibrary(int run)
{
    // The status line is the operator's, unless it still tells of the scan.
    const bool isShown = m_features.feedback->status() == m_indexStatus;
    m_progress = quint64(m_songCount);
    m_indexStatus = u"Kest media index ready: %1 songs"_s.arg(m_songCount);
    if (isShown)
        say(m_indexStatus);
    finishRun(run, true, m_songCount);
    Q_EMIT m_notify.changed();
}

void MediaIndexing::loadGeneration(const Generation &generation, const QByteArray &tracks)
{
    ++m_loadsRunning;
    show(u"Loading Kest media index..."_s);
    Q_EMIT m_notify.changed();
    const auto loaded = [this, core = std::weak_ptr(m_features.core), tracks,
                         run = generation.run](const MediaIndexImport &result) {
        --m_loadsRunning;
        if (core.lock() == m_features.core)
            onMediaIndexLoaded(result, tracks, run);
        else
            examineNewestGeneration(); // for the event that came meanwhile, with a library of its own
        if (m_afterLoad && !mediaIndexing())
            std::exchange(m_afterLoad, nullptr)();
        Q_EMIT m_notify.changed();
    };
    inBackground<MediaIndexImport>(
        [core = m_features.core, folder = generation.folder] { return importMediaIndexWork(core.get(), folder); },
        loaded,
        [loaded, folder = generation.folder](const QString &why) { loaded({.generation = folder, .error = why}); },
        Lane::Bulk);
}

void MediaIndexing::onMediaIndexLoaded(const MediaIndexImport &result, const QByteArray &tracks, int run)
{
    const int imported = result.imported;
    const bool isWithoutFolder = result.generation.isEmpty() && result.error.isEmpty();
    if (imported > 0 || result.changed) {
        m_loadedTracks = tracks;
        libraryReplaced();
    }
    if (imported > 0 || isWithoutFolder) {
        m_progress = quint64(imported);
        show(isWithoutFolder ? u"No media folder is in use"_s : u"Kest media index ready: %1 songs"_s.arg(imported));
    } else {
        show(u"Kest media index load failed: %1"_s.arg(result.error.isEmpty() ? u"no tracks were imported"_s
                                                                              : result.error));
        if (m_announce)
            m_features.feedback->showToast(m_indexStatus);
    }
    recordTiming(u"KestIndex.Publish"_s, result.elapsedMilliseconds, result.generation);
    finishRun(run, imported > 0 || isWithoutFolder, imported);
}

void MediaIndexing::eventRestored(SharedCore replaced, const QByteArray &tracks)
{
    m_loadedTracks = tracks;
    libraryReplaced();
    releaseInBackground(std::move(replaced));
    if (rebuildsAtStartup() && !m_preflightAfterLoad)
        m_features.preflight->runSoon(); // the scan was faster, and its check went with the library it looked at
    // Its folder may be the first active one, which no indexer watches yet.
    QTimer::singleShot(0, &m_notify, [this] { continueWhereTheLastNightEnded(); });
}

/// Giving back a large library or its index takes longer than a frame.
void MediaIndexing::releaseInBackground(std::shared_ptr<void> large)
{
    if (!large)
        return;
    inBackground<bool>(
        [large = std::move(large)]() mutable {
            large.reset();
            return true;
        },
        [](bool) {}, [](const QString &) {}); // a refused job has let go of it too
}

void MediaIndexing::libraryReplaced()
{
    raiseLibraryRevision();
    m_features.preflight->resetMediaPreflight();
    m_features.songSearch->refreshAfterLoad();
    m_features.libraryPages->refresh();
    refreshPublishedState();
    QTimer::singleShot(0, &m_notify, [this] { m_features.filenameCache->rebuildCommonSearchCache(); });
}

/// Pays what this run still owes: the check of the files, and the answer to whoever asked for a rebuild.
void MediaIndexing::finishRun(int run, bool succeeded, int songs)
{
    if (run != m_run)
        return; // a newer one began, over other folders perhaps
    if (std::exchange(m_preflightAfterLoad, false) && succeeded)
        m_features.preflight->runSoon();
    m_announce = false;
    for (const auto &report : std::exchange(m_rebuildReports, {}))
        report(libraryRebuildJobResult(succeeded, songs, m_features.mediaFolders->activeFolders().value(0),
                                       m_indexStatus));
}

} // namespace kest::qtquick
