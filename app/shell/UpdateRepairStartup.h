#pragma once
#include <functional>
#include <optional>

class QQuickWindow;

namespace kest::qtquick {

/// The two ways in which an unfinished update ends a start. Each answers the exit code, or nothing when the start
/// goes on.

/// Prints the report that the first --inspect-update-repair= asks for. Called before any Qt object exists, so that it
/// needs no display.
std::optional<int> runUpdateRepairInspection(int argc, char **argv);

/// While a repair is pending, says why the show stays closed and waits until the operator has read it.
std::optional<int> runUpdateRepairGate(const std::function<void(QQuickWindow &)> &whenShown);

} // namespace kest::qtquick
