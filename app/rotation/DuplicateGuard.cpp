#include "rotation/DuplicateGuard.h"

#include "base/CoreAccess.h"
#include "operator/OperatorWindows.h"
#include "operator/SessionIdentity.h"

#include <algorithm>
#include <utility>

namespace kest::qtquick {

bool DuplicateGuard::deferDuplicateQueueIfNeeded(const QueueRequest &request)
{
    if (!m_features.session->requireSessionReady()) {
        m_pendingDuplicateQueueAction = {};
        return true;
    }
    if (!m_features.windows->safetyMode())
        return false;
    const auto duplicates = std::count_if(request.songIds.begin(), request.songIds.end(),
                                          [&](int songId) { return isSongQueuedOrLoaded(songId, request.singerId); });
    if (duplicates == 0)
        return false;
    const QString singer = singerNameForId(m_features.core.get(), request.singerId);
    const QString message =
        duplicates == 1
            ? u"This song is already queued, loaded, or was recently performed. Queue it for %1 anyway?"_s.arg(singer)
            : u"%1 selected songs are duplicates. Queue them for %2 anyway?"_s.arg(duplicates).arg(singer);
    ask(message, [this, request] { m_features.queueing->queueSongIdsForSinger(request, false); });
    return true;
}

bool DuplicateGuard::deferPlacement(int songId, int singerId, int beforeQueueEntryId)
{
    if (!m_features.windows->safetyMode() || !isSongQueuedOrLoaded(songId, singerId))
        return false;
    ask(u"This song is already queued, loaded, or was recently performed. Queue it here anyway?"_s,
        [=, this] { m_features.queueing->queueSongIdBeforeNow(songId, singerId, beforeQueueEntryId); });
    return true;
}

void DuplicateGuard::ask(const QString &message, std::function<void()> whenConfirmed)
{
    m_pendingDuplicateQueueAction = std::move(whenConfirmed);
    say(u"Duplicate-song confirmation required"_s);
    Q_EMIT m_notify.duplicateQueueConfirmationRequested(message);
    Q_EMIT m_notify.changed();
}

void DuplicateGuard::confirmDuplicateQueueAction()
{
    if (const auto action = std::exchange(m_pendingDuplicateQueueAction, {}))
        action();
    Q_EMIT m_notify.changed();
}

void DuplicateGuard::cancelDuplicateQueueAction()
{
    m_pendingDuplicateQueueAction = {};
    say(u"Duplicate song was not queued"_s);
    Q_EMIT m_notify.changed();
}

bool DuplicateGuard::isSongQueuedOrLoaded(int songId, int singerId) const
{
    kest_core *core = m_features.core.get();
    if (songId <= 0 || singerId <= 0)
        return false;
    if (songId == kest_core_current_song_id(core))
        return true;
    const int queued = kest_core_queue_count(core);
    for (int index = 0; index < queued; ++index) {
        if (kest_core_queue_song_id(core, index) == songId && kest_core_queue_singer_id(core, index) == singerId)
            return true;
    }
    const int sung = kest_core_history_count(core);
    const int oldestRecent = std::max(0, sung - kest_queue_recent_performance_window());
    for (int index = sung - 1; index >= oldestRecent; --index) {
        if (kest_core_history_song_id(core, index) == songId)
            return true;
    }
    return false;
}

} // namespace kest::qtquick
