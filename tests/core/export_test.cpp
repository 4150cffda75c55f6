#include "tests/core/core_fixture.h"
#include <gtest/gtest.h>

#include <memory>
#include <string>

TEST(CsvField, IsOneCellAndNeverAFormula)
{
    const struct
    {
        const char *text, *cell;
    } cases[] = {
        {"plain", "plain"},
        {"=1+1", "'=1+1"},
        {"  -x", "'  -x"},
        {"\t+x", "' +x"},
        {"@a,b", "\"'@a,b\""},
        {"say \"hi\"", "\"say \"\"hi\"\"\""},
        {"two\r\nlines", "two  lines"},
        {"a=b", "a=b"},
        {"   ", "   "},
        {nullptr, ""},
    };
    for (const auto &c : cases)
        EXPECT_STREQ(kest_csv_quote_field(c.text), c.cell) << (c.text ? c.text : "null");
    EXPECT_EQ(kest_csv_quote_field(std::string(32768, 'x').c_str()), std::string(32768, 'x'));
    EXPECT_STREQ(kest_csv_quote_field(std::string(32769, 'x').c_str()), "");
}

using LibraryExport = CoreFixture;

TEST_F(LibraryExport, IsAPictureOfTheLibraryInReadyCells)
{
    add("/music/Mira,\nlive.mp3", "-Lights\tOut", "Mira");
    add("C:\\music\\b.mp3", "music", "b.mp3");
    const std::unique_ptr<kest_library_export, void (*)(kest_library_export *)> table(
        kest_library_export_create(core.get()), kest_library_export_destroy);
    add("/later.mp3");

    ASSERT_EQ(kest_library_export_count(table.get()), 2);
    using Getter = const char *(*)(const kest_library_export *, int);
    const struct
    {
        Getter get;
        int row;
        const char *text;
    } cases[] = {
        {kest_library_export_text_0, 0, "/music/Mira,\nlive.mp3"},
        {kest_library_export_text_2, 0, "Mira"},
        {kest_library_export_text_3, 0, "-Lights\tOut"},
        {kest_library_export_text_6, 0, "/music/Mira, live.mp3"},
        {kest_library_export_text_7, 0, ""},
        {kest_library_export_csv_path, 0, "\"/music/Mira, live.mp3\""},
        {kest_library_export_csv_filename, 0, "\"Mira, live.mp3\""},
        {kest_library_export_csv_artist, 0, "Mira"},
        {kest_library_export_csv_title, 0, "'-Lights Out"},
        {kest_library_export_csv_format, 0, "mp3"},
        {kest_library_export_csv_cdg_path, 0, ""},
        {kest_library_export_csv_filename, 1, "b.mp3"},
        {kest_library_export_text_3, 1, "music"},
        {kest_library_export_text_0, 2, ""},
        {kest_library_export_text_0, -1, ""},
    };
    for (const auto &c : cases)
        EXPECT_STREQ(c.get(table.get(), c.row), c.text);
    EXPECT_EQ(kest_library_export_count(nullptr), 0);
}
