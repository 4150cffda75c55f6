#include "library/MediaPreflight.h"

#include "library/LibraryPages.h"
#include "library/MediaIndexing.h"
#include "platform/FileReveal.h"
#include "recovery/EventRecovery.h"
#include "rotation/CoreAccess.h"
#include "rotation/SongQueueing.h"

#include <QFileInfo>
#include <QFuture>
#include <QtConcurrentRun>

namespace kest::qtquick {

namespace {

constexpr int keptIssues = 10000;

/// The CD+G file that belongs to an MP3 by its name.
QString companionPath(const QFileInfo &media)
{
    const QString stem = media.absolutePath() + u'/' + media.completeBaseName();
    const QString lower = stem + QStringLiteral(".cdg");
    const QString upper = stem + QStringLiteral(".CDG");
    return !QFileInfo(lower).isFile() && QFileInfo(upper).isFile() ? upper : lower;
}

/// Fills in the CD+G path of a song that needs one and knows of none.
QString mediaFileIssue(const QString &path, const char *format, QString &cdgPath)
{
    const QFileInfo media(path);
    if (!media.isFile())
        return QStringLiteral("Missing media");
    if (!media.isReadable())
        return QStringLiteral("Unreadable media");
    if (kest_media_extension_is_mp3(format) != 1)
        return {};
    if (cdgPath.isEmpty())
        cdgPath = companionPath(media);
    const QFileInfo cdg(cdgPath);
    if (!cdg.isFile())
        return QStringLiteral("Missing CDG");
    return cdg.isReadable() ? QString() : QStringLiteral("Unreadable CDG");
}

} // namespace

PreflightResult checkMediaForPreflight(kest_core *core, int issueLimit, const std::function<bool()> &stopped)
{
    PreflightResult result{kest_core_library_generation(core), kest_core_song_count(core)};
    for (int i = 0; i < result.checked && !stopped(); ++i) {
        const QString path = coreText(kest_core_song_path(core, i));
        const QByteArray format = kest_core_song_format(core, i);
        QString cdgPath = coreText(kest_core_song_cdg_path(core, i));
        const QString issue = mediaFileIssue(path, format, cdgPath);
        if (issue.isEmpty())
            continue;
        ++result.issueCount;
        if (result.issues.size() >= issueLimit)
            continue;
        const int songId = kest_core_song_id(core, i);
        result.issueBySongId.insert(songId, issue);
        result.issues.append(QVariantMap{
            {QStringLiteral("songId"), songId},
            {QStringLiteral("title"), coreText(kest_core_song_title(core, i))},
            {QStringLiteral("artist"), coreText(kest_core_song_artist(core, i))},
            {QStringLiteral("path"), path},
            {QStringLiteral("format"), QString::fromUtf8(format)},
            {QStringLiteral("issue"), issue},
            {QStringLiteral("mediaPath"), path},
            {QStringLiteral("cdgPath"), cdgPath},
        });
    }
    return result;
}

QString mediaPreflightSummaryText(const PreflightResult &result)
{
    if (result.checked == 0)
        return QStringLiteral("No media files to check");
    if (result.issueCount == 0)
        return QStringLiteral("%1 media files OK").arg(result.checked);
    const bool capped = result.issues.size() < result.issueCount;
    return (capped ? QStringLiteral("At least %1 of %2 media files need attention")
                   : QStringLiteral("%1 of %2 media files need attention"))
        .arg(result.issueCount)
        .arg(result.checked);
}

void MediaPreflight::start()
{
    m_pool.setMaxThreadCount(2);
}

void MediaPreflight::shutdown()
{
    m_pool.waitForDone();
}

void MediaPreflight::runMediaPreflight()
{
    if (m_features.shuttingDown || !m_features.core || m_features.recovery->isPreparingRestore() ||
        m_features.queueing->importedMediaCheckInProgress())
        return;
    if (m_features.mediaIndex->mediaIndexing()) {
        say(QStringLiteral("Wait for media indexing to finish before running preflight"));
    } else if (m_inProgress) {
        say(QStringLiteral("Media preflight is already running"));
    } else {
        m_inProgress = true;
        m_checkedCore = m_features.core;
        m_summary = QStringLiteral("Checking media files...");
        m_features.libraryPages->refresh();
        say(m_summary);
        QtConcurrent::run(&m_pool, [core = m_features.core, &shuttingDown = m_features.shuttingDown] {
            return checkMediaForPreflight(core.get(), keptIssues, [&] { return shuttingDown.load(); });
        }).then(&m_notify, [this](const PreflightResult &result) {
            if (!m_features.shuttingDown)
                applyMediaPreflightResult(result);
        });
    }
    Q_EMIT m_notify.changed();
}

void MediaPreflight::applyMediaPreflightResult(const PreflightResult &result)
{
    m_inProgress = false;
    if (m_checkedCore.lock() != m_features.core ||
        result.libraryGeneration != kest_core_library_generation(m_features.core.get())) {
        resetMediaPreflight(); // it looked at songs that were replaced meanwhile
        runMediaPreflight();
        return;
    }
    forgetIssues();
    m_issueRows = result.issues;
    m_issueBySongId = result.issueBySongId;
    m_summary = mediaPreflightSummaryText(result);
    m_features.libraryPages->refresh();
    say(m_summary);
    Q_EMIT m_notify.changed();
}

void MediaPreflight::showMediaPreflightIssues()
{
    m_issuesVisible = true;
    Q_EMIT m_notify.changed();
}

void MediaPreflight::hideMediaPreflightIssues()
{
    m_issuesVisible = false;
    Q_EMIT m_notify.changed();
}

void MediaPreflight::revealMediaPreflightIssue(int index)
{
    const QString path = m_issueRows.value(index).toMap().value(QStringLiteral("mediaPath")).toString();
    if (path.isEmpty())
        return;
    revealMedia(path);
    say(QStringLiteral("Opened media folder for %1").arg(QFileInfo(path).fileName()));
    Q_EMIT m_notify.changed();
}

QString MediaPreflight::mediaStatusForSong(int songId, const QString &cdgPath) const
{
    if (m_inProgress)
        return QStringLiteral("Checking");
    if (const auto issue = m_issueBySongId.constFind(songId); issue != m_issueBySongId.constEnd())
        return *issue;
    if (m_summary == QLatin1String("Media files not checked"))
        return QStringLiteral("Not checked");
    return cdgPath.isEmpty() ? QStringLiteral("Audio OK") : QStringLiteral("Ready");
}

void MediaPreflight::resetMediaPreflight()
{
    m_summary = QStringLiteral("Media files not checked");
    forgetIssues();
}

/// Thousands of rows are given back where nobody waits for it.
void MediaPreflight::forgetIssues()
{
    if (!m_issueRows.isEmpty())
        m_pool.start([rows = std::exchange(m_issueRows, {})]() mutable { rows.clear(); });
    m_issueBySongId.clear();
}

} // namespace kest::qtquick
