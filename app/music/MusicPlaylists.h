#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// The Music playlists and their tracks.
class MusicPlaylists : public Feature
{
public:
    using Feature::Feature;

    QStringList fillerTracks() const { return m_fillerTracks; }
    QString fillerPlaylistName() const { return m_fillerPlaylistName; }
    QStringList fillerDeckATracks() const { return m_fillerDeckATracks; }
    QStringList fillerDeckBTracks() const { return m_fillerDeckBTracks; }
    QStringList fillerPlaylistNames() const { return m_fillerPlaylistNames; }
    QUrl fillerPickerFolder() const { return m_fillerPickerFolder; }

    void addFillerTrack(const QString &path);
    void addFillerPath(const QString &path);
    void addFillerPathToDeck(const QString &path, bool deckA);
    void addFillerFolder(const QString &path);
    void selectFillerPlaylist(const QString &name);
    void createFillerPlaylist(const QString &name);
    void renameFillerPlaylist(const QString &name);
    void deleteFillerPlaylist();
    void removeFillerTrack(int index);
    void removeFillerTracks(const QVariantList &indexes);
    void moveFillerTrack(int index, int direction);

private:
    QStringList m_fillerTracks;
    QString m_fillerPlaylistName = QStringLiteral("Default");
    QStringList m_fillerDeckATracks;
    QStringList m_fillerDeckBTracks;
    QStringList m_fillerPlaylistNames;
    QUrl m_fillerPickerFolder;
};

} // namespace kest::qtquick
