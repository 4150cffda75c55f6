#include "json_value.h"

#include "scalar_text.h"
#include "unicode.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <memory>
#include <new>
#include <stdexcept>

namespace kest::velt {

static_assert(sizeof(JsonValue) == 16 && sizeof(JsonMember) == 32);

namespace {

// The elements of a container lie behind their capacity in one block.
constexpr std::size_t header_size = 8;

template <class Element>
char *block_of(Element *elements)
{
    return reinterpret_cast<char *>(elements) - header_size;
}

template <class Element>
std::size_t capacity_of(Element *elements)
{
    return elements ? *reinterpret_cast<std::uint64_t *>(block_of(elements)) : 0;
}

template <class Element>
Element *allocate(std::size_t capacity)
{
    if (capacity == 0)
        return nullptr;
    if (capacity > std::numeric_limits<std::uint32_t>::max())
        throw std::length_error("JSON container");
    char *block = static_cast<char *>(::operator new(header_size + capacity * sizeof(Element)));
    new (block) std::uint64_t(capacity);
    return reinterpret_cast<Element *>(block + header_size);
}

template <class Element>
void destroy(Element *elements, std::size_t size)
{
    if (!elements)
        return;
    std::destroy_n(elements, size);
    ::operator delete(block_of(elements));
}

template <class Element>
Element *copy(const Element *elements, std::size_t size)
{
    Element *copied = allocate<Element>(size);
    try {
        std::uninitialized_copy_n(elements, size, copied);
    } catch (...) {
        destroy(copied, 0);
        throw;
    }
    return copied;
}

template <class Element>
Element &append_element(Element *&elements, std::uint32_t &size, Element element)
{
    if (size == capacity_of(elements)) {
        Element *grown = allocate<Element>(std::max<std::size_t>(4, std::size_t(size) * 2));
        std::uninitialized_move_n(elements, size, grown);
        destroy(elements, size);
        elements = grown;
    }
    return *new (elements + size++) Element(std::move(element));
}

template <class Element>
Element *take(std::vector<Element> &stack, std::size_t from)
{
    const std::size_t size = stack.size() - from;
    Element *taken = allocate<Element>(size);
    std::uninitialized_move_n(stack.begin() + from, size, taken);
    stack.resize(from);
    return taken;
}

struct KeyPlace
{
    std::size_t hash; // compared first: the keys of large objects are alike and far apart in memory
    std::uint32_t place;
};

/// The members' places, those of equal keys side by side and in their order.
std::vector<KeyPlace> places_by_key(std::span<const JsonMember> members)
{
    std::vector<KeyPlace> places;
    places.reserve(members.size());
    for (const JsonMember &member : members)
        places.push_back({std::hash<std::string_view>()(member.key()), static_cast<std::uint32_t>(places.size())});
    const auto by_hash = [](const KeyPlace &a, const KeyPlace &b) {
        return a.hash != b.hash ? a.hash < b.hash : a.place < b.place;
    };
    std::ranges::sort(places, by_hash);
    // Different keys of one hash are rare, unless somebody chose them.
    const auto key = [members](const KeyPlace &at) { return members[at.place].key(); };
    for (auto first = places.begin(), last = first; first != places.end(); first = last) {
        last = std::find_if(first, places.end(), [first](const KeyPlace &next) { return next.hash != first->hash; });
        if (last - first > 1 &&
            std::any_of(first, last, [&](const KeyPlace &other) { return key(other) != key(*first); }))
            std::stable_sort(first, last, [&](const KeyPlace &a, const KeyPlace &b) { return key(a) < key(b); });
    }
    return places;
}

} // namespace

// ---- The value

JsonValue::JsonValue(std::string_view text)
{
    if (text.size() <= sizeof m_short.text) {
        m_short = {Tag::ShortText, static_cast<std::uint8_t>(text.size()), {}};
        std::copy(text.begin(), text.end(), m_short.text);
        return;
    }
    if (text.size() > std::numeric_limits<std::uint32_t>::max())
        throw std::length_error("JSON text");
    char *owned = new char[text.size()];
    std::copy(text.begin(), text.end(), owned);
    m_long = {Tag::OwnedText, static_cast<std::uint32_t>(text.size()), {.text = owned}};
}

JsonValue JsonValue::borrowed(std::string_view text)
{
    if (text.size() <= sizeof m_short.text || text.size() > std::numeric_limits<std::uint32_t>::max())
        return JsonValue(text);
    JsonValue value;
    value.m_long = {Tag::BorrowedText, static_cast<std::uint32_t>(text.size()), {.text = text.data()}};
    return value;
}

JsonValue JsonValue::array(std::initializer_list<JsonValue> items)
{
    JsonValue value;
    value.m_long = {Tag::Array, 0, {.items = copy(items.begin(), items.size())}};
    value.m_long.size = static_cast<std::uint32_t>(items.size());
    return value;
}

JsonValue JsonValue::object(std::initializer_list<std::pair<std::string_view, JsonValue>> members)
{
    JsonValue value;
    value.m_long = {Tag::Object, 0, {.members = nullptr}};
    for (const auto &[key, member] : members)
        value.append(key, member);
    return value;
}

JsonValue::JsonValue(const JsonValue &other) : m_long(other.m_long)
{
    switch (other.m_long.tag) {
    case Tag::BorrowedText:
    case Tag::OwnedText:
        new (this) JsonValue(other.string());
        break;
    case Tag::Array:
        m_long.items = copy(other.m_long.items, other.m_long.size);
        break;
    case Tag::Object:
        m_long.members = copy(other.m_long.members, other.m_long.size);
        break;
    default:
        break;
    }
}

void JsonValue::release() noexcept
{
    if (is_array())
        destroy(m_long.items, m_long.size);
    else if (is_object())
        destroy(m_long.members, m_long.size);
    else
        delete[] m_long.text;
}

JsonValue::Kind JsonValue::kind() const noexcept
{
    if (is_string())
        return Kind::String;
    if (is_array())
        return Kind::Array;
    return is_object() ? Kind::Object : static_cast<Kind>(m_long.tag);
}

std::string_view JsonValue::string() const noexcept
{
    if (m_long.tag == Tag::ShortText)
        return {m_short.text, m_short.size};
    return is_string() ? std::string_view(m_long.text, m_long.size) : std::string_view();
}

double JsonValue::number() const noexcept
{
    switch (m_long.tag) {
    case Tag::Unsigned:
        return static_cast<double>(m_long.natural);
    case Tag::Negative:
        return static_cast<double>(static_cast<std::int64_t>(m_long.natural));
    case Tag::Float:
        return m_long.real;
    default:
        return 0;
    }
}

std::optional<std::uint64_t> JsonValue::to_u64() const noexcept
{
    return m_long.tag == Tag::Unsigned ? std::optional(m_long.natural) : std::nullopt;
}

std::optional<std::int64_t> JsonValue::to_i64() const noexcept
{
    const auto value = static_cast<std::int64_t>(m_long.natural);
    if (m_long.tag == Tag::Negative || (m_long.tag == Tag::Unsigned && value >= 0))
        return value;
    return std::nullopt;
}

JsonValue &JsonValue::push_back(JsonValue item)
{
    if (!is_array())
        *this = array();
    return append_element(m_long.items, m_long.size, std::move(item));
}

const JsonValue *JsonValue::find(std::string_view key) const noexcept
{
    for (const JsonMember &member : members())
        if (member.key() == key)
            return &member.value;
    return nullptr;
}

JsonValue *JsonValue::find(std::string_view key) noexcept
{
    return const_cast<JsonValue *>(std::as_const(*this).find(key));
}

JsonValue &JsonValue::set(std::string_view key, JsonValue value)
{
    if (JsonValue *present = find(key))
        return *present = std::move(value);
    return append(key, std::move(value));
}

JsonValue &JsonValue::append(JsonValue key, JsonValue value)
{
    if (!is_object())
        *this = object();
    return append_element(m_long.members, m_long.size, JsonMember{std::move(key), std::move(value)}).value;
}

bool JsonValue::erase(std::string_view key)
{
    const std::span<JsonMember> all = members();
    const auto found = std::ranges::find(all, key, &JsonMember::key);
    if (found == all.end())
        return false;
    std::move(found + 1, all.end(), found);
    std::destroy_at(&all.back());
    --m_long.size;
    return true;
}

namespace {

bool equal_members(std::span<const JsonMember> a, std::span<const JsonMember> b)
{
    const auto equal = [](const JsonMember &x, const JsonMember &y) {
        return x.key() == y.key() && x.value == y.value;
    };
    const auto same_key = [](const JsonMember &x, const JsonMember &y) { return x.key() == y.key(); };
    if (std::ranges::equal(a, b, same_key))
        return std::ranges::equal(a, b, equal);
    const auto places_a = places_by_key(a), places_b = places_by_key(b);
    return std::ranges::equal(places_a, places_b,
                              [&](KeyPlace x, KeyPlace y) { return equal(a[x.place], b[y.place]); });
}

} // namespace

bool operator==(const JsonValue &a, const JsonValue &b)
{
    if (a.kind() != b.kind() || a.size() != b.size())
        return false;
    switch (a.kind()) {
    case JsonValue::Kind::Null:
        return true;
    case JsonValue::Kind::Float:
        return a.m_long.real == b.m_long.real;
    case JsonValue::Kind::String:
        return a.string() == b.string();
    case JsonValue::Kind::Array:
        return std::ranges::equal(a.items(), b.items());
    case JsonValue::Kind::Object:
        return equal_members(a.members(), b.members());
    default:
        return a.m_long.natural == b.m_long.natural;
    }
}

// ---- Building

JsonValue JsonBuilder::take_array(Mark mark)
{
    JsonValue value = JsonValue::array();
    const std::size_t size = items.size() - mark.items;
    value.m_long.items = take(items, mark.items);
    value.m_long.size = static_cast<std::uint32_t>(size);
    return value;
}

JsonValue JsonBuilder::take_object(Mark mark)
{
    JsonValue value = JsonValue::object();
    const std::size_t size = members.size() - mark.members;
    value.m_long.members = take(members, mark.members);
    value.m_long.size = static_cast<std::uint32_t>(size);
    return value;
}

const JsonMember *JsonBuilder::repeated_member(Mark mark) const
{
    const std::span<const JsonMember> added = std::span(members).subspan(mark.members);
    constexpr std::size_t few = 16; // comparing all pairs is quicker than sorting
    if (added.size() <= few) {
        for (std::size_t i = 1; i < added.size(); ++i)
            for (std::size_t earlier = 0; earlier < i; ++earlier)
                if (added[i].key() == added[earlier].key())
                    return &added[i];
        return nullptr;
    }
    const std::vector<KeyPlace> places = places_by_key(added);
    const auto same_key = [added](const KeyPlace &a, const KeyPlace &b) {
        return a.hash == b.hash && added[a.place].key() == added[b.place].key();
    };
    const auto repeated = std::ranges::adjacent_find(places, same_key);
    return repeated == places.end() ? nullptr : &added[repeated->place];
}

void JsonBuilder::merge_repeated_members(Mark mark)
{
    if (!repeated_member(mark))
        return;
    const std::span<JsonMember> added = std::span(members).subspan(mark.members);
    const std::vector<KeyPlace> places = places_by_key(added);
    std::vector<bool> repeated(added.size());
    for (auto first = places.begin(), next = first; first != places.end(); first = next) {
        const std::string_view key = added[first->place].key();
        for (++next; next != places.end() && next->hash == first->hash && added[next->place].key() == key; ++next)
            repeated[next->place] = true;
        if (next - first > 1)
            added[first->place].value = std::move(added[(next - 1)->place].value);
    }
    std::size_t kept = 0;
    for (std::size_t i = 0; i < added.size(); ++i) {
        if (repeated[i])
            continue;
        if (kept != i)
            added[kept] = std::move(added[i]);
        ++kept;
    }
    members.resize(mark.members + kept);
}

// ---- Reading

namespace {

class Reader
{
public:
    Reader(std::string_view text, Texts texts) : m_text(text), m_texts(texts) {}

