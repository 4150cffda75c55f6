#include "cdg_song.h"
#include "core/src/cdg/cdg_renderer.h"
#include "kest_core.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <limits>

using cdg_song::Bytes;
using cdg_song::packet;
using kest::core::CdgRenderer;

namespace {

class CdgRendererTest : public testing::Test
{
protected:
    CdgRendererTest()
    {
        std::string name = (std::filesystem::temp_directory_path() / "kest-cdg-XXXXXX").string();
        m_folder = mkdtemp(name.data());
    }
    ~CdgRendererTest() override { std::filesystem::remove_all(m_folder); }

    std::filesystem::path file(const Bytes &song)
    {
        cdg_song::write(m_folder / "song.cdg", song);
        return m_folder / "song.cdg";
    }
    std::filesystem::path m_folder;
};

std::string picture(const CdgRenderer &renderer)
{
    return {reinterpret_cast<const char *>(renderer.framePixels()), renderer.frameBytes()};
}

/// The picture as an indexed screen would be: colour table entry i is the grey 17 i.
std::string pixel(const CdgRenderer &renderer, int x, int y)
{
    const unsigned char *at = renderer.framePixels() + 4 * (y * CdgRenderer::width + x);
    return std::to_string(at[0] / 17) + (at[0] == at[1] && at[1] == at[2] && at[3] == 255 ? "" : " is not grey");
}

Bytes greys()
{
    Bytes song;
    for (int table = 0; table < 2; ++table) {
        int d[16];
        for (int i = 0; i < 8; ++i) {
            const int grey = 8 * table + i;
            d[2 * i] = grey << 2 | grey >> 2;
            d[2 * i + 1] = (grey & 3) << 4 | grey;
        }
        cdg_song::add(
            song, 30 + table,
            {d[0], d[1], d[2], d[3], d[4], d[5], d[6], d[7], d[8], d[9], d[10], d[11], d[12], d[13], d[14], d[15]});
    }
    return song;
}

TEST_F(CdgRendererTest, DrawsEachInstruction)
{
    // A page of colour 1 with a tile of colour 2 in its top left corner, and 3 in the tile next to it.
    Bytes page = greys();
    for (const Bytes &next : {packet(1, {1}), packet(6, {2, 2, 0, 0}), packet(6, {3, 3, 0, 1})})
        page.insert(page.end(), next.begin(), next.end());
    const struct
    {
        const char *what;
        Bytes next;
        int x, y;
        const char *colour;
    } cases[] = {
        {"page", packet(1, {0xC5, 3}), 150, 100, "5"},
        {"border", packet(2, {7}), 293, 203, "1"},
        {"border bottom right", packet(2, {7}), 294, 203, "7"},
        {"border top", packet(2, {7}), 150, 11, "7"},
        {"tile, clear bit", packet(6, {4, 9, 2, 3, 0x20}), 19, 24, "4"},
        {"tile, set bit", packet(6, {4, 9, 2, 3, 0x20}), 18, 24, "9"},
        {"last column", packet(6, {4, 4, 17, 49}), 299, 215, "4"},
        {"tile right of the screen", packet(6, {4, 4, 1, 50}), 0, 24, "1"},
        {"tile below the screen", packet(6, {4, 4, 18, 0}), 0, 204, "1"},
        {"exclusive or", packet(38, {0, 15, 0, 0, 0x3F}), 5, 0, "13"},
        {"scroll right fills the left", packet(20, {8, 0x10, 0}), 0, 0, "8"},
        {"scroll right moves", packet(20, {8, 0x10, 0}), 6, 0, "2"},
        {"scroll left", packet(20, {8, 0x20, 0}), 0, 0, "3"},
        {"scroll left fills the right", packet(20, {8, 0x20, 0}), 294, 0, "8"},
        {"scroll down", packet(20, {8, 0, 0x10}), 0, 12, "2"},
        {"scroll up fills the bottom", packet(20, {8, 0, 0x20}), 0, 204, "8"},
        {"scroll copy left brings the left in", packet(24, {8, 0x20, 0}), 299, 0, "2"},
        {"scroll copy up brings the top in", packet(24, {8, 0, 0x20}), 0, 204, "2"},
        {"scroll copy both ways", packet(24, {8, 0x20, 0x20}), 294, 204, "2"},
        {"fine scroll offsets", packet(24, {8, 0x37, 0x3F}), 0, 0, "2"},
        {"transparent colour", packet(28, {2}), 0, 0, "2"},
        {"unknown instruction", packet(5, {9, 9}), 0, 0, "2"},
    };
    for (const auto &c : cases) {
        Bytes song = page;
        song.insert(song.end(), c.next.begin(), c.next.end());
        CdgRenderer renderer;
        ASSERT_TRUE(renderer.loadFile(file(song)));
        renderer.renderTo(1);
        EXPECT_EQ(pixel(renderer, c.x, c.y), c.colour) << c.what;
    }
}

TEST_F(CdgRendererTest, LoadsOnlyWholeSensibleFiles)
{
    const Bytes white = packet(2, {15});
    const auto sized = [&](std::uintmax_t size) {
        std::filesystem::resize_file(file(white), size);
        return m_folder / "song.cdg";
    };
    CdgRenderer renderer;
    for (const auto &[size, loads] : {std::pair<std::uintmax_t, bool>{0, false},
                                      {23, false},
                                      {24, true},
                                      {50, true},
                                      {64 << 20, true},
                                      {(64 << 20) + 1, false}}) {
        EXPECT_EQ(renderer.loadFile(sized(size)), loads) << size;
        EXPECT_EQ(renderer.renderTo(0), loads) << size;
    }
    std::filesystem::create_symlink(file(white), m_folder / "link.cdg");
    EXPECT_FALSE(renderer.loadFile(m_folder / "link.cdg"));
    EXPECT_FALSE(renderer.loadFile(m_folder));
    EXPECT_FALSE(renderer.loadFile(m_folder / "missing.cdg"));
}

TEST_F(CdgRendererTest, KeepsItsSongUntilAnotherOrAResetTakesIt)
{
    const std::string song = file(packet(2, {15})).string();
    kest_cdg_renderer *renderer = kest_cdg_renderer_create();
    for (const std::string &refused : {std::string(32769, 'a'), std::string("\xFF.cdg")}) {
        EXPECT_EQ(kest_cdg_renderer_load(renderer, song.c_str()), 1);
        EXPECT_EQ(kest_cdg_renderer_load(renderer, refused.c_str()), 0);
        EXPECT_EQ(kest_cdg_renderer_render(renderer, 0), 1);
    }
    EXPECT_EQ(kest_cdg_renderer_load(renderer, nullptr), 0);
    EXPECT_EQ(kest_cdg_renderer_render(renderer, 0), 0);

    EXPECT_EQ(kest_cdg_renderer_load(renderer, song.c_str()), 1);
    EXPECT_EQ(kest_cdg_renderer_render(renderer, 0), 1);
    EXPECT_EQ(kest_cdg_renderer_content_pixels(renderer), 9504);
    kest_cdg_renderer_reset(renderer);
    EXPECT_EQ(kest_cdg_renderer_content_pixels(renderer), 0);
    EXPECT_EQ(kest_cdg_renderer_render(renderer, 0), 0);
    kest_cdg_renderer_destroy(renderer);
    EXPECT_EQ(kest_cdg_renderer_load(nullptr, song.c_str()), 0);
}

TEST_F(CdgRendererTest, CountsVisibleChangesAndContent)
{
    CdgRenderer renderer;
    Bytes song = packet(2, {15});
    cdg_song::add(song, 6, {0, 0, 18, 0}); // outside
    cdg_song::add(song, 2, {15});          // the same again
    cdg_song::add(song, 31, {});           // now entry 15 is black as well
    ASSERT_TRUE(renderer.loadFile(file(song)));
    EXPECT_EQ(renderer.changedFrames(), 1u); // from nothing to opaque black
    EXPECT_EQ(renderer.contentPixels(), 0);
    const struct
    {
        double time;
        std::uint64_t changes;
        int content;
    } steps[] = {{std::numeric_limits<double>::quiet_NaN(), 2, 9504},
                 {1 / 300.0, 2, 9504},
                 {2 / 300.0, 2, 9504},
                 {1e300, 3, 0},
                 {-5, 4, 9504}};
    for (const auto &step : steps) {
        renderer.renderTo(step.time);
        EXPECT_EQ(renderer.changedFrames(), step.changes) << step.time;
        EXPECT_EQ(renderer.contentPixels(), step.content) << step.time;
    }
}

TEST_F(CdgRendererTest, ShowsTheSamePictureHoweverItGotThere)
{
    std::mt19937 random(3);
    Bytes noise(24 * 9000);
    for (std::size_t i = 0; i < noise.size(); ++i)
        noise[i] = static_cast<std::uint8_t>(i % 24 == 0 ? 9 : random());
    for (const Bytes &song : {cdg_song::typicalSong(9000), noise}) {
        CdgRenderer jumping;
        ASSERT_TRUE(jumping.loadFile(file(song)));
        for (double time : {2.0, 1.0, 12.0, 3.0, 29.99, 5.0, 4.996, 0.0, 17.0, 16.0, 30.0}) {
            CdgRenderer straight;
            ASSERT_TRUE(straight.loadFile(file(song)));
            straight.renderTo(time);
            jumping.renderTo(time);
            EXPECT_TRUE(picture(jumping) == picture(straight)) << time;
            EXPECT_EQ(jumping.contentPixels(), straight.contentPixels()) << time;
        }
    }
}

TEST_F(CdgRendererTest, AgreesWithAnotherDecoder)
{
    if (std::system("ffmpeg -version >/dev/null 2>&1") != 0)
        GTEST_SKIP() << "no ffmpeg";
    EXPECT_EQ(cdg_song::picturesLikeFfmpeg(file(cdg_song::typicalSong(6000)), 50), 120);
}

} // namespace
