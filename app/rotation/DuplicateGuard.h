#pragma once
#include "base/Feature.h"
#include "rotation/SongQueueing.h"

#include <functional>

namespace kest::qtquick {

/// Asks, in Safety Mode, before a song is queued that its singer already has, that is loaded, or that was sung lately.
/// Holds one request at a time until the operator answers; a newer one replaces it.
class DuplicateGuard : public Feature
{
public:
    using Feature::Feature;

    /// True when the request was taken over and the caller has nothing left to do.
    bool deferDuplicateQueueIfNeeded(const QueueRequest &request);
    bool deferPlacement(int songId, int singerId, int beforeQueueEntryId);

    bool isAsking() const { return bool(m_pendingDuplicateQueueAction); }
    void confirmDuplicateQueueAction();
    void cancelDuplicateQueueAction();
    void forgetQuestion() { m_pendingDuplicateQueueAction = {}; }

private:
    bool isSongQueuedOrLoaded(int songId, int singerId) const;
    void ask(const QString &message, std::function<void()> whenConfirmed);

    std::function<void()> m_pendingDuplicateQueueAction;
};

} // namespace kest::qtquick
