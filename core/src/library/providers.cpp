#include "library/providers.h"

#include "support/text.h"

#include <algorithm>

namespace kest::core {
namespace {

constexpr KaraokeProvider catalogue[] = {
    {"SC", "Sound Choice"},
    {"SF", "Sunfly"},
    {"CB", "Chartbuster"},
    {"DK", "DK Karaoke"},
    {"SBI", "SBI Karaoke"},
    {"ZM", "Zoom"},
    {"MRE", "Mr Entertainer"},
    {"KV", "Karaoke Version"},
    {"KF", "KaraFun"},
    {"SYB", "Party Tyme / Sybersound"},
    {"PS", "Pocket Songs"},
    {"JT", "Just Tracks"},
    {"PHM", "Pop Hits Monthly"},
    {"THM", "Top Hits Monthly"},
    {"MM", "Music Maestro"},
    {"LG", "Legends"},
    {"SGB", "Sweet Georgia Brown"},
    {"PIO", "Pioneer"},
    {"PR", "Priddis / Pro Sound"},
    {"EZK", "Easy Karaoke"},
    {"ASK", "All Star Karaoke"},
    {"STS", "Stage Stars"},
    {"CKA", "Capitol Karaoke Australia"},
    {"KKN", "Karaokanta"},
    {"STW", "Sing to the World"},
    {"SKG", "Sing King"},
    {"KCD", "Karaoke Cloud / Digitrax"},
    {"SRY", "Stingray Karaoke"},
    {"SIG", "Singa"},
    {"TJ", "TJ Media"},
    {"KY", "KY Entertainment"},
    {"DAM", "DAM"},
    {"JOY", "JOYSOUND"},
    {"MAG", "Magic Sing"},
    {"KMD", "KaraokeMedia"},
    {"SAT", "Selectatrack"},
    {"BKD", "BuyKaraokeDownloads"},
};

} // namespace

std::span<const KaraokeProvider> karaokeProviders()
{
    return catalogue;
}

const KaraokeProvider *findKaraokeProvider(std::string_view code)
{
    const auto found = std::ranges::find(catalogue, code, &KaraokeProvider::code);
    return found == std::end(catalogue) ? nullptr : found;
}

std::string normalizeProviderCode(std::string_view text)
{
    if (text.empty() || text.size() > 3)
        return {};
    std::string code(text);
    for (char &byte : code) {
        if (byte >= 'a' && byte <= 'z')
            byte -= 'a' - 'A';
        if (!(byte >= 'A' && byte <= 'Z') && !(byte >= '0' && byte <= '9'))
            return {};
    }
    return code;
}

ProviderSplit splitProviderToken(std::string_view text)
{
    const std::string_view trimmed = trimBlanks(text);
    if (trimmed.empty())
        return {std::string(text), {}};
    const ProviderSplit unsplit{std::string(trimmed), {}};

    const std::size_t open = trimmed.find('[');
    const std::size_t close = trimmed.find(']');
    if (open == std::string_view::npos || close == std::string_view::npos || close < open ||
        open != trimmed.rfind('[') || close != trimmed.rfind(']') || (open != 0 && close + 1 != trimmed.size()))
        return unsplit;

    std::string code = normalizeProviderCode(trimmed.substr(open + 1, close - open - 1));
    const std::string joined = std::string(trimmed.substr(0, open)) + std::string(trimmed.substr(close + 1));
    const std::string_view rest = trimBlanks(joined);
    if (rest.empty() || !findKaraokeProvider(code))
        return unsplit;
    return {std::string(rest), std::move(code)};
}

} // namespace kest::core
