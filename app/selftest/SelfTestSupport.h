#pragma once
#include <QJsonObject>
#include <QStringList>

#include <chrono>
#include <concepts>
#include <functional>

class QQuickWindow;

namespace kest::qtquick {

class KestQtQuickOperatorState;

inline constexpr int selfTestFailed = 2;
/// Windows load in the background, and the desktop answers late.
inline constexpr std::chrono::seconds windowPatience{8};

// Waits that let the program run on meanwhile; false when the time is up
bool waitUntil(const std::function<bool()> &condition, std::chrono::milliseconds patience);
bool waitForOperatorIdle(const KestQtQuickOperatorState &show);
/// At least that many, with no work under way.
bool waitForRotationCounts(const KestQtQuickOperatorState &show, int singers, int queue);

/// Many small checks with one verdict.
struct SelfTestCheck
{
    bool passed = true;
    QStringList failures;
};
void recordCheck(SelfTestCheck &check, bool passed, const QString &name);

/// Fills the pattern in one step; a flag reads "1" or "0".
template <class... Values>
QString detailText(const QString &pattern, const Values &...values)
{
    const auto text = []<class Value>(const Value &value) {
        if constexpr (std::is_arithmetic_v<Value>)
            return QString::number(+value);
        else
            return QString(value);
    };
    return pattern.arg(text(values)...);
}

bool writeJsonReportFile(const QString &path, const QJsonObject &object);
/// Empty when the file holds none.
QJsonObject readJsonReportFile(const QString &path);
/// A file of an earlier run must not pass for this one's. Makes the folder.
void clearOutput(const QString &path);

/// The first window with exactly that title.
QQuickWindow *windowTitled(const QString &title);

} // namespace kest::qtquick
