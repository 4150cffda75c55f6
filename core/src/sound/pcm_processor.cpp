#include "kest_pcm.h"

#include "sound/denormals.h"
#include "sound/effects.h"
#include "sound/equalizer.h"
#include "sound/samples.h"

#include <soundtouch/SoundTouch.h>

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

namespace kest::core {
namespace {

constexpr std::uint32_t lowestRate = 8000;
constexpr std::uint32_t highestRate = 384000;
constexpr std::uint32_t mostChannels = 16;
// SoundTouch refuses more. Above it only its search windows get shorter, which is not heard.
constexpr std::uint32_t highestStretchRate = 192000;

} // namespace

struct PcmProcessor::Chain
{
    soundtouch::SoundTouch tempoEngine;
    EqualizerBank equalizer;
    EffectChain effects;
    std::array<double, 20> gains{};
    std::vector<float> equalizedBlock;
    std::vector<float> stretchedBlock;
    std::vector<float> recentInput; ///< What the tempo engine was given last, enough to begin anew with.
    std::vector<float> oldKey;      ///< What would come next in the key that was left, to fade out of it.
    std::size_t fadedFrames = 0;
    double expectedOutputFrames = 0;
    std::uint64_t deliveredOutputFrames = 0;
    std::uint32_t sampleRate = 0;
    std::uint32_t channels = 0;
    double tempo = 1;
    std::int32_t keySemitones = 0;

