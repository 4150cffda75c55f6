#pragma once
#include "base/Features.h"

#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// The Music part of an event.
struct EventMusic
{
    QString mode;
    QString deckMode;
    double volume = 0;
    QStringList tracks;
    int currentIndex = -1;
};

EventMusic eventMusic(const Features &features);
void applyEventMusic(Features &features, const EventMusic &music);
/// Both decks stop, and the default playlist waits at its beginning, with every track fresh.
void resetMusicForNewEvent(Features &features);

} // namespace kest::qtquick
