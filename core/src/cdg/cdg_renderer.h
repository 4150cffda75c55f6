#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <vector>

namespace kest::core {

/// Turns a CD+G file into the picture that belongs to a moment of the song. Time may jump anywhere; snapshots taken
/// on the way keep every jump short.
class CdgRenderer
{
public:
    static constexpr int width = 300;
    static constexpr int height = 216;

    CdgRenderer();

    /// Refuses links, folders, files that change while being read, and sizes outside 24 bytes to 64 MiB. After a
    /// refusal nothing is loaded and the picture is black.
    bool loadFile(const std::filesystem::path &path);
    void unload();

    /// Paints the picture for a time in seconds; false when nothing is loaded.
    bool renderTo(double seconds);

    /// Red, green, blue, alpha for each pixel. Stays at the same address for the life of the renderer.
    const unsigned char *framePixels() const { return reinterpret_cast<const unsigned char *>(m_frame.data()); }
    std::size_t frameBytes() const { return m_frame.size() * sizeof(std::uint32_t); }

    /// Repaints that changed at least one pixel, since construction.
    std::uint64_t changedFrames() const { return m_changedFrames; }
    /// Pixels that differ from the picture's dominant colour: 0 for an empty screen.
    int contentPixels() const { return m_contentPixels; }

private:
    static constexpr int tileWidth = 6;
    static constexpr int tileHeight = 12;
    static constexpr int tileRows = height / tileHeight;
    static constexpr int tileRowPixels = width * tileHeight;
    static constexpr std::uint32_t allTileRows = (1u << tileRows) - 1;

    using Screen = std::array<std::uint8_t, width * height>;
    struct Colour
    {
        std::uint8_t red, green, blue;
        bool operator==(const Colour &) const = default;
    };
    using Palette = std::array<Colour, 16>;
    struct Checkpoint
    {
        std::uint64_t position;
        Screen screen;
        Palette palette;
    };

    std::uint64_t packetCount() const;
    std::uint64_t packetsUntil(double seconds) const;
    void seekTowards(std::uint64_t target);
    void keepCheckpoint();
    void reset();
    void executePacket(std::uint64_t index);
    void fillBorder(std::uint8_t colour);
    void drawTile(const std::uint8_t *data, bool exclusiveOr);
    void scroll(const std::uint8_t *data, bool copy);
    void loadColourTable(const std::uint8_t *data, int firstEntry);
    void paintFrame();
    bool paintTileRow(int row, const std::array<std::uint32_t, 16> &colours);
    int dominantPixels() const;

    std::deque<Checkpoint> m_checkpoints;
    std::uint64_t m_checkpointInterval;
    std::uint64_t m_changedFrames = 0;
    int m_contentPixels = 0;
    std::vector<std::uint8_t> m_packets;
    Screen m_screen{};
    Screen m_scrollScratch{};
    std::vector<std::uint32_t> m_frame;
    Palette m_palette{};
    std::uint64_t m_position = 0;
    bool m_loaded = false;

    // Most packets draw one tile, so the frame is repainted by rows of tiles, each with its own colour counts.
    std::uint32_t m_dirtyRows = allTileRows;
    std::array<std::array<int, 16>, tileRows> m_rowColours{};
};

} // namespace kest::core
