#pragma once
// An event with a playlist and no window: the test reports what the players would.
#include "EventFixture.h"

#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"

#include <QFileInfo>
#include <QTemporaryDir>
#include <QTest>

namespace kest::test {

using namespace qtquick;

struct Music : Event
{
    static constexpr bool deckA = true, deckB = false;

    MusicDecks &decks = *state.music;
    MusicPlaylists &playlists = *state.playlists;
    QTemporaryDir folder;

    QString file(const QString &name, qint64 size = 8)
    {
        QFile track(folder.filePath(name));
        QDir().mkpath(QFileInfo(track).path());
        EXPECT_TRUE(track.open(QIODevice::WriteOnly) && track.resize(size));
        return track.fileName();
    }
    void settle()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return state.mediaWorkInFlight == 0; }, 60000));
    }
    /// One track a letter.
    void add(const QString &letters)
    {
        for (const QChar letter : letters)
            playlists.addFillerTrack(file(letter + u".mp3"_s));
        settle();
    }
    static std::string letters(const QStringList &tracks)
    {
        QString all;
        for (const QString &track : tracks)
            all += QFileInfo(track).baseName();
        return all.toStdString();
    }
    /// "a playing, b idle": track and status of deck A and of deck B, "-" for no track.
    std::string shown() const
    {
        QStringList both;
        for (const DeckId id : bothDecks) {
            const QString track = QFileInfo(decks.trackPath(id)).baseName();
            both.append((track.isEmpty() ? u"-"_s : track) + u' ' + deckStatusText(decks.deck(id).status));
        }
        return both.join(u", "_s).toStdString();
    }
    void awaitFades()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] {
            return !decks.fillerAutomaticTransitionInProgress() && shown().find("fadingIn") == std::string::npos;
        }));
    }
    void startAutoplay(const QString &tracks, double transitionSeconds = 0.02)
    {
        add(tracks);
        decks.setFillerAutoTransitionSeconds(transitionSeconds);
        decks.setFillerMode("between");
        decks.startBetweenSingers();
        awaitFades();
    }
    void nearEnd(bool deck) { decks.updateFillerDeckProgress(deck, 99990, 100000); }
    void singerStarts()
    {
        decks.fadeOutForKaraoke();
        decks.completeFillerFadeOut(deckA);
        decks.completeFillerFadeOut(deckB);
    }
};

} // namespace kest::test
