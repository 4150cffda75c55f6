#include "support/paths.h"

#include "support/text.h"

#include <stdexcept>

namespace kest::core {

std::filesystem::path pathFromUtf8(std::string_view text)
{
    if (!isValidUtf8(text))
        throw std::invalid_argument("Path is not valid UTF-8");
    return std::filesystem::path(std::u8string(text.begin(), text.end()));
}

std::string pathToUtf8(const std::filesystem::path &path)
{
    const std::u8string encoded = path.u8string();
    std::string text(encoded.begin(), encoded.end());
    if (!isValidUtf8(text))
        throw std::invalid_argument("Path cannot be written as UTF-8");
    return text;
}

std::filesystem::path joinPath(const std::filesystem::path &directory, const std::filesystem::path &name)
{
    return directory / name;
}

std::string canonicalPathText(const std::string &path)
{
    try {
        return pathToUtf8(std::filesystem::weakly_canonical(pathFromUtf8(path)));
    } catch (const std::exception &) {
        return path;
    }
}

std::string_view fileNameOf(std::string_view pathText)
{
    return pathText.substr(pathText.find_last_of("/\\") + 1);
}

std::string_view extensionOf(std::string_view pathText)
{
    const std::string_view name = fileNameOf(pathText);
    const std::size_t dot = name.rfind('.');
    if (dot == std::string_view::npos || dot == 0 || name == "..")
        return {};
    return name.substr(dot);
}

std::string_view withoutExtension(std::string_view pathText)
{
    return pathText.substr(0, pathText.size() - extensionOf(pathText).size());
}

} // namespace kest::core
