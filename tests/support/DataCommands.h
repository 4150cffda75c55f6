#pragma once
// For tests of the `data` commands, which both programs have.
#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <optional>
#include <random>

namespace kest::test {

/// One document in both forms.
inline const std::string sampleJson = R"([{"name":"Ann","age":30},{"name":"Bob","age":25},{"name":"Cleo","age":41}])";
inline const std::string sampleGcf = "GCF profile=generic\n## [3]{name,age}\nAnn|30\nBob|25\nCleo|41\n";

struct Outcome
{
    std::optional<int> code;
    std::string out, err;
};

template <typename Command>
Outcome outcomeOf(Command command)
{
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const std::optional<int> code = command();
    return {code, testing::internal::GetCapturedStdout(), testing::internal::GetCapturedStderr()};
}

/// Each has a name of its own, since tests run side by side.
struct InputFile
{
    std::string name = testing::TempDir() + "kest-data-" + std::to_string(std::random_device()()) + ".json";
    explicit InputFile(const std::string &text) { std::ofstream(name, std::ios::binary) << text; }
    ~InputFile() { std::remove(name.c_str()); }
};

} // namespace kest::test
