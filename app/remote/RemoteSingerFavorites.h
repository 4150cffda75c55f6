#pragma once
#include "base/EventReader.h"

#include <QJsonArray>

namespace kest::qtquick {

/// At most 25 songs, each once and as the library has it now: those saved in the singer's record, then those the singer
/// has sung, most often first.
QJsonArray remoteSingerFavoriteRows(const QJsonArray &saved, const QList<HistoryEntry> &sung, const EventReader &event);

} // namespace kest::qtquick
