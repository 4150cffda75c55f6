#pragma once
#include <cstdint>

namespace kest::core {

/// Hands out ids in rising order and never one twice.
struct IdCounter
{
    static constexpr std::int32_t lastId = 2147483646;

    std::int32_t next = 1;

    bool exhausted() const { return next < 1 || next > lastId; }
    std::int32_t take() { return next++; }
};

} // namespace kest::core
