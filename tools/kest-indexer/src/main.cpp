#include "automation.h"
#include "commands.h"

int main(int argc, char **argv)
{
    const std::vector<std::string> arguments(argv, argv + argc);
    if (argc > 1)
        if (const auto code = kest::indexer::run_automation({argv + 1, argv + argc}, "kest-indexer", "0.1.0"))
            return *code;
    return kest::indexer::run_command(arguments);
}
