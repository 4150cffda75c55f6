#include "library/song_names.h"

#include "kest_disc_codes.h"
#include "support/text.h"

#include <algorithm>
#include <string_view>
#include <vector>

namespace kest::core {
namespace {

std::vector<std::string_view> splitAt(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + separator.size());
    }
}

std::string trimmed(std::string_view text)
{
    return trimmedText(std::string(text));
}

bool isComplete(const SongName &name)
{
    return !name.artist.empty() && !name.title.empty();
}

SongName splitArtistFirst(std::string_view text, std::string_view separator)
{
    const std::vector<std::string_view> parts = splitAt(text, separator);
    if (parts.size() < 2)
        return {};
    const std::size_t artist = parts.size() >= 3 && looksLikeDiscCode(parts[0]) ? 1 : 0;
    std::string title;
    for (std::size_t i = artist + 1; i < parts.size(); ++i) {
        if (parts[i].empty())
            continue;
        if (!title.empty())
            title += separator;
        title += parts[i];
    }
    return {trimmed(parts[artist]), trimmedText(std::move(title))};
}

SongName findName(const std::string &text)
{
    for (const std::string_view separator : {" - ", " -- ", " / ", " | "}) {
        if (SongName name = splitArtistFirst(text, separator); isComplete(name))
            return name;
    }
    if (const std::size_t by = lowerAscii(text).find(" by "); by != std::string::npos) {
        if (SongName name{trimmedText(text.substr(by + 4)), trimmedText(text.substr(0, by))}; isComplete(name))
            return name;
    }
    for (const std::string_view separator : {"_", "-"}) {
        const std::vector<std::string_view> parts = splitAt(text, separator);
        if (parts.size() != 2)
            continue;
        if (SongName name{trimmed(parts[0]), trimmed(parts[1])}; isComplete(name))
            return name;
    }
    return {{}, text};
}

} // namespace

SongName parseSongFileName(std::string text)
{
    SongName name = findName(trimmedText(std::move(text)));
    return {sanitizeFileName(std::move(name.artist)), sanitizeFileName(std::move(name.title))};
}

std::string sanitizeFileName(std::string text)
{
    static constexpr std::string_view refused = "<>:\"\\|?*";
    std::ranges::replace_if(text, [](char c) { return refused.find(c) != std::string_view::npos; }, ' ');
    text = trimmedText(std::move(text));
    const auto repeated = std::ranges::unique(text, [](char a, char b) { return a == ' ' && b == ' '; });
    text.erase(repeated.begin(), repeated.end());
    return text;
}

} // namespace kest::core
