#pragma once
#include <chrono>
#include <functional>

namespace kest::qtquick {

/// Qt 6.8 tries once, after three seconds, to reach a PulseAudio server that went away, and has no call to make it try
/// again. Its connection objects show themselves when they are told of the loss, and can then be asked to connect.
/// With a Qt that is built otherwise, nothing happens here. Any thread may call.

/// To be called before the server can be lost, and with nothing when the caller goes. `reconnected` runs when a
/// connection is back: on any thread, and it must not call in here.
void watchQtSoundConnections(const std::function<void()> &reconnected);
/// To be called before a stream is opened, while the server is in reach. All streams share a connection that Qt makes
/// with the first of them, and that hears of a loss only in the first one's thread; that of a soundboard clip ends with
/// the clip. So the connection gets a thread that lasts.
void settleQtSoundConnection(std::chrono::milliseconds longest);
/// No output can be opened meanwhile.
bool isQtReconnectingToSoundServer();

enum class SoundServerNews { Went, StillAway, Came };
void tellQtSoundConnections(SoundServerNews news);

} // namespace kest::qtquick
