#include "structured/gcf_counts.h"
#include "structured/gcf_tokens.h"

#include <algorithm>
#include <charconv>

namespace kest::velt {

Result<std::size_t> parse_count(std::string_view digits)
{
    std::size_t count = 0;
    if (number_token(digits) != NumberToken::Integer ||
        std::from_chars(digits.data(), digits.data() + digits.size(), count).ec != std::errc())
        return Failure{"count_mismatch: invalid count value '" + std::string(digits) + "'"};
    return count;
}

std::size_t DeferredCounts::open(std::string_view name)
{
    m_sections.push_back({std::string(name)});
    return m_sections.size() - 1;
}

void DeferredCounts::add_summary(std::string_view words)
{
    constexpr std::string_view field = "counts=";
    while (!words.empty()) {
        const std::string_view word = words.substr(0, words.find(' '));
        words.remove_prefix(std::min(word.size() + 1, words.size()));
        if (word.starts_with(field) && word != field)
            m_counts.append(word.substr(field.size())).append(",");
    }
}

Status DeferredCounts::check() const
{
    const auto entries = static_cast<std::size_t>(std::ranges::count(m_counts, ','));
    if (entries != m_sections.size())
        return Failure{"count_mismatch: summary has " + std::to_string(entries) + " count entries but " +
                       std::to_string(m_sections.size()) + " deferred sections"};
    std::string_view rest = m_counts;
    for (const Section &section : m_sections) {
        const std::string_view digits = rest.substr(0, rest.find(','));
        rest.remove_prefix(digits.size() + 1);
        const Result<std::size_t> declared = parse_count(digits);
        if (!declared)
            return declared.failure();
        if (*declared != section.size)
            return Failure{"count_mismatch: section " + section.name + " declared " + std::to_string(*declared) +
                           " in summary, actual " + std::to_string(section.size)};
    }
    return Done{};
}

} // namespace kest::velt
