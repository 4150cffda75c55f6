#include "kest_core.h"
#include "operations/performance_probe.h"
#include "support/number_format.h"

using namespace kest::core;

namespace {

/// The report that this thread read last.
PerformanceProbeSummary &probeRecord()
{
    thread_local PerformanceProbeSummary record;
    return record;
}

template <typename Format, typename Value>
const char *formatted(Format format, Value value)
{
    thread_local std::string buffer;
    try {
        buffer = format(value);
        return buffer.c_str();
    } catch (...) {
        return "";
    }
}

} // namespace

uint64_t kest_performance_probe_default_write_bytes()
{
    return PerformanceProbeRequest().writeBytes;
}

int kest_performance_probe_parse_result(const char *json)
{
    try {
        probeRecord() = parsePerformanceProbeSummary(json ? json : "");
    } catch (...) {
        probeRecord() = {};
    }
    return !probeRecord().status.empty();
}

int kest_performance_probe_ok()
{
    return probeRecord().ok;
}

const char *kest_performance_probe_message()
{
    return probeRecord().message.c_str();
}

const char *kest_performance_probe_exported_path()
{
    return probeRecord().exportedPath.c_str();
}

const char *kest_performance_probe_payload_label()
{
    return probeRecord().payloadLabel.c_str();
}

const char *kest_performance_probe_identity()
{
    return probeRecord().probeIdentity.c_str();
}

int kest_performance_probe_write_present()
{
    return probeRecord().write.present;
}

double kest_performance_probe_write_bytes_per_second()
{
    return probeRecord().write.bytesPerSecond;
}

int kest_performance_probe_read_present()
{
    return probeRecord().read.present;
}

double kest_performance_probe_read_bytes_per_second()
{
    return probeRecord().read.bytesPerSecond;
}

double kest_performance_probe_total_milliseconds()
{
    return probeRecord().totalMilliseconds;
}

const char *kest_format_bytes(uint64_t bytes)
{
    return formatted(formatBytes, bytes);
}

const char *kest_format_bytes_per_second(double rate)
{
    return formatted(formatBytesPerSecond, rate);
}

const char *kest_format_milliseconds(double milliseconds)
{
    return formatted(formatMilliseconds, milliseconds);
}
