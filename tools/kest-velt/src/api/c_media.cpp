#include "kest_velt.h"
#include "media/media_dispatch.h"

#include <ranges>

namespace {

using namespace kest::velt;

void take_back(const UndoSteps &steps)
{
    for (const auto &step : std::views::reverse(steps))
        if (!step())
            return; // the file takes no more writes
}

/// A report of failure means an unchanged file, also when it was the last of several writes that failed.
Result<JsonValue> apply(CallerStream stream, const char *edits, std::uint64_t edits_length)
{
    if (edits_length > 32u << 20 || (!edits && edits_length != 0))
        return Failure{"Invalid edit span"};
    if (!edits)
        return media_dispatch(stream, std::nullopt);
    UndoSteps steps;
    stream.undo = &steps;
    try {
        auto report = media_dispatch(stream, std::span(reinterpret_cast<const std::uint8_t *>(edits), edits_length));
        if (!report)
            take_back(steps);
        return report;
    } catch (...) {
        take_back(steps);
        throw;
    }
}

std::string report_text(const Result<JsonValue> &result)
{
    if (result)
        return write_json(*result);
    return write_json(JsonValue::object({{"ok", false}, {"error", result.error()}}));
}

template <class Work>
void report_work(const Work &work, kest_velt_report_fn report, void *user)
{
    std::string text = R"({"ok":false,"error":"Velt media adapter failed"})";
    try {
        text = report_text(work());
    } catch (...) {
        // Out of memory, or a fault inside TagLib: the report above says so.
    }
    report(text.data(), text.size(), nullptr, 0, user);
}

} // namespace

void kest_velt_media_apply(kest_velt_stream_fn stream, void *stream_user, const char *edits, uint64_t edits_length,
                           kest_velt_report_fn report, void *report_user)
{
    if (!stream || !report)
        return;
    const CallerStream caller{stream, stream_user, edits != nullptr};
    report_work([&] { return apply(caller, edits, edits_length); }, report, report_user);
}

void kest_velt_media_look_up(kest_velt_stream_fn stream, void *stream_user, kest_velt_report_fn report,
                             void *report_user)
{
    if (!stream || !report)
        return;
    const CallerStream caller{stream, stream_user, false};
    report_work([&] { return media_dispatch(caller, std::nullopt, Artwork::Skip); }, report, report_user);
}
