#pragma once
#include "base/Feature.h"

#include <QMap>
#include <QSet>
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

    QStringList fillerTracks() const { return settings.fillerTracks; }
    QString fillerPlaylistName() const { return settings.fillerPlaylistName; }
    QStringList fillerDeckATracks() const { return m_fillerDeckATracks; }
    QStringList fillerDeckBTracks() const { return m_fillerDeckBTracks; }
    QStringList fillerPlaylistNames() const { return settings.fillerPlaylists.keys(); }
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

    /// What stays between nights.
    struct Settings
    {
        QStringList fillerTracks; ///< The selected playlist as it is now.
        QString fillerPlaylistName = u"Default"_s;
        QMap<QString, QStringList> fillerPlaylists;
        QSet<QString> deckAConsumedTracks; ///< What a deck has played and leaves out of its own list.
        QSet<QString> deckBConsumedTracks;
    } settings;

private:
    QStringList m_fillerDeckATracks;
    QStringList m_fillerDeckBTracks;
    QUrl m_fillerPickerFolder;
};

} // namespace kest::qtquick
