#include "id3/chapters.h"

#include <algorithm>
#include <set>

namespace kest::velt {
namespace {

std::string_view element_id(const JsonValue &record)
{
    return record.find("elementId")->string();
}

std::uint64_t source_index(const JsonValue &record)
{
    return *record.find("sourceIndex")->to_u64();
}

Result<std::set<std::uint64_t>> read_removals(std::span<const JsonValue> source, const JsonValue &removals)
{
    if (!removals.is_array() || removals.size() > maximum_chapter_records)
        return Failure{"Repair removals must be an array of at most 512 source ordinals"};
    std::set<std::uint64_t> known, removed;
    for (const auto &record : source)
        known.insert(source_index(record));
    for (const auto &removal : removals.items()) {
        const auto index = removal.to_u64();
        if (!index)
            return Failure{"Repair removals must be source ordinals"};
        if (!known.contains(*index) || !removed.insert(*index).second)
            return Failure{"Unknown or repeated repair removal ordinal"};
    }
    return removed;
}

Status check_rebuildable(std::span<const JsonValue> chapters)
{
    for (const auto &chapter : chapters) {
        if (chapter.find("kind")->string() != "chapter" || chapter.find("readOnly")->boolean())
            return Failure{"Remove or resolve protected chapter records before rebuilding contents"};
    }
    std::set<std::string_view> ids;
    for (const auto &chapter : chapters) {
        if (!ids.insert(element_id(chapter)).second)
            return Failure{"Choose which duplicate chapter ID to retain before rebuilding contents"};
    }
    return Done{};
}

/// Writes tables of contents for chapters: one, or as many as their limit of children makes necessary and one above.
class ContentsBuilder
{
public:
    explicit ContentsBuilder(std::span<const JsonValue> chapters)
    {
        for (const auto &chapter : chapters)
            m_ids.emplace_back(element_id(chapter));
        m_used.insert(m_ids.begin(), m_ids.end());
    }

    std::vector<JsonValue> build()
    {
        if (m_ids.empty())
            return {};
        std::vector<JsonValue> contents;
        if (m_ids.size() > maximum_toc_children) {
            std::vector<std::string> groups;
            for (std::size_t start = 0; start < m_ids.size(); start += maximum_toc_children) {
                const auto size = std::min(maximum_toc_children, m_ids.size() - start);
                groups.push_back(fresh_id());
                contents.push_back(
                    contents_toc_record(groups.back(), id_list(std::span(m_ids).subspan(start, size)), false));
            }
            m_ids = std::move(groups);
        }
        contents.push_back(contents_toc_record(fresh_id(), id_list(m_ids), true));
        return contents;
    }

private:
    static JsonValue id_list(std::span<const std::string> ids)
    {
        auto list = JsonValue::array();
        for (const auto &id : ids)
            list.push_back(id);
        return list;
    }

    std::string fresh_id()
    {
        for (;;) {
            auto id = "quillmere-contents-" + std::to_string(++m_counter);
            if (m_used.insert(id).second)
                return id;
        }
    }

    std::vector<std::string> m_ids;
    std::set<std::string> m_used;
    int m_counter = 0;
};

JsonValue as_array(std::vector<JsonValue> items)
{
    auto array = JsonValue::array();
    for (auto &item : items)
        array.push_back(std::move(item));
    return array;
}

} // namespace

Result<ChapterFramePlan> chapter_repair(const Id3Tag &tag, const JsonValue &repair, const JsonValue &approved)
{
    if (!repair.is_object())
        return Failure{"Chapter repair must be an object"};
    const auto *reviewed = repair.find("reviewed");
    if (repair.size() != 4 || !reviewed || !reviewed->boolean())
        return Failure{"Chapter repair requires source/remove/rebuildContents and explicit reviewed approval"};
    const auto inspection = chapter_inspect(tag);
    const auto &current = *inspection.find("records");
    const auto *source = repair.find("source");
    if (inspection.find("limited")->boolean() || !source || *source != current)
        return Failure{"Chapter repair source is incomplete or changed; review again"};
    const auto *rebuild = repair.find("rebuildContents");
    if (!rebuild || !rebuild->is_boolean())
        return Failure{"Rebuild choice must be boolean"};
    const auto *removals = repair.find("remove");
    const auto planned = chapter_repair_plan(current.items(), removals ? *removals : JsonValue(), rebuild->boolean());
    if (!planned)
        return planned.failure();
    const auto &records = *planned->find("records");
    if (approved != records)
        return Failure{"Chapter repair differs from the approved complete target"};

    ChapterFramePlan plan;
    for (const auto &removed : planned->find("removed")->items())
        plan.dropped.insert(source_index(removed));
    for (const auto &record : records.items()) {
        if (record.find("sourceIndex"))
            continue;
        auto frame = chapter_record_encode(record, nullptr, tag.version);
        if (!frame)
            return frame.failure();
        plan.added.push_back(std::move(*frame));
    }
    return plan;
}

Result<JsonValue> chapter_repair_plan(std::span<const JsonValue> source, const JsonValue &removals, bool rebuild)
{
    const auto removal_set = read_removals(source, removals);
    if (!removal_set)
        return removal_set.failure();
    std::vector<JsonValue> records;
    auto removed = JsonValue::array();
    for (const auto &record : source) {
        const bool chosen = removal_set->contains(source_index(record));
        if (!chosen && !(rebuild && record.find("kind")->string() == "toc")) {
            records.push_back(record);
            continue;
        }
        removed.push_back(JsonValue::object(
            {{"sourceIndex", source_index(record)},
             {"record", record},
             {"cause", chosen
                           ? "Explicit removal"
                           : "Contents reconstruction replaces the complete old TOC, including its nested metadata"}}));
    }
    if (rebuild) {
        if (const auto checked = check_rebuildable(records); !checked)
            return checked.failure();
        std::ranges::stable_sort(records, {}, [](const auto &record) { return *record.find("startTime")->to_u64(); });
        for (auto &toc : ContentsBuilder(records).build())
            records.push_back(std::move(toc));
    }
    if (records.size() > maximum_chapter_records)
        return Failure{"Rebuilt contents would exceed the 512-record limit"};
    if (const auto valid = chapter_graph_validate(records); !valid)
        return valid.failure();
    auto plan = JsonValue::object();
    plan.append("records", as_array(std::move(records)));
    plan.append("removed", std::move(removed));
    plan.append("rebuildContents", rebuild);
    return plan;
}

JsonValue contents_toc_record(std::string_view element_id, JsonValue children, bool top_level)
{
    auto record = JsonValue::object({{"kind", "toc"},
                                     {"elementId", element_id},
                                     {"title", "Contents"},
                                     {"titlePresent", true},
                                     {"extraFrames", ""},
                                     {"topLevel", top_level},
                                     {"ordered", true}});
    record.append("children", std::move(children));
    return record;
}

} // namespace kest::velt
