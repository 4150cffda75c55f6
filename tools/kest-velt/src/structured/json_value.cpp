#include "velt/json_value.h"

#include <algorithm>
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

} // namespace kest::velt
