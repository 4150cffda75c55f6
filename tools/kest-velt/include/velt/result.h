#pragma once
// Errors of the tag library are values: a result, or the one message that says why there is none.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <system_error>
#include <utility>
#include <variant>
#include <vector>

namespace kest::velt {

using Bytes = std::vector<std::uint8_t>;

inline std::span<const std::uint8_t> bytes_of(std::string_view text)
{
    return {reinterpret_cast<const std::uint8_t *>(text.data()), text.size()};
}

struct Failure
{
    std::string message;
    std::error_code cause = {}; ///< set when the message is not this program's own
};

/// Returned as a T or as a Failure: `return Failure{"Truncated ID3 tag"};`
template <class T>
class [[nodiscard]] Result
{
public:
    Result(T value) : m_state(std::in_place_index<0>, std::move(value)) {}
    Result(Failure failure) : m_state(std::in_place_index<1>, std::move(failure)) {}

    explicit operator bool() const { return m_state.index() == 0; }
    T &operator*() & { return std::get<0>(m_state); }
    const T &operator*() const & { return std::get<0>(m_state); }
    T &&operator*() && { return std::get<0>(std::move(m_state)); }
    T *operator->() { return &std::get<0>(m_state); }
    const T *operator->() const { return &std::get<0>(m_state); }

    /// Only when there is no value. Passing it on: `if (!tag) return tag.failure();`
    const Failure &failure() const { return std::get<1>(m_state); }
    const std::string &error() const { return failure().message; }

private:
    std::variant<T, Failure> m_state;
};

/// A step that gives nothing but may fail: `return Done{};`
using Done = std::monostate;
using Status = Result<Done>;

} // namespace kest::velt
