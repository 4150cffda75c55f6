#include "rotation/SessionTimeline.h"

#include "base/Feedback.h"
#include "library/MediaIndexing.h"
#include "playback/CurrentSong.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/QueueActivation.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"
#include "rotation/WaitTimes.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumSteps = 512;

template <typename Steps>
int coreSteps(const Steps &steps)
{
    return int(std::count_if(steps.begin(), steps.end(), [](const auto &step) { return step.coreStep; }));
}

} // namespace

/// Undo and redo differ in their lists, their texts and the core's entry, in nothing else.
struct SessionTimeline::Direction
{
    QList<TimelineStep> SessionTimeline::*from;
    QList<TimelineStep> SessionTimeline::*to;
    TimelineContext TimelineStep::*context;
    int (*core)(kest_core *);
    QString event, nothing, playing, refused, done, conflict;
};

void SessionTimeline::undo()
{
    takeStep({&SessionTimeline::m_undoSteps, &SessionTimeline::m_redoSteps, &TimelineStep::before, kest_core_undo,
              u"operator.undo"_s, u"Nothing to undo"_s, u"Stop playback before undoing %1"_s,
              u"Could not undo %1; Session Timeline History was kept"_s, u"Undid: %1"_s,
              u"Undo completed, but Session Timeline History was reset after a count conflict"_s});
}

void SessionTimeline::redo()
{
    takeStep({&SessionTimeline::m_redoSteps, &SessionTimeline::m_undoSteps, &TimelineStep::after, kest_core_redo,
              u"operator.redo"_s, u"Nothing to redo"_s, u"Stop playback before redoing %1"_s,
              u"Could not redo %1; Session Timeline History was kept"_s, u"Redid: %1"_s,
              u"Redo completed, but Session Timeline History was reset after a count conflict"_s});
}

void SessionTimeline::takeStep(const Direction &direction)
{
    m_features.transport->traceCommand(direction.event);
    if (!ensureEventEditable())
        return;
    QList<TimelineStep> &from = this->*direction.from;
    if (from.isEmpty())
        return tell(direction.nothing);
    if (!isConsistent()) {
        resetTimelineHistory();
        say(u"Session Timeline History was reset after a synchronization error"_s);
        refreshPublishedState();
        return;
    }
    const TimelineStep step = from.last();
    kest_core *core = m_features.core.get();
    const int loadedSong = event().loadedSongId();
    if (step.coreStep && !direction.core(core))
        return tell((event().isStopped() ? direction.refused : direction.playing).arg(step.label));
    if (const int song = event().loadedSongId(); song != loadedSong)
        song > 0 ? m_features.currentSong->performanceLoaded() : m_features.currentSong->performanceUnloaded();
    restoreContext(step.*direction.context);
    from.removeLast();
    (this->*direction.to).append(step);
    if (isConsistent()) {
        say(direction.done.arg(step.label));
    } else {
        resetTimelineHistory();
        say(direction.conflict);
    }
    saveSoon();
    refreshPublishedState();
}

bool SessionTimeline::ensureEventEditable()
{
    if (m_features.shuttingDown || !m_features.core)
        return false;
    if (!m_features.recovery->ensureEventOwned())
        return false;
    if (m_features.recovery->isPreparingRestore() || m_features.queueing->importedMediaCheckInProgress()) {
        say(u"Restoring session..."_s);
    } else if (m_features.mediaIndex->mediaIndexing()) {
        say(u"Wait for the current media library operation before changing the event"_s);
    } else {
        return true;
    }
    Q_EMIT m_notify.changed();
    return false;
}

void SessionTimeline::report(Edit result, const QString &done, const QString &refused)
{
    if (result == Edit::NoTimeline)
        return tell(u"Session Timeline History is unavailable"_s);
    say(result == Edit::Done ? done : refused);
    m_features.waitTimes->refreshRotationProjection();
}

bool SessionTimeline::beginTimelineTransaction()
{
    kest_core *core = m_features.core.get();
    if (!core || m_transactionOpen)
        return false;
    if (!isConsistent())
        resetTimelineHistory();
    m_undoCountAtBegin = kest_core_undo_count(core);
    m_redoCountAtBegin = kest_core_redo_count(core);
    m_beginContext = captureContext();
    m_transactionOpen = kest_core_history_begin(core) && kest_core_undo_count(core) == m_undoCountAtBegin &&
                        kest_core_redo_count(core) == m_redoCountAtBegin;
    if (!m_transactionOpen)
        resetTimelineHistory();
    return m_transactionOpen;
}

bool SessionTimeline::commitTimelineTransaction(const QString &label)
{
    if (!m_features.core || !m_transactionOpen)
        return false;
    const int result = kest_core_history_commit(m_features.core.get());
    TimelineStep step{label, result == 1, m_beginContext, captureContext()};
    m_transactionOpen = false;
    const bool operatorSideChanged = step.before.selectedSingerId != step.after.selectedSingerId ||
                                     step.before.marks.singerStates != step.after.marks.singerStates;
    if (result == 0 && !operatorSideChanged)
        return false;
    if (result >= 0 && pushStep(std::move(step)))
        return true;
    resetTimelineHistory();
    return false;
}

