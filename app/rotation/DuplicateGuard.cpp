#include "rotation/DuplicateGuard.h"

#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"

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
    const QString singer = event().singer(request.singerId).value_or(Singer{0, u"the selected singer"_s}).name;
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
    tell(u"Duplicate song was not queued"_s);
}

bool DuplicateGuard::isSongQueuedOrLoaded(int songId, int singerId) const
{
    if (songId <= 0 || singerId <= 0)
        return false;
    const auto isThatSong = [songId](const auto &entry) { return entry.song.id == songId; };
    return songId == event().loadedSongId() || std::ranges::any_of(event().queueOf(singerId), isThatSong) ||
           std::ranges::any_of(event().history(kest_queue_recent_performance_window()), isThatSong);
}

} // namespace kest::qtquick
