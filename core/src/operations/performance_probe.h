#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// Measures how fast a folder's drive writes and reads.
namespace kest::core {

struct PerformanceProbeRequest
{
    std::string diagnosticsDirectory; ///< empty: a folder among the system's temporary files
    std::string targetDirectory;      ///< empty: the diagnostics folder
    std::uint64_t writeBytes = 100 * 1024 * 1024;
    std::uint64_t blockBytes = 4 * 1024 * 1024;
    bool skipWriteTest = false;
};

struct PerformanceProbeSummary
{
    struct Transfer
    {
        bool present = false;
        std::uint64_t bytes = 0;
        double bytesPerSecond = 0;
    };

    bool ok = false;
    std::string status;
    std::string message;
    std::string exportedPath;
    Transfer write;
    Transfer read;
    double totalMilliseconds = 0;
    std::uint64_t payloadBytes = 0;
    std::string payloadLabel;
    std::string probeIdentity = "core-managed";
};

struct PerformanceProbeOutcome
{
    bool ok = false;
    std::int32_t statusCode = 200;
    std::string message;
    std::string json;
};

/// Leaves its report in the diagnostics folder, once as the latest run and once under its time. Never throws for what
/// a drive does.
PerformanceProbeOutcome runStoragePerformanceProbe(const PerformanceProbeRequest &request);

/// The summary out of a report; its status is empty when there is none.
PerformanceProbeSummary parsePerformanceProbeSummary(std::string_view json);

} // namespace kest::core
