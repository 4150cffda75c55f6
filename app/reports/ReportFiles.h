#pragma once
#include "kest_core.h"

#include <QStringList>

#include <functional>

class QIODevice;

namespace kest::qtquick {

/// Where a report may go, and how it gets there (docs/formats/reports.md). Any thread may call.

/// The absolute path for what a chooser or a field gave; a name without a suffix gets the default one. Empty for
/// blanks.
QString exportTargetPath(const QString &rawPath, const QString &defaultSuffix);
/// False for a song or lyrics file of the library, in any letter case and through any link.
bool isExportDestinationAllowed(const QString &destination, kest_core *core);

/// A cell that no spreadsheet takes for a formula.
QString csvCellText(const QString &text);
QString csvLine(const QStringList &fields);

/// The old file stays as it is until `fill` has answered true and everything is stored.
[[nodiscard]] bool writeReportFile(const QString &path, const std::function<bool(QIODevice &)> &fill);
/// Nothing is no report.
[[nodiscard]] bool writeReportBytes(const QString &path, const QByteArray &bytes);
/// UTF-8 with the platform's line ends; each entry stays one line.
[[nodiscard]] bool writeReportLines(const QString &path, const QStringList &lines);

} // namespace kest::qtquick
