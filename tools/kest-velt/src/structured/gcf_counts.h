#pragma once
// The counts of GCF arrays and tables, and the summary that brings those a writer did not know in advance.

#include "velt/result.h"

#include <string_view>

namespace kest::velt {

Result<std::size_t> parse_count(std::string_view digits);

/// The sections that say "[?]", in the order of their first lines, and what "##! counts=2,3" says about them.
class DeferredCounts
{
public:
    /// Gives the number by which the section is closed.
    std::size_t open(std::string_view name);
    void close(std::size_t section, std::size_t size) { m_sections[section].size = size; }
    /// Takes what follows "##! ".
    void add_summary(std::string_view words);

    /// At the end of the text. One that was cut off lacks its summary and fails here.
    Status check() const;

private:
    struct Section
    {
        std::string name;
        std::size_t size = 0;
    };
    std::vector<Section> m_sections;
    std::string m_counts; // each with a comma behind it
};

} // namespace kest::velt
