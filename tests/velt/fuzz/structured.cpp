// JSON and GCF: whatever can be read must be written so that it reads back equal.

#include "velt/structured.h"
#include "tools/kest-velt/src/structured/gcf.h"
#include "velt/unicode.h"

#include <algorithm>
#include <cstdlib>

using namespace kest::velt;

namespace {

/// GCF turns 1.0 into 1 and has no room for the largest integers.
bool holds_special_number(const JsonValue &value)
{
    const auto in_member = [](const JsonMember &member) { return holds_special_number(member.value); };
    return (value.is_number() && !value.to_i64()) || std::ranges::any_of(value.items(), holds_special_number) ||
           std::ranges::any_of(value.members(), in_member);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *data, std::size_t size)
{
    constexpr std::uint64_t limit = 1u << 20;
    const auto value = decode_structured({reinterpret_cast<const char *>(data), size}, limit);
    if (!value) {
        if (!is_valid_utf8(value.error())) // messages travel in JSON
            std::abort();
        return 0;
    }
    // The length that the reader of GCF counts on its way is the real one.
    const std::string_view bytes(reinterpret_cast<const char *>(data), size);
    const std::uint64_t length = json_length(*value);
    if (bytes.starts_with("GCF ") && (!decode_gcf(bytes, length) || decode_gcf(bytes, length - 1)))
        std::abort();
    for (const Format format : {Format::Json, Format::Gcf, Format::Shorter}) {
        const auto text = encode_structured(*value, format);
        if (!text && format == Format::Gcf && holds_special_number(*value))
            continue;
        const auto again = text ? decode_structured(*text, largest_document) : text.failure();
        if (!again || !(*again == *value))
            std::abort();
    }
    return 0;
}
