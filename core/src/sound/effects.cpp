#include "sound/effects.h"

#include "sound/samples.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace kest::core {
namespace {

constexpr double audibleMix = 0.0001;
constexpr double pi = std::numbers::pi;

// Freeverb's delay lengths, in samples at 44.1 kHz.
constexpr std::array<std::uint64_t, 8> combLengths = {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617};
constexpr std::array<std::uint64_t, 4> allpassLengths = {556, 441, 341, 225};

std::size_t framesForMilliseconds(double sampleRate, double milliseconds, std::size_t low, std::size_t high)
{
    const double frames = std::max(std::round(sampleRate * milliseconds / 1000), 0.0);
    return std::clamp(static_cast<std::size_t>(frames), low, high);
}

std::size_t reverbLength(std::uint64_t lengthAt44100, std::uint32_t sampleRate)
{
    const double scaled = std::round(static_cast<double>(lengthAt44100 * sampleRate) / 44100);
    return std::max<std::size_t>(static_cast<std::size_t>(scaled), 2);
}

} // namespace

std::span<const EffectRange> effectRanges()
{
    using Effects = EffectParameters;
    static constexpr EffectRange ranges[] = {
        {"echoMix", &Effects::echoMix, 0, 0.28},
        {"echoDelayMilliseconds", &Effects::echoDelayMilliseconds, 40, 2000},
        {"echoFeedback", &Effects::echoFeedback, 0, 0.55},
        {"echoDamping", &Effects::echoDamping, 0, 0.95},
        {"reverbMix", &Effects::reverbMix, 0, 0.22},
        {"reverbRoomSize", &Effects::reverbRoomSize, 0, 0.75},
        {"reverbDamping", &Effects::reverbDamping, 0, 0.95},
        {"chorusMix", &Effects::chorusMix, 0, 0.2},
        {"chorusRateHz", &Effects::chorusRateHz, 0.05, 3},
        {"chorusDepthMilliseconds", &Effects::chorusDepthMilliseconds, 0, 12},
        {"chorusBaseDelayMilliseconds", &Effects::chorusBaseDelayMilliseconds, 3, 45},
    };
    static_assert(std::size(ranges) * sizeof(double) == sizeof(Effects), "a value without its row here is always 0");
    return ranges;
}

EffectParameters boundedEffects(const EffectParameters &wanted)
{
    EffectParameters effects; // neutral
    for (const auto &[name, value, from, to] : effectRanges())
        effects.*value = bounded(wanted.*value, effects.*value, from, to);
    return effects;
}

void EffectChain::Ring::clear()
{
    std::fill(line.begin(), line.end(), 0.0f);
    position = 0;
    damped = 0;
}

bool EffectChain::Glide::audible(double target) const
{
    return target > audibleMix || value > audibleMix;
}

void EffectChain::Glide::follow(double target, double factor, std::span<float> levels)
{
    constexpr double arrived = 1e-9;
    if (std::abs(target - value) < arrived) {
        value = target;
        std::fill(levels.begin(), levels.end(), static_cast<float>(target));
        return;
    }
    for (float &level : levels) {
        value += (target - value) * factor;
        level = static_cast<float>(value);
    }
}

void EffectChain::setParameters(const EffectParameters &wanted)
{
    m_parameters = boundedEffects(wanted);
}

void EffectChain::configure(std::uint32_t sampleRate, std::uint32_t channels)
{
    m_sampleRate = sampleRate;
    m_echoFrames = framesForMilliseconds(sampleRate, 2100, 2, 3 * std::size_t(sampleRate));
    m_chorusFrames = framesForMilliseconds(sampleRate, 90, 2, sampleRate);
    m_channels.assign(channels, {});
    for (Channel &channel : m_channels) {
        channel.echo.resize(m_echoFrames);
        channel.chorus.resize(m_chorusFrames);
        for (std::size_t k = 0; k < combLengths.size(); ++k)
            channel.combs[k].line.resize(reverbLength(combLengths[k], sampleRate));
        for (std::size_t k = 0; k < allpassLengths.size(); ++k)
            channel.allpasses[k].line.resize(reverbLength(allpassLengths[k], sampleRate));
    }
    reset();
}

void EffectChain::reset()
{
    for (Channel &channel : m_channels) {
        std::fill(channel.echo.begin(), channel.echo.end(), 0.0f);
        std::fill(channel.chorus.begin(), channel.chorus.end(), 0.0f);
        std::for_each(channel.combs.begin(), channel.combs.end(), [](Ring &ring) { ring.clear(); });
        std::for_each(channel.allpasses.begin(), channel.allpasses.end(), [](Ring &ring) { ring.clear(); });
        channel.echoTone = channel.highPass = channel.highPassInput = channel.lowPass = 0;
    }
    m_echoPosition = m_chorusPosition = 0;
    m_lfoPhase = 0;
    m_echoMix.value = m_parameters.echoMix;
    m_reverbMix.value = m_parameters.reverbMix;
    m_chorusMix.value = m_parameters.chorusMix;
}

