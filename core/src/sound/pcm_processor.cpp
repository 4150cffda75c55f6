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
    double expectedOutputFrames = 0;
    std::uint64_t deliveredOutputFrames = 0;
    std::uint32_t sampleRate = 0;
    std::uint32_t channels = 0;
    double tempo = 1;
    std::int32_t keySemitones = 0;

    void receiveStretched();
};

/// Takes out whatever SoundTouch has ready.
void PcmProcessor::Chain::receiveStretched()
{
    const unsigned ready = tempoEngine.numSamples();
    stretchedBlock.resize(std::size_t(ready) * channels);
    const unsigned received = ready ? tempoEngine.receiveSamples(stretchedBlock.data(), ready) : 0;
    stretchedBlock.resize(std::size_t(received) * channels);
    deliveredOutputFrames += received;
    std::transform(stretchedBlock.begin(), stretchedBlock.end(), stretchedBlock.begin(), cleaned<float>);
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
    chain.tempo = bounded(tempo, 1, 0.5, 1.5);
    chain.keySemitones = std::clamp(keySemitones, -6, 6);
    chain.tempoEngine.setTempo(chain.tempo);
    chain.tempoEngine.setPitchSemiTones(chain.keySemitones);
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
    chain.expectedOutputFrames = 0;
    chain.deliveredOutputFrames = 0;
}

double PcmProcessor::bufferedFrames() const
{
    return std::max(m_chain->expectedOutputFrames - static_cast<double>(m_chain->deliveredOutputFrames), 0.0);
}

std::uint32_t PcmProcessor::initialLatencyFrames() const
{
    if (m_chain->channels == 0)
        return 0;
    return static_cast<std::uint32_t>(std::max(m_chain->tempoEngine.getSetting(SETTING_INITIAL_LATENCY), 0));
}

} // namespace kest::core
