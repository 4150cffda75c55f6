#pragma once
#include "base/Feature.h"
#include "rotation/EventMarks.h"

#include <QList>
#include <QString>

namespace kest::qtquick {

/// Every edit of the rotation or a queue as a step that can be undone. The core keeps what changed in the event; this
/// keeps the step's label and what only the operator's side knows.
class SessionTimeline : public Feature
{
public:
    using Feature::Feature;

    int undoCount() const { return m_undoCount; }
    int redoCount() const { return m_redoCount; }

    void undo();
    void redo();

    /// False while the event may not be changed now; the status line then says why.
    bool ensureEventEditable();

    enum class Edit { Done, Refused, NoTimeline };

    /// Runs an edit as one step. The edit answers whether the core took it; a refused edit leaves no step. Nothing runs
    /// when no step can begin. The label is read after the edit, which may still set it.
    template <typename Change>
    Edit edit(const QString &label, Change &&change)
    {
        if (!beginTimelineTransaction())
            return Edit::NoTimeline;
        if (!change()) {
            cancelTimelineTransaction();
            return Edit::Refused;
        }
        commitTimelineTransaction(label);
        return Edit::Done;
    }
    /// Ends an edit of the rotation or a queue: says how it went and refreshes what the window shows.
    void report(Edit result, const QString &done, const QString &refused);

    /// Forgets all steps, because a performance began.
    void resetTimelineHistory();
    /// The core was told to edit the event by itself. Undo must not take that back under the name of a step from here.
    void eventEditedElsewhere();
    /// Another event took the place of the running one. Ids begin anew, so open questions go too.
    void eventReplaced();
    /// A phone's login is this singer's from now on, also after an undo; 0 is nobody.
    void giveLogin(const QString &key, int singerId);

    /// Copies the number of steps into the published counts.
    void refreshCounts();

private:
    struct TimelineContext
    {
        int selectedSingerId = 0;
        EventMarks marks;
        int pendingLoadedEntryId = 0;
    };
    struct TimelineStep
    {
        QString label;
        bool coreStep = false;
        TimelineContext before;
        TimelineContext after;
    };
    struct Direction;

    bool beginTimelineTransaction();
    bool commitTimelineTransaction(const QString &label);
    void cancelTimelineTransaction();
    TimelineContext captureContext() const;
    void restoreContext(const TimelineContext &context);
    bool isConsistent();
    bool pushStep(TimelineStep step);
    void dropStepsForgottenByCore(int coreUndoCount);
    void takeStep(const Direction &direction);

    QList<TimelineStep> m_undoSteps;
    QList<TimelineStep> m_redoSteps;
    bool m_transactionOpen = false;
    int m_undoCountAtBegin = 0;
    int m_redoCountAtBegin = 0;
    int m_baseUndoCount = 0; ///< Steps of the core that have none here.
    int m_baseRedoCount = 0;
    TimelineContext m_beginContext;
    int m_undoCount = 0;
    int m_redoCount = 0;
};

} // namespace kest::qtquick
