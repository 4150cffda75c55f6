#include "kest_index.h"

#include "index/media_provider.h"
#include "velt/structured.h"
#include "velt/unicode.h"

#include <algorithm>
#include <sodium.h>

int32_t kest_index_provider_of(const char *path, char *buffer, size_t capacity)
try {
    constexpr std::size_t code_size = 4;
    if (!buffer || capacity < code_size)
        return -1;
    *buffer = '\0';
    if (!path || !kest::velt::is_valid_utf8(path) || kest::velt::trimmed(path).empty())
        return -1;
    const auto provider = kest::index::provider_of_media_file(path);
    if (!provider.named)
        return 0;
    std::ranges::copy_n(provider.code.c_str(), static_cast<std::ptrdiff_t>(provider.code.size() + 1), buffer);
    return provider.code.empty() ? -1 : 1;
} catch (const std::exception &) {
    return -1;
}

bool kest_index_encode_gcf(const char *document, size_t length, kest_index_write_fn write, void *user)
try {
    using namespace kest::velt;
    if (!write || !document || length == 0 || length > largest_document)
        return false;
    const auto value = decode_structured({document, length}, largest_document, Texts::Borrowed);
    if (!value)
        return false;
    const auto text = encode_structured(*value, Format::Gcf);
    if (!text || !is_valid_utf8(*text))
        return false;
    write(text->data(), text->size(), user);
    return true;
} catch (const std::exception &) {
    return false;
}

bool kest_index_verify_ed25519(const uint8_t *publicKey, const uint8_t *signature, const uint8_t *message,
                               size_t messageLength)
{
    constexpr std::size_t longest_message = 262'144;
    return publicKey && signature && message && messageLength <= longest_message && sodium_init() >= 0 &&
           crypto_sign_verify_detached(signature, message, messageLength, publicKey) == 0;
}