void EffectChain::apply(std::span<const float> input, std::vector<float> &output)
{
    output.resize(input.size());
    const std::size_t channels = m_channels.size();
    m_echoOn = m_echoMix.audible(m_parameters.echoMix);
    m_reverbOn = m_reverbMix.audible(m_parameters.reverbMix);
    m_chorusOn = m_chorusMix.audible(m_parameters.chorusMix);
    if (channels == 0 || !(m_echoOn || m_reverbOn || m_chorusOn)) {
        std::copy(input.begin(), input.end(), output.begin());
        return;
    }
    const std::size_t samples = input.size() / channels * channels;
    for (std::size_t first = 0; first < samples; first += chunkFrames * channels) {
        const std::size_t count = std::min(chunkFrames * channels, samples - first);
        applyChunk(input.subspan(first, count), std::span(output).subspan(first, count));
    }
}

void EffectChain::applyChunk(std::span<const float> input, std::span<float> output)
{
    const std::size_t channels = m_channels.size();
    const std::size_t frames = input.size() / channels;
    const double factor = 1 - std::exp(-1 / std::max(m_sampleRate * 0.02, 1.0));
    m_echoMix.follow(m_parameters.echoMix, factor, std::span(m_echoLevels).first(frames));
    m_reverbMix.follow(m_parameters.reverbMix, factor, std::span(m_reverbLevels).first(frames));
    m_chorusMix.follow(m_parameters.chorusMix, factor, std::span(m_chorusLevels).first(frames));
    advanceChorusDelays(frames);
    for (std::size_t i = 0; i < frames; ++i) {
        const float weight = (m_echoOn ? m_echoLevels[i] : 0) + (m_reverbOn ? m_reverbLevels[i] : 0) +
                             (m_chorusOn ? m_chorusLevels[i] : 0);
        m_dryLevels[i] = 1 / (1 + 0.35f * weight);
    }

    Chunk dryChunk, sendChunk, wetChunk;
    const auto dry = std::span(dryChunk).first(frames);
    const auto send = std::span(sendChunk).first(frames);
    const auto wet = std::span(wetChunk).first(frames);
    for (std::size_t c = 0; c < channels; ++c) {
        for (std::size_t i = 0; i < frames; ++i)
            dry[i] = input[i * channels + c];
        std::fill(wet.begin(), wet.end(), 0.0f);
        bandLimit(m_channels[c], dry, send);
        if (m_echoOn)
            addEcho(m_channels[c], send, wet);
        if (m_reverbOn)
            addReverb(m_channels[c], send, wet);
        if (m_chorusOn)
            addChorus(m_channels[c], dry, wet);
        for (std::size_t i = 0; i < frames; ++i)
            output[i * channels + c] = dry[i] * m_dryLevels[i] + wet[i];
    }
    if (m_echoOn)
        m_echoPosition = (m_echoPosition + frames) % m_echoFrames;
    if (m_chorusOn)
        m_chorusPosition = (m_chorusPosition + frames) % m_chorusFrames;
}

/// Echo and reverb hear a voice without rumble and hiss: 140 Hz to 6.5 kHz.
void EffectChain::bandLimit(Channel &channel, std::span<const float> dry, std::span<float> send) const
{
    const float high = static_cast<float>(std::exp(-2 * pi * 140 / m_sampleRate));
    const float low = static_cast<float>(1 - std::exp(-2 * pi * 6500 / m_sampleRate));
    float highPass = channel.highPass, previous = channel.highPassInput, lowPass = channel.lowPass;
    for (std::size_t i = 0; i < dry.size(); ++i) {
        highPass = (highPass + (dry[i] - previous)) * high;
        previous = dry[i];
        lowPass = lowPass * (1 - low) + highPass * low;
        send[i] = lowPass;
    }
    channel.highPass = highPass;
    channel.highPassInput = previous;
    channel.lowPass = lowPass;
}

void EffectChain::addEcho(Channel &channel, std::span<const float> send, std::span<float> wet) const
{
    const std::size_t delay =
        framesForMilliseconds(m_sampleRate, m_parameters.echoDelayMilliseconds, 1, m_echoFrames - 1);
    const float feedback = static_cast<float>(m_parameters.echoFeedback);
    const float damping = static_cast<float>(m_parameters.echoDamping);
    std::size_t write = m_echoPosition;
    std::size_t read = (write + m_echoFrames - delay) % m_echoFrames;
    float tone = channel.echoTone;
    for (std::size_t i = 0; i < send.size(); ++i) {
        const float repeat = channel.echo[read];
        wet[i] += repeat * m_echoLevels[i];
        tone = damping * tone + (1 - damping) * repeat;
        channel.echo[write] = send[i] + feedback * tone;
        read = read + 1 == m_echoFrames ? 0 : read + 1;
        write = write + 1 == m_echoFrames ? 0 : write + 1;
    }
    channel.echoTone = tone;
}

