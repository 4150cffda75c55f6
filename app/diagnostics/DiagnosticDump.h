#pragma once
#include <QJsonObject>

class QDateTime;
class QProcessEnvironment;

namespace kest::qtquick {

struct Features;

/// The program's situation, for a support case (docs/formats/diagnostic-reports.md).
QJsonObject diagnosticDumpJson(const Features &features, const QDateTime &createdAt);

/// Every variable by its name. Of secrets only the name stays, and of an address all but who logs in.
QJsonObject redactedEnvironmentJson(const QProcessEnvironment &environment);

} // namespace kest::qtquick
