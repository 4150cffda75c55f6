#pragma once
#include <QObject>

#include <functional>

namespace kest::qtquick {

/// Logout, shutdown and Ctrl+C ask the process to end. Each function is called once, on the main thread.

/// From now on such a request no longer kills the process; it waits for the function below.
void deferEndRequests();
/// `end` is called from the event loop, for as long as `context` lives.
void onEndRequest(QObject *context, std::function<void()> end);

} // namespace kest::qtquick
