#include "commands.h"

#include <iostream>

namespace kest::indexer {

namespace {

constexpr const char *usage =
    "usage:\n"
    "  kest-indexer build --media-root <dir> [--media-root <dir> ...] --out <index-dir>\n"
    "  kest-indexer watch --media-root <dir> [--media-root <dir> ...] --out <index-root> [--interval-seconds <n>]\n"
    "  kest-indexer search --index <index-dir-or-root> --query <text> [--distance <n>]\n"
    "  kest-indexer bench --media-root <dir>\n";

struct Command
{
    std::string name;
    int (*run)(const std::vector<std::string> &arguments);
};

const std::vector<Command> commands = {};

} // namespace

int run_command(const std::vector<std::string> &arguments)
{
    for (const Command &command : commands)
        if (arguments.size() > 1 && arguments[1] == command.name)
            return command.run(arguments);
    std::cerr << usage;
    return 2;
}

} // namespace kest::indexer
