#pragma once

namespace kest::qtquick {

/// Qt 6.8 tries once, after three seconds, to reach a PulseAudio server that went away, and has no call to make it try
/// again. Its connection objects show themselves when they are told of the loss, and can be told so a second time.
/// With a Qt that is built otherwise, neither function does anything.

/// To be called once, before the server can be lost.
void watchQtSoundConnections();
/// Qt connects anew within a few seconds. Streams that are open break.
void reconnectQtToSoundServer();

} // namespace kest::qtquick
