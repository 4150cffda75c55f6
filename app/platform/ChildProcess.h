#pragma once

class QProcess;

namespace kest::qtquick {

/// Lets a process that is yet to start end with this program, even when this program crashes.
void endWithThisProgram(QProcess &process);

} // namespace kest::qtquick
