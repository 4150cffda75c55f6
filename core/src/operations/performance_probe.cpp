#include "operations/performance_probe.h"

#include "support/files.h"
#include "support/json_text.h"
#include "support/number_format.h"
#include "support/paths.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <format>
#include <fstream>
#include <random>
#include <unistd.h>
#include <vector>

namespace kest::core {
namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

#ifdef _WIN32
constexpr std::string_view platformName = "windows";
#else
constexpr std::string_view platformName = "linux";
#endif

constexpr std::uint64_t kibibyte = 1024;
constexpr std::uint64_t mebibyte = 1024 * kibibyte;
constexpr std::uint64_t gibibyte = 1024 * mebibyte;

struct Metric
{
    std::string_view name;
    std::string_view detail;
    double milliseconds;
    std::uint64_t bytes;

    double bytesPerSecond() const { return milliseconds > 0 ? static_cast<double>(bytes) / (milliseconds / 1000) : 0; }
};

std::uint64_t residentBytes()
{
    std::uint64_t total = 0;
    std::uint64_t resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return resident * static_cast<std::uint64_t>(sysconf(_SC_PAGESIZE));
}

std::uint64_t availableBytes(const std::string &folder)
{
    std::error_code failure;
    const fs::space_info space = fs::space(pathFromUtf8(folder), failure);
    return failure ? 0 : space.available;
}

std::string defaultDiagnosticsFolder()
{
    std::error_code failure;
    const fs::path base = fs::temp_directory_path(failure);
    return pathToUtf8(joinPath(failure ? fs::path(".") : base, "kest-diagnostics"));
}

std::string usableFolder(const std::string &wanted, const std::string &otherwise)
{
    std::error_code failure;
    fs::create_directories(pathFromUtf8(wanted), failure);
    return failure ? otherwise : canonicalPathText(wanted);
}

/// Bytes that no drive can compress away; the same ones in every run.
std::vector<char> probeBlock(std::size_t size)
{
    std::vector<char> block(size);
    std::mt19937_64 random(0x6B657374);
    for (std::size_t at = 0; at + sizeof(std::uint64_t) <= size; at += sizeof(std::uint64_t)) {
        const std::uint64_t word = random();
        std::memcpy(block.data() + at, &word, sizeof word);
    }
    return block;
}

std::uint64_t writeProbeFile(const std::string &path, std::uint64_t size, std::size_t blockSize)
{
    const std::vector<char> block = probeBlock(blockSize);
    const FileHandle file = createFresh(path);
    std::uint64_t written = 0;
    while (file && written < size) {
        const std::size_t part = std::min<std::uint64_t>(block.size(), size - written);
        if (std::fwrite(block.data(), 1, part, file.get()) != part || std::fflush(file.get()) != 0)
            break;
        written += part;
    }
    return written;
}

std::uint64_t readProbeFile(const std::string &path, std::size_t blockSize)
{
    std::vector<char> block(blockSize);
    std::ifstream file(pathFromUtf8(path), std::ios::binary);
    std::uint64_t count = 0;
    while (file) {
        file.read(block.data(), static_cast<std::streamsize>(block.size()));
        count += static_cast<std::uint64_t>(file.gcount());
    }
    return count;
}

class ProbeRun
{
public:
    explicit ProbeRun(const PerformanceProbeRequest &request)
        : m_writeBytes(std::clamp(request.writeBytes, mebibyte, 10 * gibibyte))
        , m_blockBytes(std::clamp(request.blockBytes, 64 * kibibyte, 16 * mebibyte))
        , m_skipWriteTest(request.skipWriteTest)
    {
        const std::string fallback = defaultDiagnosticsFolder();
        const std::string &diagnostics = request.diagnosticsDirectory;
        m_diagnostics = usableFolder(diagnostics.empty() ? fallback : diagnostics, fallback);
        const std::string &target = request.targetDirectory;
        m_target = target.empty() ? m_diagnostics : usableFolder(target, m_diagnostics);
        m_latestFile = m_diagnostics + "/dated-timings.json";
        const auto now = std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now());
        m_datedFile = m_diagnostics + std::format("/dated-timings-{:%Y%m%d-%H%M%S}.json", now);
        m_probeFile = m_target + "/.kest-performance-probe.tmp";
    }

    PerformanceProbeOutcome run()
    {
        try {
            measure();
        } catch (const std::exception &error) {
            fail(*error.what() ? error.what() : "Performance probe failed");
            removeFile(m_probeFile);
        }
        record("PerformanceProbe.Total", "core-managed probe runtime", m_start);
        m_residentEnd = residentBytes();
        return report();
    }

private:
    void fail(std::string message)
    {
        m_ok = false;
        m_message = std::move(message);
    }

    void record(std::string_view name, std::string_view detail, Clock::time_point since, std::uint64_t bytes = 0)
    {
        const std::chrono::duration<double, std::milli> elapsed = Clock::now() - since;
        m_metrics.push_back({name, detail, elapsed.count(), bytes});
    }

    void measure()
    {
        Clock::time_point since = Clock::now();
        m_availableBefore = availableBytes(m_target);
        record("PerformanceProbe.DiskStat", "target free-space check", since);
        if (!m_skipWriteTest) {
            if (m_availableBefore < m_writeBytes + gibibyte)
                fail("Performance probe skipped write test; target volume does not have enough free space");
            else
                transfer();
        }
        since = Clock::now();
        removeFile(m_probeFile);
        record("PerformanceProbe.Cleanup", "temporary probe file removal", since);
        m_availableAfter = availableBytes(m_target);
    }

