#include "text/folded.h"

#include <utf8proc.h>

#include <algorithm>
#include <array>

namespace kest::text {
namespace {

bool isAscii(char byte)
{
    return static_cast<unsigned char>(byte) < 0x80;
}

char lowerAscii(char byte)
{
    return byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte + ('a' - 'A')) : byte;
}

/// What a keyboard without the character types instead; nothing when it has no such stand-in.
std::string_view standIn(char32_t character)
{
    switch (character) {
    case U'ø':
        return "o";
    case U'ł':
        return "l";
    case U'đ':
    case U'ð':
        return "d";
    case U'ı':
        return "i";
    case U'æ':
        return "ae";
    case U'œ':
        return "oe";
    case U'þ':
        return "th";
    case U'‘':
    case U'’':
    case U'‚':
    case U'‛':
    case U'′':
    case U'ʻ':
    case U'ʼ':
        return "'";
    case U'“':
    case U'”':
    case U'„':
    case U'‟':
        return "\"";
    case U'‐':
    case U'‒':
    case U'–':
    case U'—':
    case U'―':
    case U'−':
        return "-";
    default:
        return {};
    }
}

/// Marks that turn a letter into another one of the same alphabet. Those of other scripts change what is read.
bool isAccent(char32_t character)
{
    return character >= 0x300 && character <= 0x36F;
}

char32_t asHiragana(char32_t character)
{
    const bool isKatakana = (character >= U'ァ' && character <= U'ヶ') || character == U'ヽ' || character == U'ヾ';
    return isKatakana ? character - (U'ァ' - U'ぁ') : character;
}

void appendUtf8(std::string &to, char32_t character)
{
    std::array<utf8proc_uint8_t, 4> bytes;
    const auto size = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes.data());
    to.append(reinterpret_cast<const char *>(bytes.data()), static_cast<std::size_t>(size));
}

void appendFoldedCharacter(std::string &to, utf8proc_int32_t character)
{
    if (character == U'´') { // would come apart into a space and an accent
        to += '\'';
        return;
    }
    constexpr int options = UTF8PROC_DECOMPOSE | UTF8PROC_COMPAT | UTF8PROC_CASEFOLD | UTF8PROC_IGNORE;
    std::array<utf8proc_int32_t, 32> parts; // 18 at most
    int boundary = 0;
    const auto count = utf8proc_decompose_char(character, parts.data(), parts.size(),
                                               static_cast<utf8proc_option_t>(options), &boundary);
    for (utf8proc_ssize_t i = 0; i < count; ++i) {
        const auto part = static_cast<char32_t>(parts[static_cast<std::size_t>(i)]);
        if (isAccent(part))
            continue;
        if (const std::string_view plain = standIn(part); !plain.empty())
            to += plain;
        else
            appendUtf8(to, asHiragana(part));
    }
}

/// Takes the first character off the text; nothing that is valid gives a negative one.
utf8proc_int32_t takeCharacter(std::string_view &text)
{
    utf8proc_int32_t character = -1;
    const auto size = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t *>(text.data()),
                                       static_cast<utf8proc_ssize_t>(text.size()), &character);
    text.remove_prefix(static_cast<std::size_t>(std::max<utf8proc_ssize_t>(size, 1)));
    return size > 0 ? character : -1;
}

bool isInWord(utf8proc_int32_t character)
{
    const auto category = utf8proc_category(character);
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_NO; // letters, marks and numbers
}

} // namespace

void appendFolded(std::string &to, std::string_view text)
{
    while (!text.empty()) {
        const auto ascii = static_cast<std::size_t>(std::ranges::find_if_not(text, isAscii) - text.begin());
        const std::size_t start = to.size();
        to.append(text.substr(0, ascii));
        std::transform(to.begin() + static_cast<std::ptrdiff_t>(start), to.end(),
                       to.begin() + static_cast<std::ptrdiff_t>(start), lowerAscii);
        text.remove_prefix(ascii);
        while (!text.empty() && !isAscii(text.front())) {
            const utf8proc_int32_t character = takeCharacter(text);
            if (character < 0)
                to += ' ';
            else
                appendFoldedCharacter(to, character);
        }
    }
}

std::string folded(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    appendFolded(result, text);
    return result;
}

std::string foldedWords(std::string_view text)
{
    std::string foldedText;
    if (!std::ranges::all_of(text, isAscii))
        text = foldedText = folded(text);
    std::string words;
    words.reserve(text.size());
    const auto endWord = [&] {
        if (!words.empty() && words.back() != ' ')
            words += ' ';
    };
    while (!text.empty()) {
        const std::string_view from = text;
        if (const char first = lowerAscii(from.front()); isAscii(first)) {
            text.remove_prefix(1);
            if ((first >= 'a' && first <= 'z') || (first >= '0' && first <= '9'))
                words += first;
            else
                endWord();
        } else if (isInWord(takeCharacter(text))) {
            words += from.substr(0, from.size() - text.size());
        } else {
            endWord();
        }
    }
    if (words.ends_with(' '))
        words.pop_back();
    return words;
}

} // namespace kest::text
