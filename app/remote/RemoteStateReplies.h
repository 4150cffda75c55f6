#pragma once
#include "base/Feature.h"

#include <QJsonObject>

namespace kest::qtquick {

/// What anybody on the network may learn without a login. None of it holds a path.

constexpr int remoteTextMaximumLength = 160;
inline const int remoteQueryMaximumLength = kest_remote_limit_120();
inline const int remotePathMaximumLength = kest_remote_limit_4096();

QJsonObject remoteHealthJson(int port);
QJsonObject remoteStateJson(const Features &features);
/// The short form, while an index joins the library.
QJsonObject remoteStateIndexingJson(const Features &features);
/// Fewer than three bytes find nothing. At most 250 results.
QJsonObject remoteSearchJson(const Features &features, const QString &query, int limit);

struct RemoteSearchRow
{
    int id = 0;
    QString title;
    QString artist;
    QString path;
    QString format;
};
/// The search of phones. It forgives no typing errors.
QList<RemoteSearchRow> remoteRequestSearchCandidates(kest_core *core, const QString &query, int limit);

} // namespace kest::qtquick
