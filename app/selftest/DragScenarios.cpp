// Rows that are carried to another place.
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/DemoEvent.h"
#include "selftest/Scenarios.h"
#include "selftest/SyntheticInput.h"
#include "selftest/Workflow.h"

#include <QCoreApplication>
#include <QQuickItem>
#include <QQuickWindow>

#include <memory>

namespace kest::qtquick {

namespace {

QJsonArray queueOrder(const SongQueue &queue)
{
    QJsonArray ids;
    for (const QVariant &row : queue.selectedSingerQueueRows())
        ids.append(row.toMap().value("actionQueueId").toInt());
    return ids;
}

struct DragPoints
{
    QPointF start;
    QPointF end;
};

QPointF pointOn(const QQuickItem &row, double height)
{
    return row.mapToScene({row.width() / 2, row.height() * height});
}

void pullFirstRowOverSecond(Workflow &night, DragPoints &points)
{
    const QQuickItem *first = night.awaitItem("queueRow0"), *second = night.awaitItem("queueRow1");
    if (!first || !second)
        return;
    points = {pointOn(*first, 0.5), pointOn(*second, 0.8)};
    night.activate(night.window());
    sendMouse(*night.window(), QEvent::MouseButtonPress, points.start);
    for (int move = 1; move <= 8; ++move)
        sendMouse(*night.window(), QEvent::MouseMove, points.start + (points.end - points.start) * move / 8);
    QCoreApplication::processEvents();
}

QList<QRectF> singerRowGeometry(Workflow &night)
{
    QList<QRectF> rows;
    for (const char *name : {"singerRow0", "singerRow1"}) {
        if (const QQuickItem *row = night.quickItem(name))
            rows.append({row->mapToScene({0, 0}), QSizeF(row->width(), row->height())});
    }
    return rows;
}

} // namespace

void queueDrag(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    const QJsonArray before = queueOrder(*show.queue);
    if (!night.window() || before.size() != 2) {
        exitWithFailureSoon();
        return;
    }
    const auto points = std::make_shared<DragPoints>();
    night.extraObserver = [&night, &show, points] {
        const QQuickItem *ghost = night.quickItem("queueDragGhost");
        const QPointF miss =
            ghost ? ghost->mapFromScene(points->end) - ghost->property("pointerAnchor").toPointF() : QPointF(99, 99);
        return QJsonObject{{"queueOrder", queueOrder(*show.queue)},
                           {"queueSize", show.queue->selectedSingerQueueRows().size()},
                           {"dragGhostVisible", ghost && ghost->isVisible()},
                           {"dragGhostPointerAligned", std::abs(miss.x()) < 2 && std::abs(miss.y()) < 2}};
    };
    night.addStep(
        "Drag the first queue row over the second without mutating yet",
        {{"queueOrder", before}, {"dragGhostVisible", true}, {"dragGhostPointerAligned", true}, {"queueSize", 2}},
        [&night, points] { pullFirstRowOverSecond(night, *points); });
    night.addStep("Release to commit exactly one reorder and clear the ghost",
                  {{"queueOrder", QJsonArray{before[1], before[0]}},
                   {"dragGhostVisible", false},
                   {"dragGhostPointerAligned", false},
                   {"queueSize", 2}},
                  [&night, points] {
                      sendMouse(*night.window(), QEvent::MouseButtonRelease, points->end);
                      QCoreApplication::processEvents();
                  });
}

/// The rows stay where they are; only what they show moves.
void singerDrag(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    struct Record
    {
        QList<QRectF> rows;
        bool isOpen = true;
        int steadyLooks = 0;
    };
    const auto record = std::make_shared<Record>();
    night.extraObserver = [&night, &show, record] {
        const QVariantList singers = show.rotation->singerRows();
        const QList<QRectF> rows = singerRowGeometry(night);
        const bool isSame = rows.size() == 2 && rows == record->rows;
        if (record->isOpen) { // The window may still be sliding its bars into place.
            record->steadyLooks = isSame ? record->steadyLooks + 1 : 0;
            record->rows = rows;
        }
        constexpr int enough = 10;
        return QJsonObject{{"singerRowsReady", singers.size() > 1},
                           {"fixedSingerGeometry", isSame && record->steadyLooks >= enough},
                           {"firstSinger", singers.value(0).toMap().value("name").toString()}};
    };
    const QStringList &names = mediaSmokeDemoSingerNames();
    night.addStep("Record fixed singer row spacing",
                  {{"singerRowsReady", true}, {"fixedSingerGeometry", true}, {"firstSinger", names[0]}},
                  [&night] { night.awaitItem("singerRow1"); });
    night.addStep("Press first singer", {}, [&show, record] {
        record->isOpen = false;
        show.rotation->setSelectedSingerIndex(0);
    });
    night.addStep("Drop first singer after second", {{"firstSinger", names[1]}, {"fixedSingerGeometry", true}},
                  [&show] { show.rotation->moveSingerBefore(0, 2); });
    night.addStep("Capture reordered singers", {}, [&night] { night.saveScreenshot(".drag"); });
}

} // namespace kest::qtquick
