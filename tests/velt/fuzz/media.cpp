// Whole media files: read, edited, and read again, through a stream that may fail at any call.

#include "kest_velt.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <vector>

namespace {

struct File
{
    std::vector<std::uint8_t> bytes;
    std::uint64_t position = 0;
    int calls_left; // the call after these fails
    bool keeps_failing;
    bool read_only;
};

std::int64_t answer(void *user, std::int32_t op, std::int64_t offset, std::uint8_t *buffer, std::uint64_t length)
{
    File &file = *static_cast<File *>(user);
    if (--file.calls_left < 0 && (file.keeps_failing || file.calls_left == -1))
        return -1;
    if (file.read_only && (op == KEST_VELT_STREAM_WRITE || op == KEST_VELT_STREAM_SET_LENGTH))
        std::abort();
    const std::uint64_t size = file.bytes.size();
    switch (op) {
    case KEST_VELT_STREAM_READ:
        length = std::min(length, size - std::min(size, file.position));
        std::copy_n(file.bytes.begin() + std::min(size, file.position), length, buffer);
        break;
    case KEST_VELT_STREAM_WRITE:
        if (file.position + length > 1u << 24)
            return -1;
        file.bytes.resize(std::max(size, file.position + length));
        std::copy_n(buffer, length, file.bytes.begin() + file.position);
        break;
    case KEST_VELT_STREAM_SEEK: {
        const std::int64_t origins[] = {0, static_cast<std::int64_t>(size), static_cast<std::int64_t>(file.position)};
        const std::int64_t target = origins[length] + offset;
        return target < 0 ? -1 : static_cast<std::int64_t>(file.position = target);
    }
    case KEST_VELT_STREAM_LENGTH:
        return size;
    case KEST_VELT_STREAM_SET_LENGTH:
        if (offset > 1 << 24)
            return -1;
        file.bytes.resize(offset);
        return 0;
    default:
        return 0;
    }
    file.position += length;
    return length;
}

std::string apply(File &file, std::string_view edits)
{
    std::vector<std::string> reports;
    const auto keep = [](const char *json, std::uint64_t length, const std::uint8_t *, std::uint64_t, void *user) {
        static_cast<std::vector<std::string> *>(user)->emplace_back(json, length);
    };
    file.position = 0;
    file.read_only = edits.data() == nullptr;
    kest_velt_media_apply(answer, &file, edits.data(), edits.size(), keep, &reports);
    if (reports.size() != 1)
        std::abort();
    return reports[0];
}

bool holds_title(const std::string &report)
{
    return report.find(R"("fields":{"title":"A",)") != std::string::npos;
}

} // namespace

/// The last byte says after how many calls the stream fails, and its highest bit whether for good; 0 stands for never.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *data, std::size_t size)
{
    if (size == 0)
        return 0;
    constexpr int never = 1 << 30;
    const int last = data[size - 1];
    const int calls = last == 0 ? never : 2 * (last & 0x7F);
    File file{{data, data + size - 1}, 0, calls, last >= 0x80, true};
    apply(file, {});
    file.calls_left = calls;
    const std::string edited = apply(file, R"({"title":"A","track":"3/12","comment":"","__artwork":[]})");
    if (!file.keeps_failing && edited.starts_with(R"({"ok":false)") &&
        !std::equal(data, data + size - 1, file.bytes.begin(), file.bytes.end()))
        std::abort();
    file.calls_left = never;
    const std::string read = apply(file, {});
    if (holds_title(edited) && !holds_title(read))
        std::abort();
    return 0;
}
