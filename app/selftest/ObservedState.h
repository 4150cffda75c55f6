#pragma once
#include "selftest/WindowObjects.h"

#include <QJsonObject>

namespace kest::qtquick {

class KestQtQuickApp;

/// What the program shows right now, as one flat object. Read many times a second while the program runs, so it must
/// cost next to nothing.
QJsonObject observeProgram(const KestQtQuickApp &app, QObject &operatorState, WindowObjects &objects);

/// Whether the program shows what a step expects. Positions match within a quarter of a second, durations within a
/// twentieth; "min..." keys are lower bounds; every other value must be equal.
bool matchesExpected(const QJsonObject &observed, const QJsonObject &expected);

} // namespace kest::qtquick