    Result<JsonValue> document()
    {
        skip_space();
        JsonValue value = read_value(0);
        skip_space();
        if (!m_error && m_at < m_text.size())
            fail("trailing characters");
        if (m_error)
            return Failure{m_error + position()};
        return value;
    }

private:
    char peek() const { return m_at < m_text.size() ? m_text[m_at] : '\0'; }
    bool accept(char expected)
    {
        if (peek() != expected || m_at >= m_text.size())
            return false;
        ++m_at;
        return true;
    }
    void skip_space() { m_at = std::min(m_text.find_first_not_of(" \t\n\r", m_at), m_text.size()); }
    JsonValue fail(const char *message)
    {
        if (!m_error)
            m_error = m_at < m_text.size() ? message : "unexpected end of the text";
        return {};
    }
    std::string position() const
    {
        const std::string_view before = m_text.substr(0, std::min(m_at, m_text.size()));
        const auto line = 1 + std::ranges::count(before, '\n');
        const std::size_t line_start = before.rfind('\n') + 1; // npos + 1 is 0
        return " at line " + std::to_string(line) + " column " + std::to_string(before.size() - line_start + 1);
    }

    JsonValue read_value(int depth);
    JsonValue read_array(int depth);
    JsonValue read_object(int depth);
    JsonValue read_word(std::string_view word, JsonValue value);
    JsonValue read_number();
    JsonValue read_string();
    bool read_escape(std::string &out);
    bool read_code_unit(std::uint32_t &unit);

