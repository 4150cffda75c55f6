#include "sound/equalizer.h"

#include "sound/samples.h"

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

    if (!active())
        m_current = peakingFilter(sampleRate, frequency, 0);
    m_bypass = std::abs(gain) < flat;
    m_target = peakingFilter(sampleRate, frequency, m_bypass ? 0 : gain);

    m_glideRemaining = m_current == m_target ? 0 : glideLength;
    m_ringRemaining = 10 * m_glideRemaining;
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
    m_glideRemaining = m_ringRemaining = 0;
    m_memories = {};
}

void EqualizerBand::process(std::span<ChannelPair> samples, std::size_t frames)
{
    const std::size_t pairs = samples.size() / frames;
    std::size_t first = 0;
    for (; m_glideRemaining != 0 && first < frames; ++first) {
        stepGlide();
        for (std::size_t pair = 0; pair < pairs; ++pair)
            filter(samples.subspan(pair * frames + first, 1), m_memories[pair], m_current);
    }
    for (std::size_t pair = 0; pair < pairs; ++pair)
        filter(samples.subspan(pair * frames + first, frames - first), m_memories[pair], m_current);
    m_ringRemaining -= std::min<std::uint64_t>(m_ringRemaining, frames);
    if (!active())
        m_memories = {};
}

void EqualizerBand::stepGlide()
{
    if (--m_glideRemaining == 0) {
        m_current = m_target;
        return;
    }
    m_current.b0 += m_increment.b0;
    m_current.b1 += m_increment.b1;
    m_current.b2 += m_increment.b2;
    m_current.a1 += m_increment.a1;
    m_current.a2 += m_increment.a2;
}

void EqualizerBand::filter(std::span<ChannelPair> samples, Memory &memory, const Coefficients &by)
{
    const Coefficients c = by;
    auto [x1, x2, y1, y2] = memory;
    for (ChannelPair &sample : samples) {
        const ChannelPair x = sample;
        const ChannelPair y = {c.b0 * x.left + c.b1 * x1.left + c.b2 * x2.left - c.a2 * y2.left - c.a1 * y1.left,
                               c.b0 * x.right + c.b1 * x1.right + c.b2 * x2.right - c.a2 * y2.right - c.a1 * y1.right};
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = y;
        sample = y;
    }
    memory = {x1, x2, y1, y2};
    // A filter that ran away stays so; better a moment of silence than noise until the next song.
    if (!std::isfinite(y1.left + y1.right + y2.left + y2.right)) {
        memory = {};
        std::fill(samples.begin(), samples.end(), ChannelPair());
    }
}

void EqualizerBank::configure(double sampleRate, std::size_t channels, std::span<const double> gains)
{
    channels = std::clamp<std::size_t>(channels, 1, 16);
    sampleRate = usableRate(sampleRate);
    const bool redesign = !m_configured || m_channels != channels || m_sampleRate != sampleRate;
    std::array<double, equalizerBandCount> wanted{};
    for (std::size_t k = 0; k < std::min(gains.size(), wanted.size()); ++k)
        wanted[k] = bounded(gains[k], 0, -maxGain, maxGain);
    if (!redesign && wanted == m_gains)
        return;

    const auto glideLength = redesign ? 0 : static_cast<std::uint64_t>(std::clamp(sampleRate * 0.01, 1.0, 48000.0));
    for (std::size_t k = 0; k < m_bands.size(); ++k) {
        if (redesign || wanted[k] != m_gains[k])
            m_bands[k].design(sampleRate, equalizerFrequencies[k], wanted[k], glideLength);
        if (redesign)
            m_bands[k].settle();
    }
    m_sampleRate = sampleRate;
    m_channels = channels;
    m_gains = wanted;
    m_configured = true;
    updateActive();
}

void EqualizerBank::process(std::span<const float> input, std::span<float> output)
{
    constexpr std::size_t chunk = 128;
    const std::size_t frames = std::min(input.size(), output.size()) / m_channels;
    if (!m_active) {
        std::transform(input.begin(), input.begin() + frames * m_channels, output.begin(), cleaned<float>);
        return;
    }
    for (std::size_t first = 0; first < frames; first += chunk)
        processChunk(&input[first * m_channels], &output[first * m_channels], std::min(chunk, frames - first));
    updateActive();
}

void EqualizerBank::processChunk(const float *input, float *output, std::size_t frames)
{
    std::array<ChannelPair, 8 * 128> scratch;
    const std::span samples(scratch.data(), (m_channels + 1) / 2 * frames);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const std::size_t channel = i / frames * 2;
        const float *frame = input + i % frames * m_channels;
        samples[i] = {cleaned(frame[channel]), channel + 1 < m_channels ? cleaned(frame[channel + 1]) : 0};
    }
    for (EqualizerBand &band : m_bands) {
        if (band.active())
            band.process(samples, frames);
    }
    for (std::size_t channel = 0; channel < m_channels; ++channel) {
        const ChannelPair *pair = &samples[channel / 2 * frames];
        for (std::size_t i = 0; i < frames; ++i)
            output[i * m_channels + channel] = static_cast<float>(channel % 2 ? pair[i].right : pair[i].left);
    }
}

void EqualizerBank::reset()
{
    for (EqualizerBand &band : m_bands)
        band.settle();
    updateActive();
}

void EqualizerBank::updateActive()
{
    m_active = std::any_of(m_bands.begin(), m_bands.end(), [](const EqualizerBand &band) { return band.active(); });
}

} // namespace kest::core
