#include "velt/provider.h"

#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {

namespace {

struct Provider
{
    const char *code, *name, *kind, *basis, *note;
};

constexpr Provider providers[] = {
    {"SC", "Sound Choice", "Recording label", "Catalog code", "Keep disc/track numbers separate from the provider."},
    {"SF", "Sunfly", "Recording label", "Catalog code", "Sunfly has several series prefixes; SF identifies the label."},
    {"CB", "Chartbuster", "Legacy disc catalog", "Community code", ""},
    {"DK", "DK Karaoke", "Legacy disc catalog", "Community code", "DK and DAM are separate entries."},
    {"SBI", "SBI Karaoke", "Recording catalog", "Brand initials",
     "SBI reports that it ceased trading in 2025; its catalog continues through distribution partners."},
    {"ZM", "Zoom", "Recording label", "Community code", "Zoom has multiple disc series."},
    {"MRE", "Mr Entertainer", "Recording label", "Community code",
     "Digitop also distributes the SBI catalog; identify the track version."},
    {"KV", "Karaoke Version", "Download service / producer", "Quillmere alias",
     "KV is an app alias here, not a verified universal catalog prefix."},
    {"KF", "KaraFun", "Subscription service / producer", "Quillmere alias",
     "Related to Karaoke Version; the services remain distinct entries."},
    {"SYB", "Party Tyme / Sybersound", "Recording label", "Catalog code",
     "SYB follows disc catalogs; do not infer a recording from its streaming service alone."},
    {"PS", "Pocket Songs", "Legacy disc catalog", "Catalog code",
     "Pocket Songs series include separate Just Tracks and Screen Tracks names."},
    {"JT", "Just Tracks", "Legacy / regional catalog", "Community code", ""},
    {"PHM", "Pop Hits Monthly", "Legacy / regional catalog", "Community code", ""},
    {"THM", "Top Hits Monthly", "Legacy / regional catalog", "Community code", ""},
    {"MM", "Music Maestro", "Legacy / regional catalog", "Community code", ""},
    {"LG", "Legends", "Legacy / regional catalog", "Community code", ""},
    {"SGB", "Sweet Georgia Brown", "Legacy / regional catalog", "Community code", ""},
    {"PIO", "Pioneer", "Legacy / regional catalog", "Community code", ""},
    {"PR", "Priddis / Pro Sound", "Legacy / regional catalog", "Community code", ""},
    {"EZK", "Easy Karaoke", "Legacy / regional catalog", "Community code", ""},
    {"ASK", "All Star Karaoke", "Legacy / regional catalog", "Community code", ""},
    {"STS", "Stage Stars", "Legacy / regional catalog", "Community code", ""},
    {"CKA", "Capitol Karaoke Australia", "Legacy / regional catalog", "Community code", ""},
    {"KKN", "Karaokanta", "Legacy / regional catalog", "Community code", ""},
    {"STW", "Sing to the World", "Recording label", "Community code",
     "Also distributes other brands; use the actual recording label when known."},
    {"SKG", "Sing King", "Recording label / online video", "Community code",
     "Community code, not a universal video-file identifier."},
    {"KCD", "Karaoke Cloud / Digitrax", "Catalog service", "Quillmere alias",
     "Use a recording label such as CB instead when known."},
    {"SRY", "Stingray Karaoke", "Catalog / subscription service", "Quillmere alias",
     "SRY is a Quillmere alias; not a universal native song identifier."},
    {"SIG", "Singa", "Multi-label subscription service", "Quillmere alias",
     "Carries multiple recording labels; a service name alone does not identify the recording."},
    {"TJ", "TJ Media", "Regional karaoke system", "Brand initials",
     "Korean karaoke system; native song numbers are separate."},
    {"KY", "KY Entertainment", "Regional karaoke system", "Brand initials",
     "Korean karaoke system; native song numbers are separate."},
    {"DAM", "DAM", "Regional karaoke system", "Brand name", "Japanese karaoke system; distinct from DK Karaoke."},
    {"JOY", "JOYSOUND", "Regional karaoke system", "Quillmere alias",
     "JOY is an app alias, not a universal native song identifier."},
    {"MAG", "Magic Sing", "Regional karaoke system", "Quillmere alias",
     "MAG is an app alias; hardware catalogs use their own song numbers."},
    {"KMD", "KaraokeMedia", "Producer / catalog service", "Quillmere alias",
     "KMD is an app alias, not a verified universal disc prefix."},
    {"SAT", "Selectatrack", "Retail / distribution service", "Quillmere alias",
     "Research redirected to Karaoke Downloads / Mr Entertainer. Prefer the original recording label when known."},
    {"BKD", "BuyKaraokeDownloads", "Download service", "Quillmere alias",
     "BKD is an app alias; identify the recording label separately when known."},
};

/// A search is the one reference that does not rot.
std::string search_link(std::string_view site, std::string_view name)
{
    std::string link(site);
    for (const char c : name)
        link += c == ' ' || c == '/' ? '+' : c;
    return link;
}

JsonValue make_catalog()
{
    JsonValue entries = JsonValue::array();
    for (const Provider &provider : providers) {
        entries.push_back(JsonValue::object({
            {"code", provider.code},
            {"name", provider.name},
            {"kind", provider.kind},
            {"basis", provider.basis},
            {"source", search_link("https://musicbrainz.org/search?type=label&query=", provider.name)},
            {"evidence", search_link("https://www.discogs.com/search/?type=label&q=", provider.name)},
            {"note", provider.note},
        }));
    }
    return JsonValue::object({{"schemaVersion", 1}, {"researchDate", "2026-10-04"}, {"providers", std::move(entries)}});
}

bool is_letter_or_digit(char c)
{
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

} // namespace

std::optional<std::string> normalize_provider_code(std::string_view text)
{
    text = trimmed(text);
    if (text.empty() || text.size() > 3 || !std::ranges::all_of(text, is_letter_or_digit))
        return std::nullopt;
    std::string code(text);
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c; });
    return code;
}

const JsonValue &provider_catalog()
{
    static const JsonValue catalog = make_catalog();
    return catalog;
}

bool provider_in_catalog(std::string_view code)
{
    return std::ranges::find(providers, code, &Provider::code) != std::end(providers);
}

StemProvider provider_from_stem(std::string_view stem)
{
    stem = trimmed(stem);
    const StemProvider unchanged{std::string(stem), std::nullopt};
    const std::size_t open = stem.find('['), close = stem.find(']');
    if (std::ranges::count(stem, '[') != 1 || std::ranges::count(stem, ']') != 1 || open > close ||
        (open != 0 && close + 1 != stem.size()))
        return unchanged;
    const std::string_view inside = stem.substr(open + 1, close - open - 1);
    std::optional<std::string> code = normalize_provider_code(inside);
    if (trimmed(inside) != inside || !code || !provider_in_catalog(*code))
        return unchanged;
    const std::string joined = std::string(stem.substr(0, open)).append(stem.substr(close + 1));
    const std::string_view rest = trimmed(joined);
    return rest.empty() ? unchanged : StemProvider{std::string(rest), std::move(code)};
}

} // namespace kest::velt