/// All combs step by step, so that none waits for its own last sample; no line may wrap on the way.
void EffectChain::runCombs(std::array<Ring, 8> &combs, float feedback, float damping, std::span<const float> send,
                           std::span<float> sum)
{
    std::array<float *, 8> slots;
    std::array<float, 8> damped;
    for (std::size_t k = 0; k < combs.size(); ++k) {
        slots[k] = combs[k].line.data() + combs[k].position;
        damped[k] = combs[k].damped;
    }
    for (std::size_t i = 0; i < send.size(); ++i) {
        float total = 0;
        for (std::size_t k = 0; k < combs.size(); ++k) {
            const float out = slots[k][i];
            damped[k] = damping * damped[k] + (1 - damping) * out;
            slots[k][i] = send[i] + damped[k] * feedback;
            total += out;
        }
        sum[i] = total * 0.125f;
    }
    for (std::size_t k = 0; k < combs.size(); ++k) {
        combs[k].position = (combs[k].position + send.size()) % combs[k].line.size();
        combs[k].damped = damped[k];
    }
}

/// Freeverb: eight damped combs side by side, then four all-passes in a row.
void EffectChain::addReverb(Channel &channel, std::span<const float> send, std::span<float> wet) const
{
    const float feedback = static_cast<float>(0.72 + 0.25 * m_parameters.reverbRoomSize);
    const float damping = static_cast<float>(m_parameters.reverbDamping);
    Chunk sumChunk;
    const auto sum = std::span(sumChunk).first(send.size());
    for (std::size_t first = 0; first < send.size();) {
        std::size_t count = send.size() - first;
        for (const Ring &comb : channel.combs)
            count = std::min(count, comb.line.size() - comb.position);
        runCombs(channel.combs, feedback, damping, send.subspan(first, count), sum.subspan(first, count));
        first += count;
    }
    for (Ring &allpass : channel.allpasses) {
        for (float &sample : sum) {
            float &slot = allpass.line[allpass.position];
            const float out = slot;
            slot = sample + 0.5f * out;
            allpass.position = allpass.position + 1 == allpass.line.size() ? 0 : allpass.position + 1;
            sample = out - sample;
        }
    }
    for (std::size_t i = 0; i < sum.size(); ++i)
        wet[i] += sum[i] * m_reverbLevels[i];
}

void EffectChain::advanceChorusDelays(std::size_t frames)
{
    const double increment = 2 * pi * m_parameters.chorusRateHz / m_sampleRate;
    const double depth = m_sampleRate * m_parameters.chorusDepthMilliseconds / 1000;
    const double longest = static_cast<double>(m_chorusFrames - 1);
    const double base = static_cast<double>(
        framesForMilliseconds(m_sampleRate, m_parameters.chorusBaseDelayMilliseconds, 1, m_chorusFrames - 1));
    // The sine turns by the same angle each frame: one rotation instead of one call of sin().
    const std::complex<double> turn = std::polar(1.0, increment);
    std::complex<double> wave = std::polar(1.0, m_lfoPhase);
    for (double &delay : std::span(m_chorusDelays).first(frames)) {
        delay = std::clamp((0.5 + 0.5 * wave.imag()) * depth + base, 1.0, longest);
        wave = {wave.real() * turn.real() - wave.imag() * turn.imag(),
                wave.real() * turn.imag() + wave.imag() * turn.real()};
    }
    m_lfoPhase = std::fmod(m_lfoPhase + increment * static_cast<double>(frames), 2 * pi);
}

void EffectChain::addChorus(Channel &channel, std::span<const float> dry, std::span<float> wet) const
{
    std::size_t write = m_chorusPosition;
    for (std::size_t i = 0; i < dry.size(); ++i) {
        double position = static_cast<double>(write) - m_chorusDelays[i];
        if (position < 0)
            position += static_cast<double>(m_chorusFrames);
        const std::size_t slot = std::min(static_cast<std::size_t>(position), m_chorusFrames - 1);
        const std::size_t next = slot + 1 == m_chorusFrames ? 0 : slot + 1;
        const float share = static_cast<float>(position - static_cast<double>(slot));
        wet[i] += (channel.chorus[slot] + share * (channel.chorus[next] - channel.chorus[slot])) * m_chorusLevels[i];
        channel.chorus[write] = dry[i];
        write = write + 1 == m_chorusFrames ? 0 : write + 1;
    }
}

void EffectChain::appendTail(std::vector<float> &output)
{
    constexpr float silent = 0.0005f;
    const std::size_t channels = m_channels.size();
    const bool reverb = m_parameters.reverbMix > audibleMix;
    if (channels == 0 || !(reverb || m_parameters.echoMix > audibleMix))
        return;
    const double milliseconds = reverb ? 1400 : 1.5 * m_parameters.echoDelayMilliseconds;
    const std::size_t frames = framesForMilliseconds(m_sampleRate, milliseconds, 1, 2 * std::size_t(m_sampleRate));
    m_silence.assign(frames * channels, 0.0f);
    apply(m_silence, m_tail);
    const auto last =
        std::find_if(m_tail.rbegin(), m_tail.rend(), [](float sample) { return std::abs(sample) >= silent; });
    const std::size_t heard = static_cast<std::size_t>(m_tail.rend() - last);
    const std::size_t kept = (heard + channels - 1) / channels * channels;
    output.insert(output.end(), m_tail.begin(), m_tail.begin() + static_cast<std::ptrdiff_t>(kept));
}

} // namespace kest::core
