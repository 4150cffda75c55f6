#include "memory_file.h"
#include "tools/kest-velt/src/media/taglib_stream.h"
#include "tools/kest-velt/src/support/staged_span.h"

#include <gtest/gtest.h>

using namespace kest::velt;

namespace {

Bytes bytes(std::string_view text)
{
    return {text.begin(), text.end()};
}

// What a step said: its message, or "" when it went well.
template <class T>
std::string said(const Result<T> &result)
{
    return result ? "" : result.error();
}

std::string pattern(std::size_t size)
{
    std::string text(size, 0);
    for (std::size_t i = 0; i < size; ++i)
        text[i] = static_cast<char>((i * 2654435761u) >> 13);
    return text;
}

} // namespace

TEST(CallerStream, SaysWhatWentWrong)
{
    constexpr std::uint64_t beyond = std::uint64_t{1} << 63;
    const std::string cancelled = "Caller stream operation failed or was cancelled";
    Bytes four(4), nine(9), none;
    const struct
    {
        const char *what;
        bool writable;
        int overstatedOp, callsUntilCancel;
        std::function<std::string(const CallerStream &)> step;
        std::string message;
        int calls;
    } cases[] = {
        {"read", false, -1, -1, [&](auto &s) { return said(caller_stream_read_exact(s, four)); }, "", 1},
        {"read nothing", false, -1, 0, [&](auto &s) { return said(caller_stream_read_exact(s, none)); }, "", 0},
        {"read past the end", false, -1, -1, [&](auto &s) { return said(caller_stream_read_exact(s, nine)); },
         "failed to fill whole buffer", 2},
        {"more than asked", false, 0, -1, [&](auto &s) { return said(caller_stream_read(s, four)); },
         "Invalid read count", 1},
        {"one byte, two given", false, 0, -1, [&](auto &s) { return said(caller_stream_read_byte(s)); },
         "Invalid read count", 1},
        {"cancelled read", false, -1, 0, [&](auto &s) { return said(caller_stream_read(s, four)); }, cancelled, 1},
        {"write", true, -1, -1, [&](auto &s) { return said(caller_stream_write_all(s, four)); }, "", 1},
        {"write nothing", false, -1, -1, [&](auto &s) { return said(caller_stream_write_all(s, none)); }, "", 0},
        {"write read-only", false, -1, -1, [&](auto &s) { return said(caller_stream_write_all(s, four)); },
         "Read-only stream", 0},
        {"more than offered", true, 1, -1, [&](auto &s) { return said(caller_stream_write_all(s, four)); },
         "Invalid write count", 1},
        {"resize read-only", false, -1, -1, [&](auto &s) { return said(caller_stream_set_length(s, beyond)); },
         "Read-only stream", 0},
        {"resize too far", true, -1, -1, [&](auto &s) { return said(caller_stream_set_length(s, beyond)); },
         "number too large to fit in target type", 0},
        {"seek too far", false, -1, -1, [&](auto &s) { return said(caller_stream_seek(s, SeekFrom::Start, beyond)); },
         "number too large to fit in target type", 0},
        {"seek before the start", false, -1, -1,
         [&](auto &s) { return said(caller_stream_seek(s, SeekFrom::Current, std::uint64_t(-4))); }, cancelled, 1},
        {"flush read-only", false, -1, -1, [&](auto &s) { return said(caller_stream_flush(s)); }, "", 1},
        {"measure, cancelled on the way back", false, -1, 2, [&](auto &s) { return said(caller_stream_len(s)); },
         cancelled, 3},
    };
    for (const auto &c : cases) {
        MemoryFile file("12345678");
        file.overstatedOp = c.overstatedOp;
        file.callsUntilCancel = c.callsUntilCancel;
        EXPECT_EQ(c.step(file.stream(c.writable)), c.message) << c.what;
        EXPECT_EQ(file.calls.size(), static_cast<std::size_t>(c.calls)) << c.what;
    }
}

TEST(CallerStream, AWriteThatTakesNothingFails)
{
    MemoryFile file("12345678");
    file.longestTransfer = 0;
    EXPECT_EQ(said(caller_stream_write_all(file.stream(true), bytes("ab"))), "failed to write whole buffer");
}

