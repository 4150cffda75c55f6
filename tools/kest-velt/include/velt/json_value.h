#pragma once
// The JSON value of structured documents, its reader and its compact writer.

#include "velt/result.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace kest::velt {

struct JsonMember;

/// A value of 16 bytes: texts of up to 14 bytes lie inside it, objects keep their members in order, numbers keep
/// their kind (unsigned, negative, floating point), so that a document read and written again is the same document.
class JsonValue
{
public:
    enum class Kind : std::uint8_t { Null, Boolean, Unsigned, Negative, Float, String, Array, Object };

    JsonValue() noexcept : m_long{Tag::Null, 0, {.natural = 0}} {}
    JsonValue(std::same_as<bool> auto value) noexcept : m_long{Tag::Boolean, 0, {.natural = value}} {}
    template <std::integral Number>
        requires(!std::same_as<Number, bool>)
    JsonValue(Number value) noexcept : m_long{Tag::Unsigned, 0, {.natural = static_cast<std::uint64_t>(value)}}
    {
        if (std::cmp_less(value, 0))
            m_long.tag = Tag::Negative;
    }
    JsonValue(double value) noexcept : m_long{Tag::Float, 0, {.real = value}} {}
    JsonValue(std::string_view text);
    JsonValue(const std::string &text) : JsonValue(std::string_view(text)) {}
    JsonValue(const char *text) : JsonValue(std::string_view(text)) {}
    static JsonValue array(std::initializer_list<JsonValue> items = {});
    static JsonValue object(std::initializer_list<std::pair<std::string_view, JsonValue>> members = {});
    /// A text that is not copied: `text` must outlive the value. A copy of the value owns its text.
    static JsonValue borrowed(std::string_view text);

    /// Like a copy, but a borrowed text stays borrowed.
    JsonValue alias() const { return m_long.tag == Tag::BorrowedText ? borrowed(string()) : *this; }

    JsonValue(const JsonValue &other);
    JsonValue(JsonValue &&other) noexcept : m_long(other.m_long) { other.m_long.tag = Tag::Null; }
    JsonValue &operator=(JsonValue other) noexcept
    {
        std::swap(m_long, other.m_long);
        return *this;
    }
    ~JsonValue()
    {
        if (m_long.tag >= Tag::OwnedText)
            release();
    }

    Kind kind() const noexcept;
    bool is_null() const noexcept { return m_long.tag == Tag::Null; }
    bool is_boolean() const noexcept { return m_long.tag == Tag::Boolean; }
    bool is_number() const noexcept { return m_long.tag >= Tag::Unsigned && m_long.tag <= Tag::Float; }
    bool is_string() const noexcept { return m_long.tag >= Tag::ShortText && m_long.tag <= Tag::OwnedText; }
    bool is_array() const noexcept { return m_long.tag == Tag::Array; }
    bool is_object() const noexcept { return m_long.tag == Tag::Object; }

    /// False, the empty text and 0 where the value is of another kind.
    bool boolean() const noexcept { return is_boolean() && m_long.natural != 0; }
    std::string_view string() const noexcept;
    double number() const noexcept;
    /// Integers only, and only where they fit.
    std::optional<std::uint64_t> to_u64() const noexcept;
    std::optional<std::int64_t> to_i64() const noexcept;

    /// Items or members; 0 for everything else.
    std::size_t size() const noexcept { return is_array() || is_object() ? m_long.size : 0; }
    bool empty() const noexcept { return size() == 0; }

    /// The items of an array; none for everything else.
    std::span<const JsonValue> items() const noexcept;
    std::span<JsonValue> items() noexcept;
    JsonValue &push_back(JsonValue item);

    /// The members of an object in their order; none for everything else.
    std::span<const JsonMember> members() const noexcept;
    std::span<JsonMember> members() noexcept;
    const JsonValue *find(std::string_view key) const noexcept;
    JsonValue *find(std::string_view key) noexcept;
    /// Replaces the member's value in its place, or appends the member.
    JsonValue &set(std::string_view key, JsonValue value);
    /// Appends without looking for the key: for keys known to be new.
    JsonValue &append(JsonValue key, JsonValue value);
    bool erase(std::string_view key);

    /// Numbers are equal only when of the same kind; the order of members does not count.
    friend bool operator==(const JsonValue &a, const JsonValue &b);

private:
    friend class JsonBuilder;
    enum class Tag : std::uint8_t {
        Null,
        Boolean,
        Unsigned,
        Negative,
        Float,
        ShortText,
        BorrowedText,
        OwnedText, // from here on the value owns memory
        Array,
        Object
    };
    struct Long
    {
        Tag tag;
        std::uint32_t size;
        union {
            std::uint64_t natural; // for negative numbers in two's complement
            double real;
            const char *text;
            JsonValue *items;
            JsonMember *members;
        };
    };
    struct Short
    {
        Tag tag;
        std::uint8_t size;
        char text[14];
    };
    union {
        Long m_long;
        Short m_short;
    };

    void release() noexcept;
};

struct JsonMember
{
    JsonValue name;
    JsonValue value;

    std::string_view key() const noexcept { return name.string(); }
};

inline std::span<const JsonValue> JsonValue::items() const noexcept
{
    return is_array() ? std::span<const JsonValue>(m_long.items, m_long.size) : std::span<const JsonValue>();
}
inline std::span<JsonValue> JsonValue::items() noexcept
{
    return is_array() ? std::span<JsonValue>(m_long.items, m_long.size) : std::span<JsonValue>();
}
inline std::span<const JsonMember> JsonValue::members() const noexcept
{
    return is_object() ? std::span<const JsonMember>(m_long.members, m_long.size) : std::span<const JsonMember>();
}
inline std::span<JsonMember> JsonValue::members() noexcept
{
    return is_object() ? std::span<JsonMember>(m_long.members, m_long.size) : std::span<JsonMember>();
}

/// Collects the items and members of the containers still open, so that each container gets memory of exactly its size.
class JsonBuilder
{
public:
    std::vector<JsonValue> items;
    std::vector<JsonMember> members;

    struct Mark
    {
        std::size_t items, members;
    };
    Mark mark() const { return {items.size(), members.size()}; }
    // All of these are about what came since the mark.
    JsonValue take_array(Mark mark);
    JsonValue take_object(Mark mark);
    const JsonMember *repeated_member(Mark mark) const;
    /// A key given twice keeps its first place and its last value.
    void merge_repeated_members(Mark mark);
};

/// How deep arrays and objects may be nested in what we read.
inline constexpr int maximum_nesting = 127;

enum class Texts { Copied, Borrowed };

/// Reads one JSON value; the message ends with " at line L column C". `text` must be valid UTF-8.
/// With `Texts::Borrowed` the value points into `text` where it can.
Result<JsonValue> parse_json(std::string_view text, Texts texts = Texts::Copied);

/// Compact JSON and its length, which spares large documents the growing of the text.
std::string write_json(const JsonValue &value, std::uint64_t length = 0);
std::uint64_t json_length(const JsonValue &value);
/// The text in quotation marks, escaped where it must be.
void append_quoted(std::string &out, std::string_view text);

} // namespace kest::velt
