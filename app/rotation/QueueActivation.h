#pragma once
#include "base/Feature.h"
#include "rotation/SongQueueing.h"

#include <functional>

namespace kest::qtquick {

/// Makes a queued or sung song the loaded one. While another is loaded the operator is asked first; the answer counts
/// only as long as that song is still the loaded one.
class QueueActivation : public Feature
{
public:
    using Feature::Feature;

    void activateQueueEntry(int index) { requestQueueEntryActivation(index, false); }
    bool queueActivationPending() const { return bool(m_pendingQueueActivation.action); }
    void confirmQueueActivation();
    void cancelQueueActivation();
    void forgetQuestion() { m_pendingQueueActivation = {}; }

    void requestQueueEntryActivation(int index, bool autoplay);
    /// Plays a song of the history again, for whoever shall sing it now. The window has asked before.
    void replay(int historyEntryId, int singerId);
    /// Loads at once, without a question. False when nothing was loaded.
    bool activateQueueEntryNow(int queueEntryId, int singerId, int songId, bool autoplay);

    /// Every song of a queue comes on stage here. A loaded one that was not sung to its end returns to the front of its
    /// singer's queue. The caller announces.
    bool load(int queueEntryId);
    /// Loads the newest song of the history that can still be sung; false when there is none. The caller announces.
    bool loadPrevious();

    /// A song that was sung to its end does not count: it goes to the history, not back into the queue.
    bool replacesLoadedSong() const;
    /// Queues and plays the songs once the operator agrees to give up the loaded one.
    void askToPlay(const QueueRequest &request);

private:
    /// Names the performance that the operator would get.
    void ask(const QString &status, const QString &singer, const QString &title, std::function<void()> whenConfirmed);
    bool loadFromHistory(int historyEntryId, int singerId);
    bool loadAgain(const std::function<bool()> &takeFromHistory);
    int standInOfLoadedSong() const;

    struct Pending
    {
        std::function<void()> action;
        QString currentPath;
        int currentSingerId = 0;
    } m_pendingQueueActivation;
};

} // namespace kest::qtquick
