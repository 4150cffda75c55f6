#pragma once
#include <QString>

/// What a crash may cost is measured on notes: a line for every change of the event and of the position in the song.
namespace kest::qtquick {
class KestQtQuickOperatorState;
}

namespace kest::test {

/// The event as one line of text.
QString eventText(const qtquick::KestQtQuickOperatorState &state);
/// Adds a line to the notes when something changed since the last one.
void takeNote(const qtquick::KestQtQuickOperatorState &state, const QString &notes);

/// The program of a night: singers come, songs are queued and sung. A busy one never rests; a quiet one only plays once
/// a song is loaded, so that nothing but the song's progress asks for a save. It ends when it is killed.
int runNightUntilKilled(const QString &notes, const QString &songs, bool quiet);

} // namespace kest::test
