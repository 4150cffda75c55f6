#pragma once
#include <QStringList>

#include <functional>
#include <optional>

class QQuickWindow;

namespace kest::qtquick {

/// Says in a window of its own why the show stays closed, and waits until the operator has read it.
void explainClosedShow(const QString &heading, const QString &message,
                       const std::function<void(QQuickWindow &)> &whenShown = {});

/// The two ways in which an unfinished update ends a start. Each answers the exit code, or nothing when the start
/// goes on.

/// Prints the report that the first --inspect-update-repair= asks for.
std::optional<int> runUpdateRepairInspection(const QStringList &arguments);

/// While a repair is pending, explains it.
std::optional<int> runUpdateRepairGate(const std::function<void(QQuickWindow &)> &whenShown);

} // namespace kest::qtquick
