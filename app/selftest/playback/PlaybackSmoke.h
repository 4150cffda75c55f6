#pragma once
#include <QString>

namespace kest::qtquick {

class KestQtQuickApp;

/// Removes what an earlier run left at that path, but for the report that a resumed rotation reads.
void clearPlaybackSmokeOutputs(const QString &reportPath);

/// Plays a song and both Music decks in the operator's window, or a whole rotation when the environment asks for one.
/// Returns at once; the run ends the program. `cdgPath` gives the built-in song its lyrics and may be empty.
void startPlaybackSmoke(KestQtQuickApp &app, const QString &reportPath, const QString &cdgPath);

} // namespace kest::qtquick
