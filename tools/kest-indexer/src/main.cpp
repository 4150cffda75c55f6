#include "automation.h"
#include "commands.h"

#include <iostream>

namespace {
constexpr const char *version = "0.1.0";
}

int main(int argc, char **argv)
{
    const std::vector<std::string> arguments(argv, argv + argc);
    if (argc > 1)
        if (const auto code = kest::indexer::run_automation({argv + 1, argv + argc}, "kest-indexer", version))
            return *code;
    if (argc == 2 && arguments[1] == "--version") {
        std::cout << "kest-indexer " << version << '\n';
        return 0;
    }
    return kest::indexer::run_command(arguments);
}
