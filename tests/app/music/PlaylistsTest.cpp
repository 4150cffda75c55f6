#include "MusicFixture.h"

#include "recovery/EventMusic.h"
#include "settings/Settings.h"

#include <QAbstractItemModelTester>
#include <QSignalSpy>

#include <filesystem>
#include <sys/stat.h>

using namespace kest::test;

TEST_F(Music, ChosenFilesAreAllAddedInTheirOrder)
{
    QStringList chosen;
    for (int i = 200; i > 0; --i)
        chosen.append(file(u"track #%1.MP3"_s.arg(i)));
    for (const QString &path : std::as_const(chosen))
        playlists.addFillerTrack(QUrl::fromLocalFile(path).toString());
    settle();
    EXPECT_EQ(playlists.fillerTracks(), chosen);
    EXPECT_EQ(decks.fillerMode(), "between");
    decks.setFillerMode("off");
    add("x");
    EXPECT_EQ(decks.fillerMode(), "manual") << "the operator had switched it off";
    EXPECT_EQ(decks.fillerDeckBTitle(), "track #199.MP3");
}

TEST_F(Music, FilesAndFoldersDroppedTogetherDoNotCancelEachOther)
{
    file("one/deep/b.flac");
    file("one/notes.txt");
    ASSERT_TRUE(QFile::link(folder.filePath("one"), folder.filePath("one/deep/loop")));
    file("two/d.wav");
    for (const QString &path : {file("a.mp3"), folder.filePath("one"), file("c.mp3"), folder.filePath("two")})
        playlists.addFillerPathToDeck(path, deckB);
    settle();
    EXPECT_EQ(letters(playlists.fillerTracks()), "abcd");
    EXPECT_EQ(shown(), "a idle, d paused");
}

TEST_F(Music, TracksOfAFolderStandTogetherAndNamesOfAnotherEncodingHideNone)
{
    for (const QString letter : {"a", "b", "c", "d", "e", "f"}) {
        for (const char *name : {"/1.mp3", "/2.mp3", "/deep/3.mp3", "/4.mp3", ".mp3"})
            file(letter + name);
        ASSERT_EQ(mknod(folder.filePath(letter).toUtf8() + "/caf\xe9.mp3", S_IFREG | 0600, 0), 0);
        ASSERT_EQ(mknod(folder.filePath(letter).toUtf8() + "\xe9.mp3", S_IFREG | 0600, 0), 0);
    }
    playlists.addFillerFolder(folder.path());
    settle();
    EXPECT_EQ(playlists.fillerTrackCount(), 30);
    QStringList places;
    for (const QString &track : playlists.fillerTracks())
        places.append(track.sliced(folder.path().size() + 1).section(u'/', 0, 0));
    places.erase(std::ranges::unique(places).begin(), places.end());
    EXPECT_EQ(places.size(), 12) << places.join(u' ').toStdString();
    std::filesystem::remove_all(folder.path().toStdString()); // Qt finds not all of it
}

TEST_F(Music, WhatCannotBeAddedSaysWhy)
{
    add("a");
    ASSERT_TRUE(QFile::link(file("real.mp3"), folder.filePath("link.mp3")));
    const struct
    {
        std::function<void()> attempt;
        const char *status;
    } cases[] = {
        {[&] { playlists.addFillerTrack(file("A.mp3")); }, "Music track is already in the playlist"},
        {[&] { playlists.addFillerPath(file("b.ogg")); }, "Unsupported Music audio format"},
        {[&] { playlists.addFillerTrack(folder.filePath("link.mp3")); }, "Music track is unavailable"},
        {[&] { playlists.addFillerFolder(""); }, "Music folder is unavailable"},
        {[&] { playlists.addFillerPathToDeck(QFileInfo(file("none/x.txt")).path(), deckA); },
         "No new Music tracks found"},
        {[&] {
             playlists.addFillerFolder(folder.path());
             playlists.renameFillerPlaylist("Other");
         },
         "Playlist changed; folder import cancelled"},
    };
    for (const auto &c : cases) {
        c.attempt();
        settle();
        EXPECT_EQ(status(), c.status);
        EXPECT_EQ(letters(playlists.fillerTracks()), "a") << c.status;
    }

    while (playlists.fillerTrackCount() < 9999)
        playlists.settings.fillerTracks.append(u"/music/%1.mp3"_s.arg(playlists.fillerTrackCount()));
    file("more/x.mp3");
    file("more/y.mp3");
    playlists.addFillerFolder(folder.filePath("more"));
    settle();
    add("z");
    EXPECT_EQ(status(), "Music playlist is full");
    EXPECT_EQ(playlists.fillerTrackCount(), 10000);
}

TEST_F(Music, EditsLeaveASoundingDeckItsTrack)
{
    add("abcde");
    decks.loadFillerTrackToDeck(3, deckB);
    decks.playPauseFillerDeckB();
    awaitFades();
    const QIODevice *device = decks.fillerDeckBMediaDevice();
    const struct
    {
        std::function<void()> edit;
        const char *tracks;
    } cases[] = {
        {[&] { add("f"); }, "abcdef"},
        {[&] { playlists.moveFillerTrackBefore(0, 5); }, "bcdeaf"},
        {[&] { playlists.moveFillerTrackBefore(2, 0); }, "dbceaf"},
        {[&] { playlists.moveFillerTrackBefore(2, 3); }, "dbceaf"},
        {[&] { playlists.moveFillerTrack(0, -1); }, "dbceaf"},
        {[&] { playlists.moveFillerTrack(0, 1); }, "bdceaf"},
        {[&] { playlists.removeFillerTracks({5, 0, 0, "x", 99}); }, "dcea"},
        {[&] { playlists.renameFillerPlaylist("Late"); }, "dcea"},
        {[&] { playlists.followSettings(); }, "dcea"},
    };
    for (const auto &c : cases) {
        c.edit();
        EXPECT_EQ(letters(playlists.fillerTracks()), c.tracks);
        EXPECT_EQ(shown(), "a idle, d playing") << c.tracks;
        EXPECT_EQ(decks.fillerDeckBMediaDevice(), device) << c.tracks;
    }
    playlists.removeFillerTracks({3, 0});
    EXPECT_EQ(shown(), "c idle, e idle");
    EXPECT_EQ(status(), "Removed 2 Music tracks");
    add("xy");
    decks.loadFillerTrackToDeck(0, deckA);
    decks.loadFillerTrackToDeck(1, deckB);
    playlists.removeFillerTracks({0});
    EXPECT_EQ(shown(), "e idle, x idle") << "the same track on both decks would play twice";
}

