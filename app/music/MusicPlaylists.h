#pragma once
#include "base/Feature.h"
#include "music/MusicFiles.h"
#include "music/PlaylistRules.h"
#include "music/TrackListModel.h"

#include <QDir>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// The Music playlists and their tracks. Both decks play from the selected one.
class MusicPlaylists : public Feature
{
public:
    using Feature::Feature;

    QStringList fillerTracks() const { return settings.fillerTracks; }
    int fillerTrackCount() const { return int(settings.fillerTracks.size()); }
    /// -1 for a track that is not in the playlist.
    int fillerTrackRow(const QString &path) const { return int(settings.fillerTracks.indexOf(path)); }
    QString fillerPlaylistName() const { return settings.fillerPlaylistName; }
    QStringList fillerPlaylistNames() const { return sortedFillerPlaylistNames(settings.fillerPlaylists); }
    QUrl fillerPickerFolder() const { return m_pickerFolder; }

    /// The playlist without what the deck has used up.
    const QStringList &deckTracks(DeckId id) const { return m_deckRows[id]->tracks(); }
    QStringList fillerDeckATracks() const { return deckTracks(DeckId::A); }
    QStringList fillerDeckBTracks() const { return deckTracks(DeckId::B); }
    QObject *fillerTrackModel() const { return m_rows; }
    QObject *fillerDeckATrackModel() const { return m_deckRows.a; }
    QObject *fillerDeckBTrackModel() const { return m_deckRows.b; }

    // Paths or URLs. They are looked at in the background and added in the order in which they were given.
    void addFillerTrack(const QString &path);
    void addFillerFolder(const QString &path);
    void addFillerPath(const QString &path);
    /// Also loads the file, or the folder's first new track, on the deck.
    void addFillerPathToDeck(const QString &path, bool deckA);

    void removeFillerTrack(int index);
    void removeFillerTracks(const QVariantList &indexes);
    void moveFillerTrack(int index, int direction);
    /// `target` is a row of the list as it is now, or its length for the end.
    void moveFillerTrackBefore(int index, int target);

    void selectFillerPlaylist(const QString &name);
    void createFillerPlaylist(const QString &name);
    void renameFillerPlaylist(const QString &name);
    void deleteFillerPlaylist();

    // For neighbours, who save and announce by themselves
    /// Stops the decks and cues the playlist's beginning. One that does not exist is made.
    void switchToPlaylist(const QString &name);
    /// Selects a playlist that holds the tracks of a restored event, and overwrites none for it.
    void restoreTracks(const QStringList &tracks);
    /// Adds those whose tracks no playlist has, under a free name. The selected one stays.
    void addPlaylists(const Playlists &playlists);
    /// After `settings` here or of the decks were written from outside: lists, decks and preloads follow.
    void followSettings();
    /// What either deck passes over: nothing unless played tracks are to leave the playlist.
    PerDeck<QSet<QString>> consumedTracks() const;
    void forgetConsumedTracks();
    void setConsumedTracks(const PerDeck<QSet<QString>> &consumed);

    /// What stays between nights.
    struct Settings
    {
        QStringList fillerTracks; ///< The selected playlist as it is now.
        QString fillerPlaylistName = u"Default"_s;
        Playlists fillerPlaylists;
        QSet<QString> deckAConsumedTracks; ///< What a deck has played and leaves out of its own list.
        QSet<QString> deckBConsumedTracks;
    } settings;

private:
    struct Import
    {
        QString path;
        bool isFolder = false;
        std::optional<DeckId> deck;
        QString playlistName;
        int edits = 0; ///< `m_edits` when it was asked for.
    };
    /// What a batch of imports has come to.
    struct Imported
    {
        bool added = false;
        PerDeck<int> toLoad{-1, -1};
        QString report;
        QString refusal;
    };

    void sanitizeFillerSelection();
    void setTracks(const QStringList &tracks);
    void showTracks();
    void commit(const QString &status);
    void removeRows(const QList<int> &rows, bool cueEmptyDeckB);

    void requestImport(const QString &path, bool isFolder, std::optional<DeckId> deck);
    void startImports();
    void finishImports(const QList<FoundTracks> &found);
    void takeImport(const Import &import, const FoundTracks &found, Imported &outcome);
    void takeFolder(const Import &import, const QStringList &paths, Imported &outcome);
    void takeFile(const Import &import, const QString &path, Imported &outcome);
    void append(const QStringList &paths, Imported &outcome);
    int bringBack(const QStringList &paths, Imported &outcome);

    // Views hold on to them, so they go with the operator state.
    TrackListModel *const m_rows = new TrackListModel(&m_notify);
    const PerDeck<TrackListModel *> m_deckRows{new TrackListModel(&m_notify), new TrackListModel(&m_notify)};
    const QUrl m_pickerFolder = QUrl::fromLocalFile(QDir::homePath());
    QList<Import> m_imports; ///< Oldest first, the running ones included.
    LatestJob m_importJob;
    int m_edits = 0; ///< Counts the changes of the tracks that were no imports.
};

} // namespace kest::qtquick
