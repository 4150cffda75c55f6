#include "cdg/cdg_renderer.h"

#include "kest_core.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <system_error>

namespace kest::core {
namespace {

constexpr std::uint64_t packetBytes = 24;
constexpr double packetsPerSecond = 300;
constexpr std::uint64_t maxCheckpoints = 128;
constexpr std::uint64_t shortestInterval = 1500;

enum Instruction {
    memoryPreset = 1,
    borderPreset = 2,
    tileBlock = 6,
    scrollPreset = 20,
    scrollCopy = 24,
    colourTableLow = 30,
    colourTableHigh = 31,
    tileBlockXor = 38,
};

/// The whole file, or nothing when it is no regular file of an acceptable size or changes while it is read.
std::vector<std::uint8_t> readWholeFile(const std::filesystem::path &path)
{
    std::error_code error;
    if (!std::filesystem::is_regular_file(std::filesystem::symlink_status(path, error)) || error)
        return {};
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error || size < 1 || size > static_cast<std::uint64_t>(kest_cdg_max_file_bytes()))
        return {};
    std::ifstream file(path, std::ios::binary);
    if (!file)
        return {};
    std::vector<std::uint8_t> bytes(size);
    file.read(reinterpret_cast<char *>(bytes.data()), static_cast<std::streamsize>(size));
    if (static_cast<std::uintmax_t>(file.gcount()) != size)
        return {};
    if (std::filesystem::file_size(path, error) != size || error)
        return {};
    return bytes;
}

} // namespace

CdgRenderer::CdgRenderer() : m_checkpointInterval(shortestInterval), m_frame(width * height) {}

bool CdgRenderer::loadFile(const std::filesystem::path &path)
{
    unload();
    std::vector<std::uint8_t> bytes = readWholeFile(path);
    bytes.resize(bytes.size() / packetBytes * packetBytes);
    if (bytes.empty())
        return false;
    m_packets = std::move(bytes);
    m_checkpointInterval = std::max(shortestInterval, (packetCount() + maxCheckpoints - 1) / maxCheckpoints);
    m_loaded = true;
    return true;
}

void CdgRenderer::unload()
{
    m_packets = {};
    m_checkpoints.clear();
    m_loaded = false;
    reset();
    paintFrame();
}

bool CdgRenderer::renderTo(double seconds)
{
    if (!m_loaded)
        return false;
    const std::uint64_t target = packetsUntil(seconds);
    seekTowards(target);
    while (m_position < target) {
        executePacket(m_position++);
        keepCheckpoint();
    }
    if (m_dirtyRows)
        paintFrame();
    return true;
}

std::uint64_t CdgRenderer::packetCount() const
{
    return m_packets.size() / packetBytes;
}

/// The packet that is on air at that time is already executed: time 0 shows packet 0.
std::uint64_t CdgRenderer::packetsUntil(double seconds) const
{
    if (!std::isfinite(seconds) || seconds < 0)
        seconds = 0;
    const std::uint64_t count = packetCount();
    if (seconds >= static_cast<double>(count) / packetsPerSecond)
        return count;
    return std::min(static_cast<std::uint64_t>(seconds * packetsPerSecond) + 1, count);
}

/// Brings the screen to the latest known state that is not past the target.
void CdgRenderer::seekTowards(std::uint64_t target)
{
    const auto after = std::upper_bound(
        m_checkpoints.begin(), m_checkpoints.end(), target,
        [](std::uint64_t position, const Checkpoint &checkpoint) { return position < checkpoint.position; });
    if (after == m_checkpoints.begin()) {
        if (target < m_position)
            reset();
        return;
    }
    const Checkpoint &nearest = *std::prev(after);
    if (target >= m_position && nearest.position <= m_position)
        return;
    m_position = nearest.position;
    m_screen = nearest.screen;
    m_palette = nearest.palette;
    m_dirtyRows = allTileRows;
}

void CdgRenderer::keepCheckpoint()
{
    if (m_position % m_checkpointInterval != 0 || m_checkpoints.size() >= maxCheckpoints)
        return;
    if (m_checkpoints.empty() || m_checkpoints.back().position < m_position)
        m_checkpoints.push_back({m_position, m_screen, m_palette});
}

void CdgRenderer::reset()
{
    m_position = 0;
    m_screen.fill(0);
    m_palette.fill({0, 0, 0});
    m_palette.back() = {255, 255, 255};
    m_dirtyRows = allTileRows;
}

void CdgRenderer::executePacket(std::uint64_t index)
{
    constexpr std::uint8_t graphics = 9;
    const std::uint8_t *packet = m_packets.data() + index * packetBytes;
    const std::uint8_t *data = packet + 4;
    if ((packet[0] & 0x3F) != graphics)
        return;
    switch (packet[1] & 0x3F) {
    case memoryPreset:
        m_screen.fill(data[0] & 0x0F);
        m_dirtyRows = allTileRows;
        break;
    case borderPreset:
        fillBorder(data[0] & 0x0F);
        break;
    case tileBlock:
        drawTile(data, false);
        break;
    case tileBlockXor:
        drawTile(data, true);
        break;
    case scrollPreset:
        scroll(data, false);
        break;
    case scrollCopy:
        scroll(data, true);
        break;
    case colourTableLow:
        loadColourTable(data, 0);
        break;
    case colourTableHigh:
        loadColourTable(data, 8);
        break;
    default:
        break;
    }
}

