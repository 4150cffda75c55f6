#include "library/media_types.h"

#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace kest::core {
namespace {

constexpr const char *extensions[] = {"m4v", "mkv", "mov", "mp3", "mp4", "webm"};
constexpr std::size_t mediaSampleBytes = 4096;
constexpr std::size_t mp3HeaderBytes = 4;

unsigned byteAt(std::string_view bytes, std::size_t position)
{
    return static_cast<unsigned char>(bytes[position]);
}

std::uint32_t bigEndian32(std::string_view bytes, std::size_t position)
{
    return byteAt(bytes, position) << 24 | byteAt(bytes, position + 1) << 16 | byteAt(bytes, position + 2) << 8 |
           byteAt(bytes, position + 3);
}

bool isMp4Brand(std::string_view brand)
{
    constexpr std::string_view exact[] = {"M4A ", "M4B ", "M4P ", "M4V ", "avc1", "dash", "MSNV", "qt  "};
    return brand.starts_with("mp4") || brand.starts_with("iso") || std::ranges::find(exact, brand) != std::end(exact);
}

/// Length of the MPEG audio frame that starts here, or 0 when no valid header does.
std::size_t frameLength(std::string_view bytes, std::size_t position)
{
    const std::uint32_t header = bigEndian32(bytes, position);
    const unsigned version = header >> 19 & 3; // 0: 2.5, 2: 2, 3: 1
    const unsigned layer = header >> 17 & 3;   // 1: III, 2: II, 3: I
    const unsigned bitRate = header >> 12 & 15;
    const unsigned sampleRate = header >> 10 & 3;
    if (header >> 21 != 0x7FF || version == 1 || layer == 0 || bitRate == 0 || bitRate == 15 || sampleRate == 3)
        return 0;

    static constexpr std::array<std::array<std::uint16_t, 15>, 5> kilobits = {{
        {0, 32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448}, // version 1, layer I
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384},    // layer II
        {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320},     // layer III
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256},    // versions 2 and 2.5, layer I
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},         // layers II and III
    }};
    static constexpr std::array<std::uint32_t, 3> hertz = {44100, 48000, 32000};
    const bool first = version == 3;
    const unsigned row = first ? 3 - layer : layer == 3 ? 3 : 4;
    const std::uint32_t bitsPerSecond = kilobits[row][bitRate] * 1000u;
    const std::uint32_t samplesPerSecond = hertz[sampleRate] / (first ? 1 : version == 2 ? 2 : 4);
    const unsigned padding = header >> 9 & 1;
    if (layer == 3)
        return (12 * bitsPerSecond / samplesPerSecond + padding) * 4;
    const unsigned bytesPerSlot = layer == 1 && !first ? 72 : 144;
    return bytesPerSlot * bitsPerSecond / samplesPerSecond + padding;
}

/// One valid header happens by chance in every sixth picture or archive; two at the right distance do not.
bool isAudioFrame(std::string_view bytes, std::size_t position)
{
    const std::size_t length = frameLength(bytes, position);
    const std::size_t next = position + length;
    return length > 0 && (next + mp3HeaderBytes > bytes.size() || frameLength(bytes, next) > 0);
}

} // namespace

std::span<const char *const> mediaExtensions()
{
    return extensions;
}

std::string mediaExtensionOf(std::string_view path)
{
    std::string_view extension = extensionOf(path);
    if (extension.size() < 2 || extension.size() > 5)
        return {};
    extension.remove_prefix(1);
    std::string lower = lowerAscii(std::string(extension));
    return std::ranges::find(extensions, lower) != std::end(extensions) ? lower : std::string();
}

bool isMediaExtension(std::string_view path)
{
    return !mediaExtensionOf(path).empty();
}

bool isCdgExtension(std::string_view path)
{
    const std::string_view extension = extensionOf(path);
    return extension.size() == 4 && lowerAscii(std::string(extension)) == ".cdg";
}

bool sniffMp4(const FileStart &file)
{
    const std::string_view bytes = std::string_view(file.bytes).substr(0, mediaSampleBytes);
    std::size_t box = 0;
    while (box + 16 <= bytes.size()) {
        const std::size_t size = bigEndian32(bytes, box);
        const std::string_view type = bytes.substr(box + 4, 4);
        if (type == "ftyp") {
            const std::size_t end = size == 1 ? bytes.size() : std::min(box + size, bytes.size());
            if (end < box + 16)
                return false;
            if (isMp4Brand(bytes.substr(box + 8, 4)))
                return true;
            for (std::size_t brand = box + 16; brand + 4 <= end; brand += 4) {
                if (isMp4Brand(bytes.substr(brand, 4)))
                    return true;
            }
            return false;
        }
        if ((type != "free" && type != "skip") || size < 8)
            return false;
        box += size;
    }
    return false;
}

bool sniffMp3(const FileStart &file)
{
    const std::string_view bytes = std::string_view(file.bytes).substr(0, mediaSampleBytes);
    if (bytes.size() < mp3HeaderBytes)
        return false;
    const auto isTagSize = [bytes](std::size_t i) { return byteAt(bytes, i) < 0x80; };
    if (bytes.size() >= 10 && bytes.starts_with("ID3") && byteAt(bytes, 3) != 0xFF && byteAt(bytes, 4) != 0xFF &&
        isTagSize(6) && isTagSize(7) && isTagSize(8) && isTagSize(9)) {
        const std::size_t audio =
            10 + (byteAt(bytes, 6) << 21 | byteAt(bytes, 7) << 14 | byteAt(bytes, 8) << 7 | byteAt(bytes, 9));
        return audio >= bytes.size() || (audio + mp3HeaderBytes <= bytes.size() && isAudioFrame(bytes, audio));
    }
    const std::size_t last = std::min<std::size_t>(bytes.size(), 1028) - mp3HeaderBytes;
    for (std::size_t position = 0; position <= last; ++position) {
        if (byteAt(bytes, position) == 0xFF && isAudioFrame(bytes, position))
            return true;
    }
    return false;
}

bool sniffCdg(const FileStart &file)
{
    constexpr std::size_t packetBytes = 24;
    if (file.fileSize == 0 || file.fileSize % packetBytes != 0)
        return false;
    const std::size_t packets = std::min<std::uint64_t>(file.fileSize, cdgSampleBytes) / packetBytes;
    if (file.bytes.size() < packets * packetBytes)
        return false;
    std::size_t commands = 0;
    std::size_t instructions = 0;
    for (std::size_t packet = 0; packet < packets; ++packet) {
        if ((byteAt(file.bytes, packet * packetBytes) & 0x3F) != 9)
            continue;
        ++commands;
        constexpr unsigned known[] = {1, 2, 6, 20, 24, 30, 31, 38};
        if (std::ranges::find(known, byteAt(file.bytes, packet * packetBytes + 1) & 0x3F) != std::end(known))
            ++instructions;
    }
    return commands > 0 && instructions > 0 && commands * 2 >= packets && instructions * 3 >= commands;
}

std::string sniffMediaFormat(const FileStart &file)
{
    return sniffMp4(file) ? "mp4" : sniffMp3(file) ? "mp3" : "";
}

std::string mediaFormatFor(const std::string &path)
{
    std::string format = mediaExtensionOf(path);
    if (format.empty()) {
        if (const auto start = readFileStart(path, mediaSampleBytes))
            format = sniffMediaFormat(*start);
    }
    return format;
}

} // namespace kest::core
