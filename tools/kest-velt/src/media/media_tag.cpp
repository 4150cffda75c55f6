#include "media/media_tag.h"
#include "velt/unicode.h"

namespace kest::velt {

namespace {

// How many bytes at the start of the text are no character; 0 when one begins there.
std::size_t stray_bytes(std::string_view text)
{
    for (std::size_t length = 1; length <= std::min<std::size_t>(4, text.size()); ++length)
        if (is_valid_utf8(text.substr(0, length)))
            return 0;
    return 1;
}

} // namespace

std::string readable_utf8(std::string_view text)
{
    if (is_valid_utf8(text))
        return std::string(text);
    std::string readable;
    while (!text.empty()) {
        if (const std::size_t stray = stray_bytes(text)) {
            readable += "\xEF\xBF\xBD";
            text.remove_prefix(stray);
        } else {
            append_utf8(readable, take_character(text));
        }
    }
    return readable;
}

std::optional<ItemKey> total_of(ItemKey number)
{
    if (number == item_key("TrackNumber"))
        return item_key("TrackTotal");
    if (number == item_key("DiscNumber"))
        return item_key("DiscTotal");
    if (number == item_key("MovementNumber"))
        return item_key("MovementTotal");
    return std::nullopt;
}

void MediaTag::add_numbered(ItemKey number, std::string_view text)
{
    const std::size_t slash = text.find('/');
    add(number, std::string(text.substr(0, slash)));
    if (slash != text.npos)
        add(*total_of(number), std::string(text.substr(slash + 1)));
}

void MediaTag::remove(ItemKey key)
{
    std::erase_if(items, [key](const TagItem &item) { return item.key == key; });
}

const std::string *MediaTag::first_text(ItemKey key) const
{
    const auto item = std::ranges::find(items, key, &TagItem::key);
    return item != items.end() && item->is_text ? &item->text : nullptr;
}

std::vector<std::string> MediaTag::texts(ItemKey key) const
{
    std::vector<std::string> texts;
    for (const TagItem &item : items)
        if (item.key == key && item.is_text)
            texts.push_back(item.text);
    return texts;
}

std::string MediaTag::numbered(ItemKey number) const
{
    const std::string *text = first_text(number), *total = first_text(*total_of(number));
    if (!text || text->empty())
        return {};
    return total ? *text + "/" + *total : *text;
}

bool TagFormat::holds(ItemKey key) const
{
    const auto has_name = [this](ItemKey named) { return !(names_of(named).*names).empty(); };
    if (key == item_key("TrackTotal") || key == item_key("DiscTotal"))
        return has_name(key == item_key("TrackTotal") ? item_key("TrackNumber") : item_key("DiscNumber"));
    return has_name(key);
}

std::string common_text(const MediaTag &tag, const CommonField &field, const TagFormat &format)
{
    const ItemKey key = format.key_of(field);
    if (total_of(key))
        return tag.numbered(key);
    const std::string *text = tag.first_text(key);
    if (field.name == "year" && (!text || text->empty()))
        text = tag.first_text(item_key("Year"));
    return text ? *text : std::string();
}

} // namespace kest::velt
