#include "shell/DataCommand.h"

#include "DataCommands.h"

using namespace kest::test;

namespace {

Outcome run(std::vector<std::string> arguments)
{
    std::vector<const char *> argv = {"kest"};
    for (const std::string &argument : arguments)
        argv.push_back(argument.c_str());
    return outcomeOf(
        [&] { return kest::qtquick::runDataCommand(static_cast<int>(argv.size()), argv.data(), "Kest", "1.0.123"); });
}

} // namespace

TEST(DataCommand, LeavesOtherStartsAlone)
{
    for (const std::vector<std::string> &arguments :
         {std::vector<std::string>{}, {"Data"}, {"--data"}, {"capabilities2"}, {"x", "data"}}) {
        const Outcome outcome = run(arguments);
        EXPECT_FALSE(outcome.code);
        EXPECT_EQ(outcome.out + outcome.err, "");
    }
}

TEST(DataCommand, PrintsDocuments)
{
    const InputFile file(sampleJson);
    const struct
    {
        std::vector<std::string> arguments;
        std::string out;
    } cases[] = {
        {{"data", "encode", file.name}, sampleGcf},
        {{"data", "decode", file.name, "--format", "json"}, sampleJson + "\n"},
        {{"data", "decode", "--format", "json", file.name}, sampleJson + "\n"},
        {{"data", "stats", file.name},
         R"({"gcfBytes":59,"jsonBytes":74,"schemaVersion":1,"selected":"gcf"})"
         "\n"},
    };
    for (const auto &c : cases) {
        const Outcome outcome = run(c.arguments);
        EXPECT_EQ(outcome.code, 0);
        EXPECT_EQ(outcome.out, c.out);
        EXPECT_EQ(outcome.err, "");
    }
    const Outcome capabilities = run({"capabilities"});
    EXPECT_TRUE(capabilities.out.starts_with(R"({"commands":["capabilities","data encode",)"));
    EXPECT_TRUE(capabilities.out.ends_with(R"("queue_to_singer"],"schemaVersion":1,"tool":"Kest","version":"1.0.123"})"
                                           "\n"));
    EXPECT_TRUE(
        run({"capabilities", "--format", "gcf"}).out.starts_with("GCF profile=generic\ncommands[4]: capabilities,"));
}

TEST(DataCommand, AnswersFailuresForPrograms)
{
    const InputFile file("[1.0]");
    const std::string usage = "Usage: data encode|decode|stats FILE|- [--format json|gcf|auto]";
    const std::string format = "--format requires json, gcf or auto";
    const struct
    {
        std::vector<std::string> arguments;
        int code;
        std::string message;
    } cases[] = {
        {{"data"}, 2, usage},
        {{"data", "capabilities"}, 2, usage},
        {{"data", "encode"}, 2, usage},
        {{"data", "encode", "a", "b"}, 2, usage},
        {{"data", "frob", "x", "--format", "xml"}, 2, format},
        {{"data", "decode", "x", "--format", "JSON"}, 2, format},
        {{"capabilities", "--format"}, 2, format},
        {{"capabilities", "extra"}, 2, "capabilities accepts only --format"},
        {{"data", "decode", file.name + ".missing"}, 1, "Cannot read structured input"},
        {{"data", "encode", file.name}, 1, "Invalid or oversized JSON/generic GCF input"},
        {{"data", "decode", "/dev/null"}, 1, "Invalid or oversized JSON/generic GCF input"},
        {{"data", "stats", file.name}, 1, "Input cannot round-trip as GCF"},
    };
    for (const auto &c : cases) {
        const Outcome outcome = run(c.arguments);
        EXPECT_EQ(outcome.code, c.code);
        EXPECT_EQ(outcome.out, "");
        EXPECT_EQ(outcome.err, R"({"message":")" + c.message +
                                   R"(","schemaVersion":1,"status":"error"})"
                                   "\n");
    }
}
