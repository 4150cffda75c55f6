#include "support/text.h"

#include <algorithm>

namespace kest::core {
namespace {

bool isControl(char byte)
{
    const auto value = static_cast<unsigned char>(byte);
    return value < 0x20 || value == 0x7F;
}

struct Sequence
{
    std::size_t length; ///< bytes up to the next place where a character may start
    char32_t character;
    bool valid;
};

Sequence firstSequence(std::string_view text)
{
    const auto byteAt = [text](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char lead = byteAt(0);
    if (lead < 0x80)
        return {1, lead, true};
    if (lead < 0xC2 || lead > 0xF4)
        return {1, 0, false};
    const std::size_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    char32_t character = lead & (0x7Fu >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (i == text.size() || (byteAt(i) & 0xC0) != 0x80)
            return {i, 0, false};
        character = character << 6 | (byteAt(i) & 0x3Fu);
    }
    const bool overlong = (length == 3 && character < 0x800) || (length == 4 && character < 0x10000);
    const bool surrogate = character >= 0xD800 && character <= 0xDFFF;
    return {length, character, !overlong && !surrogate && character <= 0x10FFFF};
}

/// Copies `text` and writes one space for every sequence that `keep` refuses.
template <typename Keep>
std::string blankUnless(std::string text, Keep keep)
{
    std::size_t written = 0;
    for (std::size_t read = 0; read < text.size();) {
        const Sequence next = firstSequence(std::string_view(text).substr(read));
        if (keep(next)) {
            std::copy_n(text.begin() + read, next.length, text.begin() + written);
            written += next.length;
        } else {
            text[written++] = ' ';
        }
        read += next.length;
    }
    text.resize(written);
    return text;
}

} // namespace

std::string lowerAscii(std::string text)
{
    for (char &byte : text) // without a branch: a search does this for every song
        byte = static_cast<char>(byte + (byte >= 'A' && byte <= 'Z' ? 'a' - 'A' : 0));
    return text;
}

std::string upperAscii(std::string text)
{
    for (char &byte : text) {
        if (byte >= 'a' && byte <= 'z')
            byte -= 'a' - 'A';
    }
    return text;
}

bool isValidUtf8(std::string_view text)
{
    while (!text.empty()) {
        const Sequence next = firstSequence(text);
        if (!next.valid)
            return false;
        text.remove_prefix(next.length);
    }
    return true;
}

std::string_view trimBlanks(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::string trimmedText(std::string text)
{
    std::replace_if(text.begin(), text.end(), isControl, ' ');
    text.erase(text.find_last_not_of(' ') + 1);
    text.erase(0, text.find_first_not_of(' '));
    return text;
}

std::string blankInvalidUtf8(std::string text)
{
    if (isValidUtf8(text))
        return text;
    return blankUnless(std::move(text), [](const Sequence &next) { return next.valid; });
}

std::string cleanText(std::string text)
{
    const auto isPlain = [](char byte) { return byte >= 0x20 && byte < 0x7F; };
    if (std::all_of(text.begin(), text.end(), isPlain))
        return text;
    return blankUnless(std::move(text), [](const Sequence &next) {
        const char32_t c = next.character;
        return next.valid && c >= 0x20 && !(c >= 0x7F && c <= 0x9F) && c != 0x2028 && c != 0x2029;
    });
}

std::string cleanTextLimited(std::string text, std::size_t limit)
{
    text = cleanText(std::move(text));
    if (text.size() > limit) {
        while (limit > 0 && (static_cast<unsigned char>(text[limit]) & 0xC0) == 0x80)
            --limit;
        text.resize(limit);
    }
    return trimmedText(std::move(text));
}

} // namespace kest::core