bool SessionTimeline::pushStep(TimelineStep step)
{
    const int undoCount = kest_core_undo_count(m_features.core.get());
    const int redoCount = kest_core_redo_count(m_features.core.get());
    if (step.coreStep) {
        if (redoCount != 0 || undoCount < 1 || undoCount > m_undoCountAtBegin + 1)
            return false;
        dropStepsForgottenByCore(undoCount);
    } else if (undoCount != m_undoCountAtBegin || redoCount != m_redoCountAtBegin) {
        return false;
    }
    m_redoSteps.clear();
    m_undoSteps.append(std::move(step));
    while (m_undoSteps.size() > maximumSteps)
        m_undoSteps.removeFirst();
    return isConsistent();
}

/// The core drops its oldest steps to keep its own limit; the steps here go with them.
void SessionTimeline::dropStepsForgottenByCore(int coreUndoCount)
{
    const int forgotten = std::max(m_undoCountAtBegin - coreUndoCount + 1, 0) - m_baseUndoCount;
    for (int i = 0; i < forgotten; ++i) {
        const auto oldest =
            std::find_if(m_undoSteps.begin(), m_undoSteps.end(), [](const auto &step) { return step.coreStep; });
        if (oldest == m_undoSteps.end())
            return;
        m_undoSteps.erase(m_undoSteps.begin(), oldest + 1);
    }
}

void SessionTimeline::cancelTimelineTransaction()
{
    kest_core *core = m_features.core.get();
    if (core && kest_core_history_transaction_open(core))
        kest_core_history_cancel(core);
    m_transactionOpen = false;
}

void SessionTimeline::resetTimelineHistory()
{
    cancelTimelineTransaction();
    kest_core_history_clear(m_features.core.get());
    m_undoSteps.clear();
    m_redoSteps.clear();
    m_baseUndoCount = m_baseRedoCount = 0;
}

void SessionTimeline::eventEditedElsewhere()
{
    kest_core *core = m_features.core.get();
    // The core only notices an edit outside its transactions, which voids its steps, when the next one begins.
    if (kest_core_history_begin(core))
        kest_core_history_cancel(core);
    const std::pair known(m_baseUndoCount, m_baseRedoCount);
    if (isConsistent() && known == std::pair(m_baseUndoCount, m_baseRedoCount))
        return;
    m_undoSteps.clear();
    m_redoSteps.clear();
    isConsistent();
}

void SessionTimeline::eventReplaced()
{
    resetTimelineHistory();
    m_features.duplicates->forgetQuestion();
    m_features.activation->forgetQuestion();
}

void SessionTimeline::giveLogin(const QString &key, int singerId)
{
    m_features.rotation->marks.loginSingers[key] = singerId;
    for (QList<TimelineStep> *steps : {&m_undoSteps, &m_redoSteps}) {
        for (TimelineStep &step : *steps) {
            step.before.marks.loginSingers[key] = singerId;
            step.after.marks.loginSingers[key] = singerId;
        }
    }
}

void SessionTimeline::refreshCounts()
{
    m_undoCount = int(m_undoSteps.size());
    m_redoCount = int(m_redoSteps.size());
}

bool SessionTimeline::isConsistent()
{
    kest_core *core = m_features.core.get();
    if (!core)
        return false;
    const int undoBase = kest_core_undo_count(core) - coreSteps(m_undoSteps);
    const int redoBase = kest_core_redo_count(core) - coreSteps(m_redoSteps);
    if (undoBase < 0 || redoBase < 0)
        return false;
    m_baseUndoCount = undoBase;
    m_baseRedoCount = redoBase;
    return true;
}

SessionTimeline::TimelineContext SessionTimeline::captureContext() const
{
    return {m_features.rotation->selectedSingerId(), m_features.rotation->marks,
            m_features.currentSong->performance().pendingLoadedEntryId};
}

void SessionTimeline::restoreContext(const TimelineContext &context)
{
    m_features.currentSong->giveWayTo(context.pendingLoadedEntryId);
    const int selected = event().singerIndex(context.selectedSingerId);
    const bool selectedLeft = selected < 0 && context.selectedSingerId != 0;
    EventMarks &marks = m_features.rotation->marks;
    const auto queuedAt = marks.queueEntryQueuedAt; // a song that comes back was queued when it was
    marks = context.marks;
    marks.queueEntryQueuedAt = queuedAt;
    m_features.rotation->selectSinger(selectedLeft ? 0 : selected);
    m_features.rotation->forgetSingersWhoLeft();
}

} // namespace kest::qtquick