void CdgRenderer::fillBorder(std::uint8_t colour)
{
    const auto firstInner = m_screen.begin() + tileHeight * width;
    const auto lastInner = m_screen.end() - tileHeight * width;
    std::fill(m_screen.begin(), firstInner, colour);
    std::fill(lastInner, m_screen.end(), colour);
    for (auto row = firstInner; row != lastInner; row += width) {
        std::fill_n(row, tileWidth, colour);
        std::fill_n(row + width - tileWidth, tileWidth, colour);
    }
    m_dirtyRows = allTileRows;
}

void CdgRenderer::drawTile(const std::uint8_t *data, bool exclusiveOr)
{
    const std::uint8_t colours[] = {static_cast<std::uint8_t>(data[0] & 0x0F),
                                    static_cast<std::uint8_t>(data[1] & 0x0F)};
    const int row = data[2] & 0x1F;
    const int column = data[3] & 0x3F;
    if (row >= tileRows || column >= width / tileWidth)
        return;
    std::uint8_t *pixel = m_screen.data() + row * tileRowPixels + column * tileWidth;
    for (int j = 0; j < tileHeight; ++j, pixel += width) {
        for (int k = 0; k < tileWidth; ++k) {
            const std::uint8_t colour = colours[data[4 + j] >> (tileWidth - 1 - k) & 1];
            pixel[k] = exclusiveOr ? pixel[k] ^ colour : colour;
        }
    }
    m_dirtyRows |= 1u << row;
}

void CdgRenderer::scroll(const std::uint8_t *data, bool copy)
{
    const auto distance = [](int command, int step) { return command == 1 ? step : command == 2 ? -step : 0; };
    const int dx = distance((data[1] & 0x30) >> 4, tileWidth);
    const int dy = distance((data[2] & 0x30) >> 4, tileHeight);
    if (dx == 0 && dy == 0)
        return;
    m_scrollScratch = m_screen;
    const std::uint8_t fill = data[0] & 0x0F;
    for (int y = 0; y < height; ++y) {
        std::uint8_t *to = m_screen.data() + y * width;
        if (!copy && (y - dy < 0 || y - dy >= height)) {
            std::fill_n(to, width, fill);
            continue;
        }
        const std::uint8_t *from = m_scrollScratch.data() + (y - dy + height) % height * width;
        std::copy_n(from + std::max(-dx, 0), width - std::abs(dx), to + std::max(dx, 0));
        // What the move uncovers: the far edge of the same row, or the fill colour.
        std::uint8_t *uncovered = dx > 0 ? to : to + width + dx;
        if (copy)
            std::copy_n(dx > 0 ? from + width - dx : from, std::abs(dx), uncovered);
        else
            std::fill_n(uncovered, std::abs(dx), fill);
    }
    m_dirtyRows = allTileRows;
}

void CdgRenderer::loadColourTable(const std::uint8_t *data, int firstEntry)
{
    for (int i = 0; i < 8; ++i) {
        const int high = data[2 * i];
        const int low = data[2 * i + 1];
        const auto channel = [](int fourBits) { return static_cast<std::uint8_t>(fourBits * 17); };
        m_palette[firstEntry + i] = {channel(high >> 2 & 0x0F), channel((high & 0x03) << 2 | (low >> 4 & 0x03)),
                                     channel(low & 0x0F)};
    }
    m_dirtyRows = allTileRows;
}

void CdgRenderer::paintFrame()
{
    std::array<std::uint32_t, 16> colours;
    for (std::size_t i = 0; i < colours.size(); ++i) {
        const std::uint8_t bytes[] = {m_palette[i].red, m_palette[i].green, m_palette[i].blue, 255};
        std::memcpy(&colours[i], bytes, sizeof bytes);
    }
    bool changed = false;
    for (int row = 0; row < tileRows; ++row) {
        if (m_dirtyRows >> row & 1)
            changed |= paintTileRow(row, colours);
    }
    m_dirtyRows = 0;
    m_contentPixels = width * height - dominantPixels();
    m_changedFrames += changed;
}

bool CdgRenderer::paintTileRow(int row, const std::array<std::uint32_t, 16> &colours)
{
    const std::uint8_t *screen = m_screen.data() + row * tileRowPixels;
    std::uint32_t *frame = m_frame.data() + row * tileRowPixels;
    // Neighbouring pixels mostly share a colour; separate counters keep one increment from waiting for the last.
    std::array<std::array<int, 16>, 4> counts{};
    std::uint32_t difference = 0;
    for (int i = 0; i < tileRowPixels; i += 4) {
        for (int lane = 0; lane < 4; ++lane) {
            const std::uint8_t index = screen[i + lane];
            ++counts[lane][index];
            difference |= frame[i + lane] ^ colours[index];
            frame[i + lane] = colours[index];
        }
    }
    for (std::size_t i = 0; i < 16; ++i)
        m_rowColours[row][i] = counts[0][i] + counts[1][i] + counts[2][i] + counts[3][i];
    return difference != 0;
}

/// Palette entries that look the same count as one colour.
int CdgRenderer::dominantPixels() const
{
    std::array<int, 16> pixels{};
    for (const auto &row : m_rowColours) {
        for (std::size_t i = 0; i < pixels.size(); ++i)
            pixels[i] += row[i];
    }
    int most = 0;
    for (const Colour &colour : m_palette) {
        int same = 0;
        for (std::size_t i = 0; i < pixels.size(); ++i)
            same += m_palette[i] == colour ? pixels[i] : 0;
        most = std::max(most, same);
    }
    return most;
}

} // namespace kest::core
