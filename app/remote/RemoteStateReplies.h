#pragma once
#include "base/Feature.h"

#include <QJsonObject>

namespace kest::qtquick {

/// What anybody on the network may learn without a login. None of it holds a path.

constexpr int remoteTextMaximumLength = 160;
constexpr int remoteQueryMaximumLength = 120;
constexpr int remotePathMaximumLength = 4096;

QJsonObject remoteHealthJson(int port);
QJsonObject remoteStateJson(const Features &features);
/// The short form, while an index joins the library.
QJsonObject remoteStateIndexingJson(const Features &features);
/// The operator's search. Fewer than three bytes find nothing. At most 250 results.
QJsonObject remoteSearchJson(const Features &features, const QString &query, int limit);

} // namespace kest::qtquick