    void transfer()
    {
        Clock::time_point since = Clock::now();
        const std::uint64_t written = writeProbeFile(m_probeFile, m_writeBytes, m_blockBytes);
        record("PerformanceProbe.DiskWrite", "sequential temporary-file write", since, written);
        if (written != m_writeBytes)
            fail("Performance probe write test did not complete");
        since = Clock::now();
        const std::uint64_t read = readProbeFile(m_probeFile, m_blockBytes);
        record("PerformanceProbe.DiskRead", "sequential temporary-file read", since, read);
        if (read != written)
            fail("Performance probe read test did not complete");
    }

    PerformanceProbeOutcome report()
    {
        std::error_code ignored;
        fs::create_directories(pathFromUtf8(m_diagnostics), ignored);
        PerformanceProbeOutcome exported = outcome(true);
        if (writeAndClose(createFresh(m_latestFile), exported.json + '\n')) {
            writeAndClose(createFresh(m_datedFile), exported.json + '\n');
            return exported;
        }
        if (m_ok)
            fail("Performance probe completed but export failed");
        return outcome(false);
    }

    PerformanceProbeOutcome outcome(bool exported) const
    {
        return {m_ok, m_ok ? 200 : 500, m_message, performanceProbeJson(exported)};
    }

    PerformanceProbeSummary::Transfer transferOf(std::string_view name) const
    {
        const auto metric = std::ranges::find(m_metrics, name, &Metric::name);
        if (!m_ok || metric == m_metrics.end())
            return {};
        return {true, metric->bytes, metric->bytesPerSecond()};
    }

    std::string summaryJson(bool exported) const
    {
        const PerformanceProbeSummary::Transfer write = transferOf("PerformanceProbe.DiskWrite");
        const PerformanceProbeSummary::Transfer read = transferOf("PerformanceProbe.DiskRead");
        const bool cached = write.bytesPerSecond > 0 && read.bytesPerSecond >= 4 * write.bytesPerSecond;
        std::string json = "{";
        appendMember(json, "ok", m_ok);
        appendMember(json, "status", m_ok ? "ok" : "error");
        appendMember(json, "message", m_message);
        appendMember(json, "exported", exported);
        appendMember(json, "exportedPath", exported ? m_latestFile : "");
        appendMember(json, "writePresent", write.present);
        appendMember(json, "writeBytes", write.bytes);
        appendMember(json, "writeBytesPerSecond", write.bytesPerSecond);
        appendMember(json, "writeBytesPerSecondInteger", wholeRate(write.bytesPerSecond));
        appendMember(json, "readPresent", read.present);
        appendMember(json, "readBytes", read.bytes);
        appendMember(json, "readBytesPerSecond", read.bytesPerSecond);
        appendMember(json, "readBytesPerSecondInteger", wholeRate(read.bytesPerSecond));
        appendMember(json, "totalMilliseconds", m_metrics.back().milliseconds);
        appendMember(json, "payloadBytes", m_writeBytes);
        appendMember(json, "payloadLabel", formatBytes(m_writeBytes));
        appendMember(json, "probeIdentity", "core-managed");
        appendMember(json, "readMayIncludeCache", cached);
        appendMember(json, "readCacheHint", cached ? "may include OS cache" : "");
        return json + '}';
    }

    std::string metricsJson() const
    {
        std::string json = "[";
        for (const Metric &metric : m_metrics) {
            json += json.size() > 1 ? ",{" : "{";
            appendMember(json, "name", metric.name);
            appendMember(json, "milliseconds", metric.milliseconds);
            appendMember(json, "bytes", metric.bytes);
            appendMember(json, "bytesPerSecond", metric.bytesPerSecond());
            appendMember(json, "detail", metric.detail);
            json += '}';
        }
        return json + ']';
    }

    std::string performanceProbeJson(bool exported) const
    {
        std::string json = "{";
        appendMember(json, "status", m_ok ? "ok" : "error");
        appendMember(json, "message", m_message);
        appendMember(json, "kind", "performance_probe");
        appendMember(json, "schemaVersion", 1);
        appendMember(json, "platform", platformName);
        json += ",\"summary\":" + summaryJson(exported);
        appendMember(json, "exportedPath", exported ? m_latestFile : "");
        appendMember(json, "archivedPath", exported ? m_datedFile : "");
        appendMember(json, "diagnosticsDirectory", m_diagnostics);
        appendMember(json, "targetDirectory", m_target);
        json += ",\"configuration\":{";
        appendMember(json, "writeBytes", m_writeBytes);
        appendMember(json, "blockBytes", m_blockBytes);
        appendMember(json, "skipWriteTest", m_skipWriteTest);
        json += "},\"memory\":{";
        appendMember(json, "residentStartBytes", m_residentStart);
        appendMember(json, "residentEndBytes", m_residentEnd);
        json += "},\"disk\":{";
        appendMember(json, "availableBeforeBytes", m_availableBefore);
        appendMember(json, "availableAfterBytes", m_availableAfter);
        return json + "},\"metrics\":" + metricsJson() + '}';
    }

    const Clock::time_point m_start = Clock::now();
    const std::uint64_t m_writeBytes;
    const std::uint64_t m_blockBytes;
    const bool m_skipWriteTest;
    std::string m_diagnostics;
    std::string m_target;
    std::string m_latestFile;
    std::string m_datedFile;
    std::string m_probeFile;
    const std::uint64_t m_residentStart = residentBytes();
    std::uint64_t m_residentEnd = 0;
    std::uint64_t m_availableBefore = 0;
    std::uint64_t m_availableAfter = 0;
    std::vector<Metric> m_metrics;
    bool m_ok = true;
    std::string m_message = "Performance probe completed";
};

} // namespace

PerformanceProbeOutcome runStoragePerformanceProbe(const PerformanceProbeRequest &request)
{
    return ProbeRun(request).run();
}

} // namespace kest::core