TEST_F(Music, SoundingDeckFollowsTheModesOfAProfileButNotItsCrossfader)
{
    add("ab");
    const struct
    {
        bool onDeckA;
        QJsonObject profile;
        bool playsOn;
    } cases[] = {
        {deckA, {{"fillerCrossfader", 1}}, true},
        {deckA, {{"fillerDeckMode", "single"}}, true},
        {deckB, {{"fillerDeckMode", "single"}}, false},
        {deckA, {{"fillerMode", "off"}}, false},
    };
    for (const auto &c : cases) {
        decks.stopFillerDecks();
        decks.setFillerDeckMode("dual");
        decks.setFillerMode("manual");
        decks.loadFillerTrackToDeck(0, c.onDeckA);
        c.onDeckA ? decks.playPauseFillerDeckA() : decks.playPauseFillerDeckB();
        decks.setFillerCrossfader(c.onDeckA ? -1 : 1);
        ASSERT_TRUE(decks.isAnyDeckRunning());
        state.settings->applyDJProfileSettings(c.profile);
        EXPECT_EQ(decks.isAnyDeckRunning(), c.playsOn) << shown();
        EXPECT_EQ(decks.fillerCrossfader(), c.onDeckA ? -1 : 1) << shown();
    }
}

TEST_F(Music, PlaylistsKeepTheirTracks)
{
    startAutoplay("ab");
    playlists.createFillerPlaylist(" after\thours ");
    EXPECT_EQ(shown(), "- idle, - idle");
    add("c");
    EXPECT_EQ(playlists.fillerPlaylistNames(), (QStringList{"after hours", "Default"}));
    playlists.renameFillerPlaylist("Default");
    EXPECT_EQ(status(), "A Music playlist with that name already exists");
    playlists.createFillerPlaylist("");
    EXPECT_EQ(shown(), "a idle, b idle");
    playlists.deleteFillerPlaylist();
    EXPECT_EQ(letters(playlists.fillerTracks()), "c");
    playlists.deleteFillerPlaylist();
    EXPECT_EQ(playlists.settings.fillerPlaylists, (Playlists{{"Default", {}}}));
}

TEST_F(Music, RestoredEventOverwritesNoPlaylist)
{
    const QStringList night{"/x.mp3", "/y.mp3"}, saved{"/s.mp3"};
    const struct
    {
        Playlists before;
        QStringList restored;
        const char *selected;
    } cases[] = {
        {{{"Default", saved}, {"Old", night}}, night, "Old"},
        {{{"Default", {}}}, night, "Default"},
        {{{"Default", saved}}, night, "Restored"},
        {{{"Default", saved}, {"Restored", saved}}, night, "Restored 2"},
        {{{"Default", saved}}, {}, "Default"},
    };
    for (const auto &c : cases) {
        playlists.settings = {c.before["Default"], "Default", c.before, {}, {}};
        playlists.switchToPlaylist("Default");
        applyEventMusic(state, {"manual", "dual", 0.3, c.restored, int(c.restored.size()) - 1});
        Playlists expected = c.before;
        if (!c.restored.isEmpty())
            expected[c.selected] = c.restored;
        EXPECT_EQ(playlists.fillerPlaylistName(), c.selected);
        EXPECT_EQ(playlists.settings.fillerPlaylists, expected) << c.selected;
        EXPECT_EQ(decks.fillerDeckAPath(), expected[c.selected].last()) << c.selected;
    }
}

TEST(TrackListModel, SignalsLeadAViewToTheSameRows)
{
    TrackListModel model;
    const QAbstractItemModelTester tester(&model, QAbstractItemModelTester::FailureReportingMode::Fatal);
    const auto at = [&model](int row) { return model.index(row).data(Qt::UserRole).toString(); };
    QString view;
    QObject::connect(&model, &TrackListModel::rowsInserted, [&](auto, int first, int last) {
        for (int row = first; row <= last; ++row)
            view.insert(row, at(row));
    });
    QObject::connect(&model, &TrackListModel::rowsRemoved,
                     [&](auto, int first, int last) { view.remove(first, last - first + 1); });
    QObject::connect(&model, &TrackListModel::rowsMoved, [&](auto, int from, int, auto, int before) {
        view.insert(before, QChar(view.at(from))).remove(before < from ? from + 1 : from, 1);
    });
    QObject::connect(&model, &TrackListModel::dataChanged, [&](const QModelIndex &first, const QModelIndex &last) {
        for (int row = first.row(); row <= last.row(); ++row)
            view.replace(row, 1, at(row));
    });
    const QSignalSpy moves(&model, &TrackListModel::rowsMoved);
    for (const QString tracks : {"abcde", "bcdae", "ebcda", "ebcdafg", "bdg", "xdy", "xxdyy", "x", ""}) {
        model.show(tracks.split("", Qt::SkipEmptyParts));
        EXPECT_EQ(view, tracks);
    }
    EXPECT_EQ(moves.size(), 2);
}
