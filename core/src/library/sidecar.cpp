#include "library/sidecar.h"

#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <optional>

namespace kest::core {
namespace {

constexpr std::size_t largestSidecar = 1024 * 1024;
constexpr std::string_view whiteSpace = " \t\n\v\f\r";
constexpr std::string_view knownKeys[] = {"schema",    "version",       "artist",        "songTitle",
                                          "mediaPath", "venueFavorite", "filePairHealth"};

std::string quoted(std::string_view key)
{
    return '"' + std::string(key) + '"';
}

void skipWhiteSpace(std::string_view &text)
{
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
}

bool skip(std::string_view &text, char expected)
{
    skipWhiteSpace(text);
    if (!text.starts_with(expected))
        return false;
    text.remove_prefix(1);
    return true;
}

/// Takes a string with its quotes off the front of `text`.
std::optional<std::string> takeString(std::string_view &text)
{
    if (!skip(text, '"'))
        return std::nullopt;
    std::string value;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"') {
            text.remove_prefix(i + 1);
            return value;
        }
        if (text[i] != '\\') {
            value += text[i];
            continue;
        }
        constexpr std::string_view escapes = "\"/\\bfnrt";
        constexpr std::string_view meanings = "\"/\\\b\f\n\r\t";
        const std::size_t escape = ++i < text.size() ? escapes.find(text[i]) : std::string_view::npos;
        if (escape == std::string_view::npos)
            return std::nullopt;
        value += meanings[escape];
    }
    return std::nullopt;
}

/// People edit these files by hand, so fields are looked up where they stand and the rest may be untidy.
std::string_view valueOf(std::string_view text, std::string_view key)
{
    const std::size_t found = text.find(quoted(key));
    const std::size_t colon = found == std::string_view::npos ? found : text.find(':', found + key.size() + 2);
    if (colon == std::string_view::npos)
        return {};
    text.remove_prefix(colon + 1);
    return text;
}

std::optional<std::string> jsonStringField(std::string_view text, std::string_view key)
{
    std::string_view value = valueOf(text, key);
    return takeString(value);
}

bool jsonBoolField(std::string_view text, std::string_view key)
{
    std::string_view value = valueOf(text, key);
    skipWhiteSpace(value);
    return value.starts_with("true");
}

bool sidecarIsCurrent(std::string_view text, std::string_view mediaPath)
{
    const auto holds = [text](std::string_view key) { return text.find(quoted(key)) != std::string_view::npos; };
    return jsonStringField(text, "mediaPath") == mediaPath && holds("schema") && holds("version") &&
           holds("filePairHealth") && holds("venueFavorite");
}

/// True for an empty file and for a flat object with no key but ours: anything else belongs to another program.
bool mayReplace(std::string_view text)
{
    skipWhiteSpace(text);
    if (text.empty())
        return true;
    if (!skip(text, '{'))
        return false;
    if (!skip(text, '}')) {
        do {
            const std::optional<std::string> key = takeString(text);
            if (!key || std::ranges::find(knownKeys, *key) == std::end(knownKeys) || !skip(text, ':'))
                return false;
            skipWhiteSpace(text);
            if (text.starts_with('"')) {
                if (!takeString(text))
                    return false;
            } else {
                const std::size_t end = text.find_first_not_of("+-.0123456789abcdefghijklmnopqrstuvwxyzE");
                if (end == 0 || end == std::string_view::npos)
                    return false;
                text.remove_prefix(end);
            }
        } while (skip(text, ','));
        if (!skip(text, '}'))
            return false;
    }
    skipWhiteSpace(text);
    return text.empty();
}

SongSidecar parseSidecar(std::string_view text, std::string_view mediaPath)
{
    SongSidecar sidecar;
    sidecar.file = sidecarIsCurrent(text, mediaPath) ? SongSidecar::File::current
                   : mayReplace(text)                ? SongSidecar::File::outdated
                                                     : SongSidecar::File::foreign;
    const std::string namedPath = jsonStringField(text, "mediaPath").value_or("");
    if (!namedPath.empty() && namedPath != mediaPath)
        return sidecar;
    sidecar.artist = blankInvalidUtf8(jsonStringField(text, "artist").value_or(""));
    sidecar.songTitle = blankInvalidUtf8(jsonStringField(text, "songTitle").value_or(""));
    if (lowerAscii(trimmedText(jsonStringField(text, "filePairHealth").value_or(""))) == "bad")
        sidecar.filePairHealth = "BAD";
    sidecar.venueFavorite = jsonBoolField(text, "venueFavorite");
    return sidecar;
}

std::string escapeSidecarText(std::string_view text)
{
    std::string escaped;
    escaped.reserve(text.size() + 8);
    for (const char byte : text) {
        switch (byte) {
        case '\t':
            escaped += "\\t";
            break;
        case '\n':
            escaped += "\\n";
            break;
        case '\r':
            escaped += "\\r";
            break;
        case '"':
        case '\\':
            escaped += '\\';
            escaped += byte;
            break;
        default:
            escaped += static_cast<unsigned char>(byte) < 0x20 ? ' ' : byte;
        }
    }
    return escaped;
}

std::string sidecarText(const Song &song, const SongSidecar &marks)
{
    const auto textLine = [](std::string_view key, std::string_view value) {
        return "  " + quoted(key) + ": \"" + escapeSidecarText(value) + '"';
    };
    return "{\n" + textLine("schema", "kest.song") + ",\n  \"version\": 1,\n" + textLine("artist", song.artist) +
           ",\n" + textLine("songTitle", song.title) + ",\n" + textLine("mediaPath", song.path) +
           ",\n  \"venueFavorite\": " + (marks.venueFavorite ? "true" : "false") + ",\n" +
           textLine("filePairHealth", marks.filePairHealth) + "\n}\n";
}

void replaceSidecar(const std::string &sidecarPath, std::string_view text)
{
    const std::string temporary = sidecarPath + ".tmp";
    FileHandle file = createFresh(temporary);
    if (file && !(writeAndClose(std::move(file), text) && replaceFile(temporary, sidecarPath)))
        removeFile(temporary);
}

} // namespace

std::string sidecarPathFor(std::string_view mediaPath)
{
    return std::string(withoutExtension(mediaPath)) + ".json";
}

bool isMp3Extension(std::string_view text)
{
    if (text.starts_with('.'))
        text.remove_prefix(1);
    return text.size() == 3 && lowerAscii(std::string(text)) == "mp3";
}

SongSidecar readSongSidecar(const std::string &mediaPath)
{
    const std::optional<FileStart> file = readFileStart(sidecarPathFor(mediaPath), largestSidecar);
    if (!file || file->fileSize > largestSidecar)
        return {.file = SongSidecar::File::foreign};
    return parseSidecar(file->bytes, mediaPath);
}

void writeSongSidecar(const Song &song, const SongSidecar &present)
{
    if (!isMp3Extension(song.format) || song.cdgPath.empty())
        return;
    const std::string sidecarPath = sidecarPathFor(song.path);
    if (present.file == SongSidecar::File::missing ||
        (present.file == SongSidecar::File::outdated && isPlainFile(sidecarPath)))
        replaceSidecar(sidecarPath, sidecarText(song, present));
}

} // namespace kest::core
