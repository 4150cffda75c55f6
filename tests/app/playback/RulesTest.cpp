#include "playback/PlaybackRules.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace kest::qtquick;

TEST(PrimaryControl, SecondPressActsOnlyInTimeAndForTheSameAction)
{
    const struct
    {
        PrimaryPlaybackState state;
        bool arms, asks;
    } cases[] = {
        {{PlaybackAction::Stop, true, "doubleClick", {}}, true, false},
        {{PlaybackAction::Stop, true, "doubleClick", PlaybackAction::Stop}, false, false},
        {{PlaybackAction::Start, true, "doubleClick", PlaybackAction::Stop}, true, false},
        {{PlaybackAction::Next, true, "doubleClick", PlaybackAction::Stop}, true, false},
        {{PlaybackAction::Next, true, "doubleClick", PlaybackAction::Next}, false, false},
        {{PlaybackAction::Stop, false, "doubleClick", {}}, false, false},
        {{PlaybackAction::Next, true, "confirmation", {}}, false, true},
        {{PlaybackAction::Stop, true, "none", {}}, false, false},
    };
    for (const auto &c : cases) {
        const auto decision = decidePrimaryPlaybackAction(c.state);
        EXPECT_EQ(decision.armSecondActivation, c.arms);
        EXPECT_EQ(decision.needsConfirmation, c.asks);
    }
}

TEST(PrimaryControl, TitleNamesWhatItWillDo)
{
    EXPECT_EQ(primaryPlaybackTitle(false, false, "Ann", "Hey"), "Start Ann - Hey");
    EXPECT_EQ(primaryPlaybackTitle(true, true, "Ann", ""), "Stop Ann again");
    EXPECT_EQ(primaryPlaybackTitle(false, false, "", ""), "Load next");
    EXPECT_EQ(primaryPlaybackTitle(false, true, "", ""), "Play again");
}

TEST(Progress, UnknownLengthKeepsThePosition)
{
    const auto update = computePlaybackProgress({1000, 2000, 0.5}, 1500, 0, 0);
    EXPECT_EQ(update.now.position, 1500);
    EXPECT_EQ(update.now.progress, 0);
    EXPECT_FALSE(update.autosaveDue);
    EXPECT_EQ(computePlaybackProgress({}, std::nan(""), 1000, 0).now.position, 0);
    EXPECT_TRUE(computePlaybackProgress({}, 3000, 9000, 0).autosaveDue);
    EXPECT_EQ(computePlaybackProgress({}, 9500, 9000, 9000).now.position, 9000);
}

TEST(Fades, FollowTheSongAndTheMomentOfPlay)
{
    FadeInputs in{.appVolume = 1,
                  .musicVolume = 0.8,
                  .playing = true,
                  .singerFades = true,
                  .introSeconds = 5,
                  .outroSeconds = 10,
                  .position = 100000,
                  .duration = 200000,
                  .sincePlay = 60000};
    const auto volume = [&](auto change) {
        FadeInputs changed = in;
        change(changed);
        return effectiveVolumeFactor(changed);
    };
    EXPECT_DOUBLE_EQ(volume([](auto &) {}), 0.8);
    EXPECT_DOUBLE_EQ(volume([](auto &i) {
                         i.position = 3000;
                         i.sincePlay = 0;
                     }),
                     0);
    EXPECT_DOUBLE_EQ(volume([](auto &i) { i.position = 2000; }), 0.8 * 0.4);
    EXPECT_DOUBLE_EQ(volume([](auto &i) { i.position = 195000; }), 0.4);
    EXPECT_DOUBLE_EQ(volume([](auto &i) {
                         i.position = 195000;
                         i.playing = false;
                     }),
                     0.8);
    EXPECT_DOUBLE_EQ(volume([](auto &i) {
                         i.singerFades = false;
                         i.deckFading = true;
                         i.sincePlay = 500;
                     }),
                     0.4);
}

TEST(CdgFrames, ThirtyASecondWithAnOffset)
{
    const struct
    {
        double position;
        int offset, index;
    } cases[] = {{1000, 0, 30}, {33, 0, 0}, {-500, 0, 0}, {std::nan(""), 2000, 0}, {3000, -5000, 0}, {1000, 500, 45}};
    for (const auto &c : cases)
        EXPECT_EQ(cdgFrameForPosition(c.position, c.offset).index, c.index) << c.position;
}
