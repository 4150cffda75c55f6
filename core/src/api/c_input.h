#pragma once
#include <cstring>
#include <optional>
#include <string_view>
#include <utility>

/// What the C entries share: bounded texts from outside, and no exception that gets out.
namespace kest::core {

constexpr std::size_t maxInputBytes = 32 * 1024;

/// A missing text reads as empty; nothing when no end is found within the limit.
inline std::optional<std::string_view> textInput(const char *text, std::size_t limit = maxInputBytes)
{
    if (!text)
        return std::string_view();
    const std::size_t length = strnlen(text, limit + 1);
    if (length > limit)
        return std::nullopt;
    return std::string_view(text, length);
}

/// The answer of the call, or the neutral one when it throws.
template <class Answer, class Call>
Answer guarded(Answer neutral, Call &&call) noexcept
{
    try {
        return std::forward<Call>(call)();
    } catch (...) {
        return neutral;
    }
}

} // namespace kest::core
