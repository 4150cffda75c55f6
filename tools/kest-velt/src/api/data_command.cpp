#include "velt/data_command.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <memory>
#include <system_error>

#ifdef _WIN32
#include <fcntl.h>
#include <filesystem>
#include <io.h>
#endif

namespace kest::velt {

namespace {

struct CloseFile
{
    void operator()(std::FILE *file) const { std::fclose(file); }
};

std::FILE *open_file(const std::string &name)
{
#ifdef _WIN32
    return _wfopen(std::filesystem::path(std::u8string(name.begin(), name.end())).c_str(), L"rb");
#else
    return std::fopen(name.c_str(), "rb");
#endif
}

void leave_bytes_alone([[maybe_unused]] std::FILE *stream)
{
#ifdef _WIN32
    _setmode(_fileno(stream), _O_BINARY);
#endif
}

Failure system_failure()
{
    return Failure{std::generic_category().message(errno)};
}

} // namespace

std::optional<Format> take_format(std::vector<std::string> &words, Format usual)
{
    const auto option = std::ranges::find(words, "--format");
    if (option == words.end())
        return usual;
    constexpr std::string_view names[] = {"json", "gcf", "auto"};
    const auto name = option + 1 == words.end() ? std::end(names) : std::ranges::find(names, *(option + 1));
    if (name == std::end(names))
        return std::nullopt;
    words.erase(option, option + 2);
    return static_cast<Format>(name - names);
}

Result<std::string> read_document(const std::string &name)
{
    std::unique_ptr<std::FILE, CloseFile> opened;
    if (name != "-") {
        opened.reset(open_file(name));
        if (!opened)
            return system_failure();
    }
    std::FILE *file = opened ? opened.get() : stdin;
    leave_bytes_alone(file);
    std::string text;
    constexpr std::size_t most = largest_document + 1, step = 1u << 16;
    while (text.size() < most) {
        const std::size_t before = text.size(), wanted = std::min(step, most - before);
        text.resize(before + wanted);
        const std::size_t read = std::fread(text.data() + before, 1, wanted, file);
        text.resize(before + read);
        if (std::ferror(file))
            return system_failure();
        if (read == 0)
            break;
    }
    return text;
}

Status print_document(std::string_view text)
{
    leave_bytes_alone(stdout);
    const bool written = std::fwrite(text.data(), 1, text.size(), stdout) == text.size();
    if (written && !text.ends_with('\n'))
        std::fputc('\n', stdout);
    if (std::fflush(stdout) != 0 || !written)
        return system_failure();
    return Done{};
}

} // namespace kest::velt
