#include "automation.h"

#include "DataCommands.h"

using namespace kest::test;

namespace {

Outcome run(std::vector<std::string> arguments)
{
    return outcomeOf([&] { return kest::indexer::run_automation(std::move(arguments), "kest-indexer", "0.1.0"); });
}

} // namespace

TEST(Automation, DeclinesOtherCommands)
{
    for (const std::vector<std::string> &arguments : {std::vector<std::string>{}, {"build", "data"}, {"Data"}}) {
        const Outcome outcome = run(arguments);
        EXPECT_FALSE(outcome.code);
        EXPECT_EQ(outcome.out + outcome.err, "");
    }
}

TEST(Automation, ConvertsDocuments)
{
    const InputFile file(sampleJson);
    const struct
    {
        std::vector<std::string> arguments;
        std::string out;
    } cases[] = {
        {{"data", "encode", file.name}, sampleGcf},
        {{"data", "decode", file.name}, sampleJson + "\n"},
        {{"data", "encode", "--format", "json", file.name}, sampleJson + "\n"},
        {{"data", "decode", file.name, "--format", "auto"}, sampleGcf},
        {{"data", "stats", file.name},
         R"({"schemaVersion":1,"jsonBytes":74,"gcfBytes":59,"selected":"gcf"})"
         "\n"},
        {{"capabilities"},
         R"({"schemaVersion":1,"tool":"kest-indexer","version":"0.1.0","formats":["json","gcf","auto"],"commands":)"
         R"(["capabilities","data encode","data decode","data stats","build","watch","search","bench"],)"
         R"("maximumBytes":67108864,"dataCommandsReadOnly":true,"mediaCommandsReadOnly":true})"
         "\n"},
    };
    for (const auto &c : cases) {
        const Outcome outcome = run(c.arguments);
        EXPECT_EQ(outcome.code, 0);
        EXPECT_EQ(outcome.out, c.out);
        EXPECT_EQ(outcome.err, "");
    }
}

TEST(Automation, AnswersFailuresForPrograms)
{
    const InputFile file("[1.0]");
    const std::string usage = "Usage: data encode|decode|stats FILE|- [--format json|gcf|auto]";
    const std::string format = "--format requires json, gcf or auto";
    const struct
    {
        std::vector<std::string> arguments;
        std::string message;
    } cases[] = {
        {{"data"}, usage},
        {{"data", "frob", file.name}, usage},
        {{"data", "encode"}, usage},
        {{"data", "encode", file.name, file.name}, usage},
        {{"data", "frob", "--format", "xml"}, format},
        {{"capabilities", "--format"}, format},
        {{"capabilities", "extra"}, "capabilities accepts only --format"},
        {{"data", "encode", file.name}, "GCF output cannot round-trip exactly"},
        {{"data", "decode", file.name + ".missing"}, "No such file or directory"},
        {{"data", "decode", testing::TempDir()}, "Is a directory"},
    };
    for (const auto &c : cases) {
        const Outcome outcome = run(c.arguments);
        EXPECT_EQ(outcome.code, 1);
        EXPECT_EQ(outcome.out, "");
        EXPECT_EQ(outcome.err, R"({"schemaVersion":1,"status":"error","message":")" + c.message + "\"}\n");
    }
}
