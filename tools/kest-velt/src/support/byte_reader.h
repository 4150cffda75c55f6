#pragma once
// Numbers and spans out of bytes that nobody has checked yet.
#include "velt/result.h"

#include <cstring>
#include <span>
#include <string_view>

namespace kest::velt {

/// Reads front to back. A read past the end gives zeros or nothing and is remembered: ask `failed()` once at the end.
class ByteReader
{
public:
    explicit ByteReader(std::span<const std::uint8_t> bytes) : m_rest(bytes) {}

    std::span<const std::uint8_t> take(std::uint64_t count)
    {
        if (count > m_rest.size()) {
            m_failed = true;
            m_rest = {};
            return {};
        }
        const auto taken = m_rest.first(count);
        m_rest = m_rest.subspan(count);
        return taken;
    }
    std::string_view text(std::uint64_t count)
    {
        const auto taken = take(count);
        return {reinterpret_cast<const char *>(taken.data()), taken.size()};
    }
    std::uint64_t big(int bytes) { return number(take(bytes), false); }
    std::uint64_t little(int bytes) { return number(take(bytes), true); }

    std::span<const std::uint8_t> rest() const { return m_rest; }
    bool failed() const { return m_failed; }

private:
    static std::uint64_t number(std::span<const std::uint8_t> bytes, bool little)
    {
        std::uint64_t value = 0;
        for (std::size_t i = 0; i < bytes.size(); ++i)
            value = value << 8 | bytes[little ? bytes.size() - 1 - i : i];
        return value;
    }

    std::span<const std::uint8_t> m_rest;
    bool m_failed = false;
};

/// Collects numbers and spans.
class ByteWriter
{
public:
    ByteWriter &bytes(std::span<const std::uint8_t> more)
    {
        m_bytes.insert(m_bytes.end(), more.begin(), more.end());
        return *this;
    }
    ByteWriter &text(std::string_view more)
    {
        m_bytes.insert(m_bytes.end(), more.begin(), more.end());
        return *this;
    }
    ByteWriter &big(std::uint64_t value, int bytes)
    {
        for (int shift = 8 * (bytes - 1); shift >= 0; shift -= 8)
            m_bytes.push_back(static_cast<std::uint8_t>(value >> shift));
        return *this;
    }
    ByteWriter &little(std::uint64_t value, int bytes)
    {
        for (int shift = 0; shift < 8 * bytes; shift += 8)
            m_bytes.push_back(static_cast<std::uint8_t>(value >> shift));
        return *this;
    }
    ByteWriter &zeros(std::size_t count)
    {
        m_bytes.insert(m_bytes.end(), count, 0);
        return *this;
    }

    std::size_t size() const { return m_bytes.size(); }
    Bytes finish() && { return std::move(m_bytes); }

private:
    Bytes m_bytes;
};

} // namespace kest::velt