TEST(CallerStream, ShortTransfersAreContinued)
{
    MemoryFile file(pattern(100'000));
    const std::string before = file.text();
    file.longestTransfer = 7001;
    const CallerStream stream = file.stream(true);
    Bytes read = bytes("head");
    const auto count = caller_stream_read_to_end(stream, read);
    ASSERT_TRUE(count);
    EXPECT_EQ(*count, 100'000u);
    EXPECT_EQ(std::string(read.begin(), read.end()), "head" + before);
    EXPECT_EQ(*caller_stream_len(stream), *caller_stream_length(stream));

    EXPECT_EQ(said(caller_stream_rewind(stream)), "");
    EXPECT_EQ(said(caller_stream_write_all(stream, read)), "");
    EXPECT_EQ(file.text(), "head" + before);
}

TEST(CallerStream, AnEndedStreamDoesNotGrowTheBuffer)
{
    MemoryFile file;
    Bytes buffer;
    EXPECT_EQ(*caller_stream_read_to_end(file.stream(false), buffer), 0u);
    EXPECT_EQ(buffer.capacity(), 0u);
    EXPECT_EQ(file.calls, (std::vector<MemoryFile::Call>{{0, 0, 32}}));
}

TEST(CallerStream, AClaimedLengthCostsNoMemory)
{
    MemoryFile file("12345678");
    const CallerStream stream = file.stream(false);
    EXPECT_EQ(*caf_read_span(stream, 6, 2), bytes("78"));
    EXPECT_EQ(said(caf_read_span(stream, 6, 3)), "failed to fill whole buffer");
    EXPECT_EQ(said(dff_read_span(stream, 4, UINT64_MAX)), "failed to fill whole buffer");
    EXPECT_EQ(said(dff_read_span(stream, UINT64_MAX, 1)), "number too large to fit in target type");
    file.claimedLength = std::uint64_t{3} << 30;
    file.bytesRead = 0;
    EXPECT_EQ(said(dff_read_span(stream, 0, (16u << 20) + 21)), "Metadata span exceeds 16 MiB");
    EXPECT_EQ(file.bytesRead, 0u);
}

// Tails around the size of one step, and spans that grow, shrink, vanish and appear.
TEST(StagedSpan, KeepsWhatStandsAroundIt)
{
    constexpr std::size_t mib = 1u << 20;
    for (const std::size_t tail : {std::size_t{0}, std::size_t{5}, mib - 1, mib, 2 * mib + 3}) {
        for (const auto &[old_length, new_length] : {std::pair{10, 10}, {10, 4}, {10, 3000}, {10, 0}, {0, 10}}) {
            const std::string head = pattern(100), rest = pattern(tail), text(new_length, 'n');
            MemoryFile file(head + std::string(old_length, 'o') + rest);
            file.longestTransfer = 300'000;
            EXPECT_EQ(said(staged_span_write(file.stream(true), 100, old_length, bytes(text))), "");
            EXPECT_TRUE(file.text() == head + text + rest) << tail << " " << old_length << " " << new_length;
            EXPECT_EQ(file.count(5), 1);
        }
    }
}

TEST(StagedSpan, LeavesTheFileAsItWasWhenAWriteFails)
{
    const std::string before = pattern(100) + std::string(3000, 'o') + pattern((2u << 20) + 3);
    for (const std::size_t new_length : {0, 10, 3000, 70'000}) {
        int failures = 0;
        for (bool written = false; !written; ++failures) {
            MemoryFile file(before);
            file.changesUntilFailure = failures;
            written = said(staged_span_write(file.stream(true), 100, 3000, Bytes(new_length))).empty();
            EXPECT_TRUE(written || file.text() == before) << new_length << " " << failures;
        }
        EXPECT_GE(failures, new_length == 3000 ? 2 : 5);
    }
    MemoryFile file(before);
    file.room = before.size() + 5;
    EXPECT_NE(said(staged_span_write(file.stream(true), 100, 3000, Bytes(3010))), "");
    EXPECT_TRUE(file.text() == before);
}

TEST(StagedSpan, RefusesBeforeItWrites)
{
    constexpr std::uint64_t gib = std::uint64_t{1} << 30;
    const struct
    {
        std::uint64_t stream, start, length, replacement;
    } cases[] = {
        {4 * gib + 1, 0, 0, 1},       {100, 101, 0, 1},   {100, 90, 11, 1}, {100, 1, UINT64_MAX, 1},
        {100, 0, 0, (16u << 20) + 1}, {4 * gib, 0, 5, 6},
    };
    for (const auto &c : cases) {
        MemoryFile file;
        file.claimedLength = c.stream;
        EXPECT_NE(said(staged_span_write(file.stream(true), c.start, c.length, Bytes(c.replacement))), "");
        EXPECT_EQ(file.count(1) + file.count(4), 0) << c.stream << " " << c.start;
    }
}

TEST(StagedSpan, NoticesAFileThatKeepsSomethingElse)
{
    MemoryFile file("12345678");
    static const auto forgetful = [](void *user, std::int32_t op, std::int64_t offset, std::uint8_t *buffer,
                                     std::uint64_t length) -> std::int64_t {
        if (op == 1)
            return static_cast<std::int64_t>(length);
        return MemoryFile::answer(user, op, offset, buffer, length);
    };
    const CallerStream stream{forgetful, &file, true};
    EXPECT_EQ(said(staged_span_write(stream, 2, 2, bytes("ab"))), "Exact staged span readback failed");
}

TEST(TagLibStream, WritesLikeAFileAndKeepsTheFirstFailure)
{
    MemoryFile file("0123456789");
    const CallerStream stream = file.stream(true);
    TagLibStream adapter(stream);
    adapter.insert("abc", 2, 1);
    EXPECT_EQ(file.text(), "01abc3456789");
    adapter.insert("x", 2, 3);
    adapter.removeBlock(3, 4);
    EXPECT_EQ(file.text(), "01x789");
    adapter.seek(-1, TagLib::IOStream::End);
    EXPECT_EQ(adapter.readBlock(100), TagLib::ByteVector("9"));
    adapter.writeBlock("tail");
    EXPECT_EQ(adapter.length(), 10);
    adapter.seek(2);
    EXPECT_EQ(adapter.readBlock(2), TagLib::ByteVector("x7"));
    EXPECT_FALSE(adapter.failure());

    file.callsUntilCancel = 0;
    adapter.insert("more", 0, 0);
    ASSERT_TRUE(adapter.failure());
    EXPECT_EQ(adapter.failure()->message, stream_failed);
    file.callsUntilCancel = -1;
    file.calls.clear();
    adapter.writeBlock("late");
    adapter.truncate(0);
    EXPECT_TRUE(adapter.readBlock(1).isEmpty());
    EXPECT_TRUE(file.calls.empty());
    EXPECT_EQ(adapter.failure()->message, stream_failed);
}

TEST(TagLibStream, RefusesHugeReads)
{
    MemoryFile file;
    file.claimedLength = std::uint64_t{1} << 30;
    const CallerStream stream = file.stream(false);
    TagLibStream adapter(stream);
    EXPECT_TRUE(adapter.readBlock((16u << 20) + 1).isEmpty());
    EXPECT_TRUE(adapter.failure());
    EXPECT_EQ(file.count(0), 0);
}
