#include "kest_velt.h"

#include <string_view>

namespace {
constexpr std::string_view internal_failure = R"({"ok":false,"error":"Velt internal failure"})";
}

int64_t kest_velt_id3_tag_size(const uint8_t *, uint64_t)
{
    return -1;
}

void kest_velt_id3_edit(const uint8_t *, uint64_t, const char *, uint64_t, kest_velt_id3_reply_fn reply, void *user)
{
    if (reply)
        reply(internal_failure.data(), internal_failure.size(), nullptr, 0, user);
}
