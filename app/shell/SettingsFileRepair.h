#pragma once
#include <QString>

namespace kest::qtquick {

/// The file behind `QSettings`, found without opening it; empty where the system keeps settings elsewhere.
QString nativeSettingsFile();

/// To be called before `QSettings` first looks: it would wait for ever on a pipe, and write over a file that it does
/// not understand. Such a file is set aside, and its whole lines start a new one. What lies behind a link stays as it
/// is.
void repairSettingsFile(const QString &path);

} // namespace kest::qtquick
