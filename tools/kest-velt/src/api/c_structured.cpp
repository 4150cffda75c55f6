#include "kest_velt.h"

#include "velt/structured.h"

using namespace kest::velt;

bool kest_velt_convert_structured(const char *data, uint64_t length, uint32_t format, kest_velt_write_fn write,
                                  void *user)
try {
    if (!write || !data || length == 0 || length > largest_document)
        return false;
    const Result<JsonValue> value = decode_structured({data, length}, largest_document, Texts::Borrowed);
    if (!value)
        return false;
    const Result<std::string> text = encode_structured(*value, static_cast<Format>(format));
    if (!text)
        return false;
    write(text->data(), text->size(), user);
    return true;
} catch (...) {
    return false;
}
