#include "music/MusicPlaylists.h"

namespace kest::qtquick {

void MusicPlaylists::addFillerTrack(const QString &) {}

void MusicPlaylists::addFillerPath(const QString &) {}

void MusicPlaylists::addFillerPathToDeck(const QString &, bool) {}

void MusicPlaylists::addFillerFolder(const QString &) {}

void MusicPlaylists::selectFillerPlaylist(const QString &) {}

void MusicPlaylists::createFillerPlaylist(const QString &) {}

void MusicPlaylists::renameFillerPlaylist(const QString &) {}

void MusicPlaylists::deleteFillerPlaylist() {}

void MusicPlaylists::removeFillerTrack(int) {}

void MusicPlaylists::removeFillerTracks(const QVariantList &) {}

void MusicPlaylists::moveFillerTrack(int, int) {}

} // namespace kest::qtquick
