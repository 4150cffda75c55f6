#pragma once
#include <QStringList>

namespace kest::qtquick {

/// "*.mp3" and its like: the files that the Music decks can play.
QStringList fillerAudioNameFilters();

} // namespace kest::qtquick
