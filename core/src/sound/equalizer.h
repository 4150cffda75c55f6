#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

namespace kest::core {

inline constexpr std::size_t equalizerBandCount = 15;
inline constexpr std::array<double, equalizerBandCount> equalizerFrequencies = {
    31.5, 50, 80, 125, 200, 315, 500, 800, 1250, 2000, 3150, 5000, 8000, 12500, 16000};

/// Two neighbouring channels. They share every filter, so each step of it serves both at once.
struct ChannelPair
{
    double left = 0, right = 0;
};

/// One peaking filter for all channels. A new design glides in, so a moved slider is not heard as a click.
class EqualizerBand
{
public:
    struct Coefficients
    {
        double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
        bool operator==(const Coefficients &) const = default;
    };

    void design(double sampleRate, double frequency, double gain, std::uint64_t glideLength);
    /// Ends a glide and forgets what was played.
    void settle();
    /// Filters finite samples in place: the given number of frames for each pair of channels.
    void process(std::span<ChannelPair> samples, std::size_t frames);

    /// A flat band changes nothing and need not run, once the sound that it has raised or lowered is gone.
    bool active() const { return !m_bypass || m_ringRemaining != 0; }
    const Coefficients &current() const { return m_current; }
    const Coefficients &target() const { return m_target; }

private:
    struct Memory
    {
        ChannelPair x1, x2, y1, y2;
    };
    static void filter(std::span<ChannelPair> samples, Memory &memory, const Coefficients &by);
    void stepGlide();

    Coefficients m_current;
    Coefficients m_target;
    Coefficients m_increment;
    std::uint64_t m_glideRemaining = 0;
    std::uint64_t m_ringRemaining = 0;
    bool m_bypass = true;
    std::array<Memory, 8> m_memories;
};

/// The 15-band graphic equalizer for interleaved audio.
class EqualizerBank
{
public:
    /// Gains in dB, missing ones flat. A new rate or channel count takes effect at once, a new gain over 10 ms.
    void configure(double sampleRate, std::size_t channels, std::span<const double> gains);
    /// Whole frames of as many channels as were configured.
    void process(std::span<const float> input, std::span<float> output);
    void reset();

    bool active() const { return m_active; }

private:
    void processChunk(const float *input, float *output, std::size_t frames);
    void updateActive();

    double m_sampleRate = 44100;
    std::size_t m_channels = 1;
    bool m_configured = false;
    bool m_active = false;
    std::array<double, equalizerBandCount> m_gains{};
    std::array<EqualizerBand, equalizerBandCount> m_bands;
};

} // namespace kest::core
