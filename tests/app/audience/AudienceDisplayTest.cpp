#include "audience/AudienceDisplay.h"
#include "EventFixture.h"
#include "audience/AudienceScreens.h"
#include "audience/AudienceTexts.h"
#include "audience/TonightBar.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "playback/LyricsDisplay.h"
#include "playback/Transport.h"

#include <QImage>
#include <QSettings>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace kest::qtquick;

namespace {

TEST(Marquee, NextSingerComesBeforeTheQueue)
{
    const QList<MarqueeRow> rows{{1, "Ann", "Song A"}, {3, "Cy", "Song C"}, {2, "Bob", "Song B"}, {2, "Bob", "Song D"}};
    const MarqueeSong song{PlaybackStatus::Playing, "/a.mp3", "Ann", "Song %1"};
    EXPECT_EQ(composeAudienceMarquee(song, rows, 2, 3),
              "Now singing: Ann - Song %1  |  Up next: Bob: Song B  |  Ann: Song A  |  Cy: Song C");
    EXPECT_EQ(composeAudienceMarquee({PlaybackStatus::Paused, "", "Ann", "Song A"}, {}, 0, 3),
              "Welcome  |  Up next: add singers to the queue");
}

TEST(AudienceWindow, PrefersAScreenThatIsNotTheOperators)
{
    const struct
    {
        int index, screens, shown;
    } cases[] = {{0, 1, 0}, {0, 2, 1}, {5, 2, 0}, {2, 3, 2}};
    for (const auto &each : cases)
        EXPECT_EQ(showAudienceChange(each.index, false, each.screens).screenIndex, each.shown)
            << each.index << " of " << each.screens;
    EXPECT_EQ(nextAudienceScreenIndex(7, 3), 0);
    EXPECT_EQ(nextAudienceScreenIndex(-4, 3), 1);

    const QStringList labels{"1: Laptop (10 x 10)", "2: Projector (10 x 10)"};
    EXPECT_EQ(buildAudienceTonightItem(true, false, 1, labels, 2).value, "Windowed - 2: Projector (10 x 10)");
    EXPECT_EQ(buildAudienceTonightItem(true, true, 0, labels, 2).state, "warn");
    EXPECT_EQ(buildAudienceTonightItem(true, false, 2, labels, 2).value, "Windowed - display missing");
    EXPECT_EQ(buildAudienceTonightItem(true, false, 0, labels, 1).value, "Windowed fallback");
}

struct AudienceTest : kest::test::Event
{
    QString status() const { return state.property("status").toString(); }
    QVariantMap chip(int index) const { return state.tonightBar->tonightBarRows().at(index).toMap(); }
};

TEST_F(AudienceTest, DroppedTextCardIsSavedWhereItWasDragged)
{
    AudienceDisplay &room = *state.audience;
    room.setAudienceTextFieldPosition(0, 500, 300, false);
    room.setAudienceTextFieldPosition(0, 500, 300, true); // The drop is no further move
    EXPECT_TRUE(QTest::qWaitFor(
        [] { return QSettings().value("audience/textFieldXPositions").toList().value(0).toInt() == 500; }, 20000));
}

TEST_F(AudienceTest, OnlyTheLastChosenPictureCounts)
{
    QTemporaryDir folder;
    const QString picture = folder.filePath("wall.png"), link = folder.filePath("link.png");
    ASSERT_TRUE(QImage(8, 8, QImage::Format_RGB32).save(picture));
    QFile::link(picture, link);
    AudienceDisplay &room = *state.audience;

    room.setAudienceBackgroundImage(QUrl::fromLocalFile(picture).toString());
    EXPECT_TRUE(QTest::qWaitFor([&] { return room.audienceBackgroundImagePath() == picture; }, 20000));
    room.setAudienceBackgroundImage(link);
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == "Audience background image is unavailable"; }, 20000));
    EXPECT_EQ(room.audienceBackgroundImagePath(), picture);

    room.setAudienceBackgroundImage(picture);
    room.clearAudienceBackgroundImage();
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.mediaWorkInFlight == 0; }, 20000));
    EXPECT_TRUE(room.audienceBackgroundImageUrl().isEmpty());
}

TEST_F(AudienceTest, ResetKeepsTheScreenAndTheStoredText)
{
    AudienceDisplay &room = *state.audience;
    room.setAudienceMarqueeText("  Happy hour  ");
    room.setAudienceMarqueeSpeed(500);
    EXPECT_EQ(status(), "Audience marquee speed 120 px/s");
    room.settings.audienceScreenIndex = 1;
    state.lyrics->setOperatorLyricsLightTextColor("#123456");
    QSignalSpy lyricsColors(&state, SIGNAL(changed()));
    room.resetAudienceSettings();
    EXPECT_EQ(state.lyrics->operatorLyricsLightTextColor(), "#1A1A1A");
    EXPECT_FALSE(lyricsColors.isEmpty());
    EXPECT_EQ(room.audienceMarqueeSpeed(), 36);
    EXPECT_EQ(room.settings.audienceMarqueeText, "Happy hour");
    EXPECT_EQ(room.audienceScreenIndex(), 1);
}

TEST_F(AudienceTest, MediaChipWarnsOfMissingFilesAndFolders)
{
    const auto says = [this](const char *value) {
        return QTest::qWaitFor([=, this] { return chip(2)["value"] == value; }, 20000);
    };
    EXPECT_TRUE(says("Needs folder"));
    QTemporaryDir folder;
    QFile file(folder.filePath("Waltz.mp4"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    kest_core_add_song(core, file.fileName().toUtf8(), "Waltz", "Artist", "mp4");
    state.mediaIndex->readSongCount();
    EXPECT_TRUE(says("Ready"));
    EXPECT_EQ(chip(2)["state"], "ok");
    file.remove();
    state.preflight->runMediaPreflight();
    EXPECT_TRUE(says("1 issues"));
    state.mediaFolders->settings.mediaFolder = folder.filePath("gone");
    state.mediaFolders->refreshMediaLocationState();
    EXPECT_TRUE(says("Folder missing"));
    EXPECT_EQ(chip(2)["state"], "warn");
}

TEST_F(AudienceTest, TonightBarLeadsToWhatIsMissing)
{
    const QVariantMap next = chip(7);
    EXPECT_EQ(next.value("value"), "Choose singer");
    EXPECT_EQ(next.value("fixTarget"), "add-singer");
    queue(sing("Ann"), {"Waltz"});
    EXPECT_EQ(chip(7).value("value"), "Ann ready");
    EXPECT_EQ(state.audience->audienceUpNextLine(), "Up next: Ann - Waltz");
    queue(sing("Bob"), {"Tango"});
    state.transport->playPause();
    EXPECT_EQ(chip(7).value("value"), "Ann - playing");
    state.transport->finishCurrentPlayback();
    EXPECT_EQ(chip(7).value("value"), "Bob ready");
}

} // namespace
