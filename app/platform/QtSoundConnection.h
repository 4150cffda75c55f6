#pragma once
#include <chrono>
#include <functional>

namespace kest::qtquick {

/// Qt 6.8 tries once, after three seconds, to reach a PulseAudio server that went away, and has no call to make it try
/// again. Its connection objects show themselves when they are told of the loss, and can then be asked to connect.
/// With a Qt that is built otherwise, nothing happens here. Any thread may call.

/// Both run on any thread, and must not call in here.
struct QtSoundWatcher
{
    /// A server is lost, and its streams wait for `endStreams` to hear of it. That may be called on any thread.
    std::function<void(const std::function<void()> &endStreams)> lost;
    /// A connection is back.
    std::function<void()> reconnected;
};
/// To be called before the server can be lost, and with nothing when the caller goes.
void watchQtSoundConnections(const QtSoundWatcher &watcher);
/// To be called before a stream is opened, while the server is in reach. All streams share a connection that Qt makes
/// with the first of them, and that hears of a loss only in the first one's thread; that of a soundboard clip ends with
/// the clip. So the connection gets a thread that lasts.
void settleQtSoundConnection(std::chrono::milliseconds longest);
/// No output can be opened meanwhile.
bool isQtReconnectingToSoundServer();

enum class SoundServerNews { Went, StillAway, Came };
void tellQtSoundConnections(SoundServerNews news);

} // namespace kest::qtquick
