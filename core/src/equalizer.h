#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace kest::core {

inline constexpr std::size_t equalizerBandCount = 15;
inline constexpr std::array<double, equalizerBandCount> equalizerFrequencies = {
    31.5, 50, 80, 125, 200, 315, 500, 800, 1250, 2000, 3150, 5000, 8000, 12500, 16000};

/// One peaking filter of one channel. A new design glides in, so a moved slider is not heard as a click.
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
    /// Filters samples that are finite and within full scale, in place.
    void process(std::span<double> samples);

    /// A flat band that has finished its glide changes nothing and need not run.
    bool active() const { return !m_bypass || m_glideRemaining != 0; }
    const Coefficients &current() const { return m_current; }
    const Coefficients &target() const { return m_target; }

private:
    void glide(std::span<double> samples);
    void filter(std::span<double> samples);
    double next(double sample);

    Coefficients m_current;
    Coefficients m_target;
    Coefficients m_increment;
    std::uint64_t m_glideRemaining = 0;
    bool m_bypass = true;
    double m_x1 = 0, m_x2 = 0, m_y1 = 0, m_y2 = 0;
};

/// The 15-band graphic equalizer for interleaved audio.
class EqualizerBank
{
public:
    /// Gains in dB, missing ones flat. A new rate or channel count takes effect at once, a new gain over 10 ms.
    void configure(double sampleRate, std::size_t channels, std::span<const double> gains);
    void process(std::span<const float> input, std::span<float> output, std::size_t channels);
    void reset();

    bool active() const { return m_active; }

private:
    using Bands = std::array<EqualizerBand, equalizerBandCount>;
    void updateActive();

    double m_sampleRate = 44100;
    bool m_configured = false;
    bool m_active = false;
    std::array<double, equalizerBandCount> m_gains{};
    std::vector<Bands> m_channels{1};
};

} // namespace kest::core
