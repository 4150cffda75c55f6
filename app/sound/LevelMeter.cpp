#include "sound/LevelMeter.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr std::chrono::milliseconds period{50};
constexpr BandLevels frequencies = {31.5, 50, 80, 125, 200, 315, 500, 800, 1250, 2000, 3150, 5000, 8000, 12500, 16000};

double valid(double level)
{
    return std::isfinite(level) ? std::clamp(level, 0.0, 1.0) : 0;
}

} // namespace

/// One Goertzel filter a band, all of them stepping through the sound together.
BandLevels bandLevels(std::span<const double> mono, double sampleRate)
{
    const double rate = std::isfinite(sampleRate) && sampleRate > 0 ? sampleRate : 44100;
    BandLevels coefficient, last{}, beforeLast{}, levels;
    for (std::size_t k = 0; k < frequencies.size(); ++k) {
        const double frequency = std::min(std::max(frequencies[k], 20.0), 0.46 * rate);
        coefficient[k] = 2 * std::cos(2 * std::numbers::pi * frequency / rate);
    }
    for (const double sample : mono) {
        for (std::size_t k = 0; k < frequencies.size(); ++k)
            beforeLast[k] = std::exchange(last[k], sample + coefficient[k] * last[k] - beforeLast[k]);
    }
    const double length = double(std::max<std::size_t>(mono.size(), 1));
    for (std::size_t k = 0; k < frequencies.size(); ++k) {
        const double energy =
            last[k] * last[k] + beforeLast[k] * beforeLast[k] - coefficient[k] * last[k] * beforeLast[k];
        const double power = std::max(energy, 0.0) / (length * length);
        levels[k] = valid((10 * std::log10(std::max(power, 1e-12)) + 72) / 72);
    }
    return levels;
}

double smoothedLevel(double previous, double next)
{
    previous = valid(previous);
    const double kept = previous < next ? 0.2 : 0.72;
    return (1 - kept) * next + kept * previous;
}

bool LevelMeter::add(std::span<const float> samples, int channels, int sampleRate, bool withBands)
{
    for (const float sample : samples)
        m_blockPeak = std::max(m_blockPeak, std::abs(double(sample)));
    const auto now = Clock::now();
    if (now - m_lastReading < period)
        return false;
    m_peak = std::max(0.7 * m_peak, std::exchange(m_blockPeak, 0));
    if (withBands) {
        if (channels < 1 || samples.size() < std::size_t(channels))
            return false;
        measureBands(samples, std::size_t(channels), sampleRate);
    }
    m_lastReading = now;
    return true;
}

void LevelMeter::measureBands(std::span<const float> samples, std::size_t channels, int sampleRate)
{
    std::size_t frames = samples.size() / channels;
    if (sampleRate > 0)
        frames = std::min(frames, std::size_t(std::max(sampleRate * int(period.count()) / 1000, 1)));
    const auto window = samples.last(frames * channels);
    m_monoWindow.resize(frames);
    for (std::size_t i = 0; i < frames; ++i) {
        double sum = 0;
        for (std::size_t channel = 0; channel < channels; ++channel)
            sum += double(window[i * channels + channel]);
        m_monoWindow[i] = sum / double(channels);
    }
    const BandLevels levels = bandLevels(m_monoWindow, sampleRate);
    for (std::size_t k = 0; k < levels.size(); ++k)
        m_bands[k] = smoothedLevel(m_bands[k], levels[k]);
}

bool LevelMeter::clear()
{
    m_blockPeak = 0;
    const bool peakShown = std::exchange(m_peak, 0) != 0;
    return clearBands() || peakShown;
}

bool LevelMeter::clearBands()
{
    return std::exchange(m_bands, BandLevels{}) != BandLevels{};
}

} // namespace kest::qtquick