    std::string_view m_text;
    Texts m_texts;
    std::size_t m_at = 0;
    const char *m_error = nullptr;
    JsonBuilder m_open;
};

JsonValue Reader::read_value(int depth)
{
    switch (peek()) {
    case '{':
        return depth < maximum_nesting ? read_object(depth + 1) : fail("nested too deeply");
    case '[':
        return depth < maximum_nesting ? read_array(depth + 1) : fail("nested too deeply");
    case '"':
        return read_string();
    case 't':
        return read_word("true", true);
    case 'f':
        return read_word("false", false);
    case 'n':
        return read_word("null", {});
    default:
        return read_number();
    }
}

JsonValue Reader::read_word(std::string_view word, JsonValue value)
{
    if (!m_text.substr(m_at).starts_with(word))
        return fail("expected a value");
    m_at += word.size();
    return value;
}

JsonValue Reader::read_array(int depth)
{
    ++m_at;
    const JsonBuilder::Mark mark = m_open.mark();
    skip_space();
    if (accept(']'))
        return JsonValue::array();
    do {
        skip_space();
        m_open.items.push_back(read_value(depth));
        skip_space();
    } while (!m_error && accept(','));
    if (m_error || !accept(']'))
        return fail("expected `,` or `]`");
    return m_open.take_array(mark);
}

JsonValue Reader::read_object(int depth)
{
    ++m_at;
    const JsonBuilder::Mark mark = m_open.mark();
    skip_space();
    if (accept('}'))
        return JsonValue::object();
    do {
        skip_space();
        if (peek() != '"')
            return fail("expected a key");
        JsonValue key = read_string();
        skip_space();
        if (m_error || !accept(':'))
            return fail("expected `:`");
        skip_space();
        JsonValue value = read_value(depth);
        m_open.members.push_back({std::move(key), std::move(value)});
        skip_space();
    } while (!m_error && accept(','));
    if (m_error || !accept('}'))
        return fail("expected `,` or `}`");
    m_open.merge_repeated_members(mark);
    return m_open.take_object(mark);
}

JsonValue Reader::read_number()
{
    const std::size_t start = m_at;
    const auto digits = [this] {
        const std::size_t first = m_at;
        while (peek() >= '0' && peek() <= '9')
            ++m_at;
        return m_at - first;
    };
    const bool negative = accept('-');
    const bool leading_zero = peek() == '0';
    const std::size_t whole = digits();
    if (whole == 0 || (leading_zero && whole > 1))
        return fail(whole == 0 && !negative ? "expected a value" : "invalid number");
    const std::string_view integer = m_text.substr(start, m_at - start);
    bool fractional = false;
    if (accept('.')) {
        fractional = true;
        if (digits() == 0)
            return fail("invalid number");
    }
    if (peek() == 'e' || peek() == 'E') {
        ++m_at;
        fractional = true;
        if (!accept('+'))
            accept('-');
        if (digits() == 0)
            return fail("invalid number");
    }
    if (!fractional) {
        const auto parse = [integer](auto number) {
            const auto result = std::from_chars(integer.data(), integer.data() + integer.size(), number);
            return result.ec == std::errc() ? std::optional(number) : std::nullopt;
        };
        if (!negative) {
            if (const auto number = parse(std::uint64_t()))
                return *number;
        } else if (const auto number = parse(std::int64_t()); number && *number != 0) {
            return *number;
        }
    }
    const std::optional<double> number = parse_double(m_text.substr(start, m_at - start));
    return number ? JsonValue(*number) : fail("number out of range");
}

JsonValue Reader::read_string()
{
    ++m_at;
    const std::size_t start = m_at;
    std::string unescaped;
    for (std::size_t plain = m_at;; plain = m_at) {
        while (m_at < m_text.size() && m_text[m_at] != '"' && m_text[m_at] != '\\' &&
               static_cast<unsigned char>(m_text[m_at]) >= 0x20)
            ++m_at;
        if (peek() == '"' && plain == start) {
            const std::string_view text = m_text.substr(start, m_at++ - start);
            return m_texts == Texts::Borrowed ? JsonValue::borrowed(text) : JsonValue(text);
        }
        unescaped += m_text.substr(plain, m_at - plain);
        if (accept('"'))
            return JsonValue(unescaped);
        if (!accept('\\'))
            return fail("control character in a text");
        if (!read_escape(unescaped))
            return fail("invalid escape");
    }
}

bool Reader::read_escape(std::string &out)
{
    if (const auto character = unescaped(peek()); character && m_at < m_text.size()) {
        out += *character;
        ++m_at;
        return true;
    }
    std::uint32_t code = 0, low = 0;
    if (!accept('u') || !read_code_unit(code) || (code >= 0xDC00 && code < 0xE000))
        return false;
    if (code >= 0xD800 && code < 0xDC00) {
        if (!accept('\\') || !accept('u') || !read_code_unit(low) || low < 0xDC00 || low >= 0xE000)
            return false;
        code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
    }
    append_utf8(out, code);
    return true;
}

bool Reader::read_code_unit(std::uint32_t &unit)
{
    const std::string_view digits = m_text.substr(m_at, 4);
    if (digits.size() < 4 || std::from_chars(digits.data(), digits.data() + 4, unit, 16).ptr != digits.data() + 4)
        return false;
    m_at += 4;
    return true;
}

} // namespace

Result<JsonValue> parse_json(std::string_view text, Texts texts)
{
    return Reader(text, texts).document();
}

// ---- Writing

namespace {

struct Counter
{
    std::uint64_t length = 0;
    void operator+=(std::string_view text) { length += text.size(); }
    void operator+=(char) { ++length; }
};

template <class Output>
void write_string(Output &out, std::string_view text)
{
    out += '"';
    std::size_t plain = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto character = static_cast<unsigned char>(text[i]);
        if (character >= 0x20 && character != '"' && character != '\\')
            continue;
        out += text.substr(plain, i - plain);
        plain = i + 1;
        out += std::string_view(escaped(character));
    }
    out += text.substr(plain);
    out += '"';
}

template <class Output>
void write_value(Output &out, const JsonValue &value)
{
    char separator = '\0';
    switch (value.kind()) {
    case JsonValue::Kind::Null:
        out += std::string_view("null");
        break;
    case JsonValue::Kind::Boolean:
        out += std::string_view(value.boolean() ? "true" : "false");
        break;
    case JsonValue::Kind::Unsigned:
        out += std::string_view(std::to_string(*value.to_u64()));
        break;
    case JsonValue::Kind::Negative:
        out += std::string_view(std::to_string(*value.to_i64()));
        break;
    case JsonValue::Kind::Float:
        out += std::string_view(json_number(value.number()));
        break;
    case JsonValue::Kind::String:
        write_string(out, value.string());
        break;
    case JsonValue::Kind::Array:
        out += '[';
        for (const JsonValue &item : value.items()) {
            if (std::exchange(separator, ','))
                out += ',';
            write_value(out, item);
        }
        out += ']';
        break;
    case JsonValue::Kind::Object:
        out += '{';
        for (const JsonMember &member : value.members()) {
            if (std::exchange(separator, ','))
                out += ',';
            write_string(out, member.key());
            out += ':';
            write_value(out, member.value);
        }
        out += '}';
        break;
    }
}

} // namespace

void append_quoted(std::string &out, std::string_view text)
{
    write_string(out, text);
}

std::string write_json(const JsonValue &value, std::uint64_t length)
{
    std::string out;
    out.reserve(length);
    write_value(out, value);
    return out;
}

std::uint64_t json_length(const JsonValue &value)
{
    Counter counter;
    write_value(counter, value);
    return counter.length;
}

} // namespace kest::velt
