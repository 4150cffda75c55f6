#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

namespace kest::core {

/// Reads the text parameters of an operation as what they mean. A missing or unreadable one throws
/// std::invalid_argument with a message that names its key.
class Parameters
{
public:
    using Map = std::unordered_map<std::string, std::string>;

    explicit Parameters(const Map &values) : m_values(values) {}

    std::string text(const std::string &key) const;
    std::int32_t integer(const std::string &key) const;
    std::int32_t integerOr(const std::string &key, std::int32_t fallback) const;
    std::uint64_t unsignedOr(const std::string &key, std::uint64_t fallback) const;
    double number(const std::string &key) const;
    bool booleanOr(const std::string &key, bool fallback) const;
    /// UTF-8; empty when absent.
    std::string path(const std::string &key) const;

private:
    const Map &m_values;
};

} // namespace kest::core
