#pragma once
#include "operator/Feature.h"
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

    /// Runs an edit as one step. The edit answers whether the core took it; a refused edit leaves no step. Says
    /// "Session Timeline History is unavailable" and runs nothing when no step can begin.
    template <typename Edit>
    bool edit(const QString &label, Edit &&change)
    {
        if (!beginTimelineTransaction()) {
            say(QStringLiteral("Session Timeline History is unavailable"));
            return false;
        }
        if (!change()) {
            cancelTimelineTransaction();
            return false;
        }
        commitTimelineTransaction(label);
        return true;
    }

    /// For edits that span several calls; everything else uses edit().
    bool beginTimelineTransaction();
    bool commitTimelineTransaction(const QString &label);
    void cancelTimelineTransaction();

    /// Forgets all steps, because the event was replaced or a performance began.
    void resetTimelineHistory();

    /// Copies the number of steps into the published counts.
    void refreshCounts();

private:
    struct TimelineContext
    {
        int selectedSingerId = 0;
        EventMarks marks;
    };
    struct TimelineStep
    {
        QString label;
        bool coreStep = false;
        TimelineContext before;
        TimelineContext after;
    };
    struct Direction;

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
