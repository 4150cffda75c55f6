#include "library/MediaPreflight.h"

#include "library/LibraryPages.h"
#include "library/MediaIndexing.h"
#include "platform/DriveAccess.h"
#include "recovery/EventRecovery.h"
#include "rotation/SongQueueing.h"

#include <QFileInfo>
#include <QTimer>

namespace kest::qtquick {

namespace {

constexpr int keptIssues = 10000;

/// The CD+G file that belongs to an MP3 by its name.
QString companionPath(const QFileInfo &media)
{
    const QString stem = media.absolutePath() + u'/' + media.completeBaseName();
    const QString lower = stem + u".cdg"_s;
    const QString upper = stem + u".CDG"_s;
    return !QFileInfo(lower).isFile() && QFileInfo(upper).isFile() ? upper : lower;
}

/// Fills in the CD+G path of a song that needs one and knows of none.
QString mediaFileIssue(const QString &path, const char *format, QString &cdgPath)
{
    const QFileInfo media(path);
    if (!media.isFile())
        return u"Missing media"_s;
    if (!media.isReadable())
        return u"Unreadable media"_s;
    if (kest_media_extension_is_mp3(format) != 1)
        return {};
    if (cdgPath.isEmpty())
        cdgPath = companionPath(media);
    const QFileInfo cdg(cdgPath);
    if (!cdg.isFile())
        return u"Missing CDG"_s;
    return cdg.isReadable() ? QString() : u"Unreadable CDG"_s;
}

} // namespace

PreflightResult checkMediaForPreflight(kest_core *core, int issueLimit, const std::function<bool()> &stopped)
{
    PreflightResult result{kest_core_song_count(core)};
    for (int i = 0; i < result.checked && !stopped(); ++i) {
        const QString path = coreText(kest_core_song_path(core, i));
        const QByteArray format = kest_core_song_format(core, i);
        QString cdgPath = coreText(kest_core_song_cdg_path(core, i));
        const QString issue = mediaFileIssue(path, format, cdgPath);
        if (issue.isEmpty())
            continue;
        ++result.issueCount;
        const int songId = kest_core_song_id(core, i);
        result.issueBySongId.insert(songId, issue);
        if (result.issues.size() >= issueLimit)
            continue;
        result.issuePaths.append(path);
        result.issues.append(QVariantMap{
            {u"songId"_s, songId},
            {u"title"_s, coreText(kest_core_song_title(core, i))},
            {u"artist"_s, coreText(kest_core_song_artist(core, i))},
            {u"path"_s, path},
            {u"format"_s, QString::fromUtf8(format)},
            {u"issue"_s, issue},
            {u"mediaPath"_s, path},
            {u"cdgPath"_s, cdgPath},
        });
    }
    return result;
}

QString mediaPreflightSummaryText(const PreflightResult &result)
{
    if (result.checked == 0)
        return u"No media files to check"_s;
    if (result.issueCount == 0)
        return u"%1 media files OK"_s.arg(result.checked);
    const bool capped = result.issues.size() < result.issueCount;
    return (capped ? u"At least %1 of %2 media files need attention"_s : u"%1 of %2 media files need attention"_s)
        .arg(result.issueCount)
        .arg(result.checked);
}

void MediaPreflight::start()
{
    m_pool.setMaxThreadCount(2);
}

void MediaPreflight::shutdown()
{
    if (m_abandoned)
        *m_abandoned = true;
    m_pool.waitForDone();
}

void MediaPreflight::runMediaPreflight()
{
    if (m_features.shuttingDown || !m_features.core || m_features.recovery->isPreparingRestore() ||
        m_features.queueing->importedMediaCheckInProgress())
        return;
    if (m_features.mediaIndex->mediaIndexing())
        say(u"Wait for media indexing to finish before running preflight"_s);
    else if (mediaPreflightInProgress())
        say(u"Media preflight is already running"_s);
    else
        startCheck();
    Q_EMIT m_notify.changed();
}

void MediaPreflight::runSoon()
{
    QTimer::singleShot(0, &m_notify, [this] {
        if (!mediaPreflightInProgress())
            runMediaPreflight();
    });
}

/// The worker reads the songs and builds the rows; the window only takes them over.
void MediaPreflight::startCheck()
{
    const auto abandoned = m_abandoned = std::make_shared<std::atomic_bool>(false);
    m_summary = u"Checking media files..."_s;
    m_features.libraryPages->refresh();
    say(m_summary);
    const auto takeOver = [this, abandoned](PreflightResult result) {
        if (m_features.shuttingDown)
            return;
        if (*abandoned)
            discard(std::move(result));
        else
            applyMediaPreflightResult(std::move(result));
    };
    m_pool.start([this, core = m_features.core, abandoned, takeOver] {
        auto result = askDrive(*abandoned, [core](const StopSign &stop) {
            return checkMediaForPreflight(core.get(), keptIssues, [&] { return bool(stop); });
        });
        if (result)
            QMetaObject::invokeMethod(
                &m_notify, [takeOver, result = std::move(*result)]() mutable { takeOver(std::move(result)); },
                Qt::QueuedConnection);
    });
}

void MediaPreflight::applyMediaPreflightResult(PreflightResult result)
{
    m_abandoned.reset();
    m_checked = true;
    keep(std::move(result));
    m_summary = mediaPreflightSummaryText(m_result);
    m_features.libraryPages->refresh();
    tell(m_summary);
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
    const QString path = m_result.issuePaths.value(index);
    if (path.isEmpty())
        return;
    const QFileInfo file(path);
    openFolder(file.absolutePath(), u"Opened media folder for %1"_s.arg(file.fileName()));
}

QString MediaPreflight::mediaStatusForSong(int songId, const QString &cdgPath) const
{
    if (mediaPreflightInProgress())
        return u"Checking"_s;
    if (const auto issue = m_result.issueBySongId.constFind(songId); issue != m_result.issueBySongId.constEnd())
        return *issue;
    if (!m_checked)
        return u"Not checked"_s;
    return cdgPath.isEmpty() ? u"Audio OK"_s : u"Ready"_s;
}

void MediaPreflight::resetMediaPreflight()
{
    m_checked = false;
    m_summary = u"Media files not checked"_s;
    keep({});
    if (const auto abandoned = std::exchange(m_abandoned, nullptr)) {
        *abandoned = true;
        runSoon();
    }
}

void MediaPreflight::keep(PreflightResult result)
{
    m_issueModel.replace(result.issues);
    discard(std::exchange(m_result, std::move(result)));
}

/// Thousands of rows are given back where nobody waits for it.
void MediaPreflight::discard(PreflightResult result)
{
    if (result.issueCount > 0)
        m_pool.start([result = std::move(result)]() mutable { result = {}; });
}

} // namespace kest::qtquick
