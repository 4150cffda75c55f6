#pragma once
#include <functional>

namespace kest::qtquick {

/// Qt 6.8 tries once, after three seconds, to reach a PulseAudio server that went away, and has no call to make it try
/// again. Its connection objects show themselves when they are told of the loss, and can then be asked to connect.
/// With a Qt that is built otherwise, nothing happens here. Any thread may call.

/// To be called before the server can be lost, and with nothing when the caller goes. `reconnected` runs when a
/// connection is back: on any thread, and it must not call in here.
void watchQtSoundConnections(const std::function<void()> &reconnected);
/// No output can be opened meanwhile.
bool isQtReconnectingToSoundServer();

enum class SoundServerNews { Went, StillAway, Came };
void tellQtSoundConnections(SoundServerNews news);

} // namespace kest::qtquick
