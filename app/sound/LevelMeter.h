#pragma once
#include <array>
#include <chrono>
#include <span>
#include <vector>

namespace kest::qtquick {

using BandLevels = std::array<double, 15>;

/// How loud the equalizer's bands are in a stretch of mono sound, 0 to 1 over a range of 72 dB.
BandLevels bandLevels(std::span<const double> mono, double sampleRate);

/// A level rises almost at once and sinks slowly, so that the eye can follow.
double smoothedLevel(double previous, double next);

/// Peak and bands of what is being played, renewed every 50 ms.
class LevelMeter
{
public:
    /// True when there is a new reading.
    bool add(std::span<const float> samples, int channels, int sampleRate, bool withBands);
    /// Back to silence; true when anything was showing.
    bool clear();
    bool clearBands();

    double peak() const { return m_peak; }
    const BandLevels &bands() const { return m_bands; }

private:
    void measureBands(std::span<const float> samples, std::size_t channels, int sampleRate);

    using Clock = std::chrono::steady_clock;
    Clock::time_point m_lastReading = Clock::now();
    double m_blockPeak = 0;
    double m_peak = 0;
    BandLevels m_bands{};
    std::vector<double> m_monoWindow;
};

} // namespace kest::qtquick
