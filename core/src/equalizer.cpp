#include "equalizer.h"

#include "samples.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace kest::core {
namespace {

constexpr double defaultRate = 44100;
constexpr double maxGain = 12;

double usableRate(double sampleRate)
{
    return std::isfinite(sampleRate) && sampleRate > 0 ? sampleRate : defaultRate;
}

/// The peaking filter of the RBJ audio EQ cookbook with Q = 1.2.
EqualizerBand::Coefficients peakingFilter(double sampleRate, double frequency, double gain)
{
    constexpr double q = 1.2;
    const double amplitude = std::pow(10.0, gain / 40);
    const double w0 = 2 * std::numbers::pi * frequency / sampleRate;
    const double alpha = std::sin(w0) / (2 * q);
    const double a0 = 1 + alpha / amplitude;
    const double cosine = -2 * std::cos(w0) / a0;
    return {(1 + alpha * amplitude) / a0, cosine, (1 - alpha * amplitude) / a0, cosine, (1 - alpha / amplitude) / a0};
}

} // namespace

void EqualizerBand::design(double sampleRate, double frequency, double gain, std::uint64_t glideLength)
{
    constexpr double flat = 0.01;
    sampleRate = usableRate(sampleRate);
    frequency = std::max(std::min(frequency, 0.45 * sampleRate), 20.0);
    gain = bounded(gain, 0, -maxGain, maxGain);

    const Coefficients oldTarget = m_target;
    const bool wasFlat = m_bypass;
    m_bypass = std::abs(gain) < flat;
    m_target = m_bypass ? Coefficients{} : peakingFilter(sampleRate, frequency, gain);
    if (!wasFlat && !m_bypass && m_target != oldTarget)
        m_x1 = m_x2 = m_y1 = m_y2 = 0;

    m_glideRemaining = m_current == m_target ? 0 : glideLength;
    if (m_glideRemaining == 0) {
        m_current = m_target;
        return;
    }
    const double length = static_cast<double>(glideLength);
    m_increment = {(m_target.b0 - m_current.b0) / length, (m_target.b1 - m_current.b1) / length,
                   (m_target.b2 - m_current.b2) / length, (m_target.a1 - m_current.a1) / length,
                   (m_target.a2 - m_current.a2) / length};
}

void EqualizerBand::settle()
{
    m_current = m_target;
    m_glideRemaining = 0;
    m_x1 = m_x2 = m_y1 = m_y2 = 0;
}

void EqualizerBand::process(std::span<double> samples)
{
    const std::size_t gliding = std::min<std::uint64_t>(m_glideRemaining, samples.size());
    glide(samples.first(gliding));
    if (m_glideRemaining != 0)
        return;
    if (m_bypass)
        settle();
    else
        filter(samples.subspan(gliding));
}

void EqualizerBand::glide(std::span<double> samples)
{
    for (double &sample : samples) {
        if (m_glideRemaining == 0) { // the filter had to be reset in mid-glide
            sample = m_bypass ? sample : next(sample);
            continue;
        }
        if (--m_glideRemaining == 0) {
            m_current = m_target;
            if (m_bypass)
                continue;
        } else {
            m_current.b0 += m_increment.b0;
            m_current.b1 += m_increment.b1;
            m_current.b2 += m_increment.b2;
            m_current.a1 += m_increment.a1;
            m_current.a2 += m_increment.a2;
        }
        sample = next(sample);
    }
}

void EqualizerBand::filter(std::span<double> samples)
{
    EqualizerBand local = *this; // lets the compiler keep the filter in registers
    for (double &sample : samples)
        sample = local.next(sample);
    *this = local;
}

inline double EqualizerBand::next(double x)
{
    const double y =
        m_current.b0 * x + m_current.b1 * m_x1 + m_current.b2 * m_x2 - m_current.a2 * m_y2 - m_current.a1 * m_y1;
    if (!std::isfinite(y)) {
        settle();
        return 0;
    }
    m_x2 = m_x1;
    m_x1 = x;
    m_y2 = m_y1;
    m_y1 = y;
    return limited(y);
}

void EqualizerBank::configure(double sampleRate, std::size_t channels, std::span<const double> gains)
{
    channels = std::clamp<std::size_t>(channels, 1, 16);
    sampleRate = usableRate(sampleRate);
    const bool redesign = !m_configured || m_channels.size() != channels || m_sampleRate != sampleRate;
    std::array<double, equalizerBandCount> wanted{};
    for (std::size_t k = 0; k < std::min(gains.size(), wanted.size()); ++k)
        wanted[k] = bounded(gains[k], 0, -maxGain, maxGain);
    if (!redesign && wanted == m_gains)
        return;

    m_channels.resize(channels);
    const auto glideLength = redesign ? 0 : static_cast<std::uint64_t>(std::clamp(sampleRate * 0.01, 1.0, 48000.0));
    for (Bands &bands : m_channels) {
        for (std::size_t k = 0; k < bands.size(); ++k) {
            if (redesign || wanted[k] != m_gains[k])
                bands[k].design(sampleRate, equalizerFrequencies[k], wanted[k], glideLength);
            if (redesign)
                bands[k].settle();
        }
    }
    m_sampleRate = sampleRate;
    m_gains = wanted;
    m_configured = true;
    updateActive();
}

void EqualizerBank::process(std::span<const float> input, std::span<float> output, std::size_t channels)
{
    if (input.empty() || output.empty())
        return;
    channels = std::clamp<std::size_t>(channels, 1, m_channels.size());
    const std::size_t frames = std::min(input.size(), output.size()) / channels;
    if (!m_active) {
        std::transform(input.begin(), input.begin() + frames * channels, output.begin(), cleaned<float>);
        return;
    }
    std::array<double, 512> chunk;
    for (std::size_t first = 0; first < frames; first += chunk.size()) {
        const std::span<double> samples(chunk.data(), std::min(chunk.size(), frames - first));
        for (std::size_t channel = 0; channel < channels; ++channel) {
            const std::size_t offset = first * channels + channel;
            for (std::size_t i = 0; i < samples.size(); ++i)
                samples[i] = cleaned(input[offset + i * channels]);
            for (EqualizerBand &band : m_channels[channel]) {
                if (band.active())
                    band.process(samples);
            }
            for (std::size_t i = 0; i < samples.size(); ++i)
                output[offset + i * channels] = static_cast<float>(samples[i]);
        }
    }
    updateActive();
}

void EqualizerBank::reset()
{
    for (Bands &bands : m_channels) {
        for (EqualizerBand &band : bands)
            band.settle();
    }
    updateActive();
}

void EqualizerBank::updateActive()
{
    m_active = std::any_of(m_channels.begin(), m_channels.end(), [](const Bands &bands) {
        return std::any_of(bands.begin(), bands.end(), [](const EqualizerBand &band) { return band.active(); });
    });
}

} // namespace kest::core
