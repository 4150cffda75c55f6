#include "kest_velt.h"

#include <string_view>

namespace {
constexpr std::string_view internal_failure = R"({"ok":false,"error":"Velt media adapter failed"})";
}

void kest_velt_media_apply(kest_velt_stream_fn stream, void *, const char *, uint64_t, kest_velt_report_fn report,
                           void *report_user)
{
    if (stream && report)
        report(internal_failure.data(), internal_failure.size(), nullptr, 0, report_user);
}