    double heldFrames() const { return std::max(expectedOutputFrames - double(deliveredOutputFrames), 0.0); }
    void changeKey(std::int32_t semitones);
    void remember(std::span<const float> input);
    void receiveStretched();
    void fadeOutOfOldKey();
};

/// SoundTouch swaps its stages where the key gets another sign, and what is inside them then comes out as a loud click.
/// So the engine begins anew with the sound that it still held, and takes over from its own old voice.
void PcmProcessor::Chain::changeKey(std::int32_t semitones)
{
    const auto sign = [](std::int32_t key) { return (key > 0) - (key < 0); };
    const bool swaps = sign(semitones) != sign(keySemitones);
    keySemitones = semitones;
    if (!swaps || recentInput.empty()) {
        tempoEngine.setPitchSemiTones(semitones);
        return;
    }
    const std::uint64_t delivered = deliveredOutputFrames;
    const std::size_t held = std::size_t(std::lround(heldFrames() * tempo));
    tempoEngine.flush();
    receiveStretched();
    deliveredOutputFrames = delivered;
    const std::size_t faded = std::min(stretchedBlock.size(), sampleRate / 50 * std::size_t(channels));
    oldKey.assign(stretchedBlock.begin(), stretchedBlock.begin() + std::ptrdiff_t(faded));
    fadedFrames = 0;

    tempoEngine.clear();
    tempoEngine.setPitchSemiTones(semitones);
    const std::size_t again = std::min(held, recentInput.size() / channels);
    tempoEngine.putSamples(recentInput.data() + recentInput.size() - again * channels, static_cast<unsigned>(again));
}

void PcmProcessor::Chain::remember(std::span<const float> input)
{
    const std::size_t enough = sampleRate / 4 * std::size_t(channels);
    recentInput.insert(recentInput.end(), input.begin(), input.end());
    if (recentInput.size() > 4 * enough)
        recentInput.erase(recentInput.begin(), recentInput.end() - std::ptrdiff_t(enough));
}

/// Takes out whatever SoundTouch has ready.
void PcmProcessor::Chain::receiveStretched()
{
    const unsigned ready = tempoEngine.numSamples();
    stretchedBlock.resize(std::size_t(ready) * channels);
    const unsigned received = ready ? tempoEngine.receiveSamples(stretchedBlock.data(), ready) : 0;
    stretchedBlock.resize(std::size_t(received) * channels);
    deliveredOutputFrames += received;
    fadeOutOfOldKey();
}

void PcmProcessor::Chain::fadeOutOfOldKey()
{
    const std::size_t length = oldKey.size() / std::max(channels, 1u);
    for (std::size_t i = 0; i < stretchedBlock.size() && fadedFrames < length; ++fadedFrames) {
        const float share = static_cast<float>(fadedFrames + 1) / static_cast<float>(length + 1);
        for (std::size_t c = 0; c < channels; ++c, ++i)
            stretchedBlock[i] = share * stretchedBlock[i] + (1 - share) * oldKey[fadedFrames * channels + c];
    }
}

PcmProcessor::PcmProcessor() : m_chain(std::make_unique<Chain>()) {}

PcmProcessor::~PcmProcessor() = default;
PcmProcessor::PcmProcessor(PcmProcessor &&) noexcept = default;
PcmProcessor &PcmProcessor::operator=(PcmProcessor &&) noexcept = default;

void PcmProcessor::configure(std::uint32_t sampleRate, std::uint32_t channels)
{
    Chain &chain = *m_chain;
    if (sampleRate == chain.sampleRate && channels == chain.channels)
        return;
    if (sampleRate < lowestRate || sampleRate > highestRate || channels < 1 || channels > mostChannels)
        throw std::invalid_argument("Unsupported PCM format");
    reset();
    chain.sampleRate = sampleRate;
    chain.channels = channels;
    chain.tempoEngine.setSampleRate(std::min(sampleRate, highestStretchRate));
    chain.tempoEngine.setChannels(channels);
    chain.tempoEngine.setTempo(chain.tempo);
    chain.tempoEngine.setPitchSemiTones(chain.keySemitones);
    chain.equalizer.configure(sampleRate, channels, chain.gains);
    chain.effects.configure(sampleRate, channels);
}

void PcmProcessor::setControls(double tempo, std::int32_t keySemitones, std::span<const double> gains)
{
    Chain &chain = *m_chain;
    chain.changeKey(std::clamp(keySemitones, -6, 6));
    chain.tempo = bounded(tempo, 1, 0.5, 1.5);
    chain.tempoEngine.setTempo(chain.tempo);
    for (std::size_t i = 0; i < chain.gains.size(); ++i)
        chain.gains[i] = i < gains.size() ? bounded(gains[i], 0, -12, 12) : 0;
    if (chain.sampleRate != 0)
        chain.equalizer.configure(chain.sampleRate, chain.channels, chain.gains);
}

void PcmProcessor::setEffectParameters(const EffectParameters &parameters)
{
    m_chain->effects.setParameters(parameters);
}

void PcmProcessor::process(std::span<const float> input, std::vector<float> &output)
{
    Chain &chain = *m_chain;
    if (chain.channels == 0 || input.size() % chain.channels != 0)
        throw std::invalid_argument("Incomplete PCM frame");
    const std::size_t frames = input.size() / chain.channels;
    if (frames > std::numeric_limits<std::uint32_t>::max())
        throw std::invalid_argument("PCM block exceeds processor frame limit");

    const DenormalsAreZero guard;
    chain.equalizedBlock.resize(input.size());
    chain.equalizer.process(input, chain.equalizedBlock);
    chain.expectedOutputFrames += static_cast<double>(frames) / chain.tempo;
    chain.remember(chain.equalizedBlock);
    chain.tempoEngine.putSamples(chain.equalizedBlock.data(), static_cast<unsigned>(frames));
    chain.receiveStretched();
    chain.effects.apply(chain.stretchedBlock, output);
}

void PcmProcessor::finish(std::vector<float> &output)
{
    Chain &chain = *m_chain;
    output.clear();
    if (chain.channels == 0)
        return;
    const DenormalsAreZero guard;
    chain.tempoEngine.flush();
    chain.receiveStretched();
    chain.effects.apply(chain.stretchedBlock, output);
    chain.effects.appendTail(output);
}

void PcmProcessor::reset()
{
    Chain &chain = *m_chain;
    chain.tempoEngine.clear();
    chain.equalizer.reset();
    chain.effects.reset();
    chain.recentInput.clear();
    chain.oldKey.clear();
    chain.expectedOutputFrames = 0;
    chain.deliveredOutputFrames = 0;
}

double PcmProcessor::bufferedFrames() const
{
    return m_chain->heldFrames();
}

std::uint32_t PcmProcessor::initialLatencyFrames() const
{
    if (m_chain->channels == 0)
        return 0;
    return static_cast<std::uint32_t>(std::max(m_chain->tempoEngine.getSetting(SETTING_INITIAL_LATENCY), 0));
}

} // namespace kest::core
