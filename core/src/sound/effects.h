#pragma once
#include "kest_pcm.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace kest::core {

/// Echo, reverb and chorus on interleaved audio, mixed with the dry signal.
class EffectChain
{
public:
    void setParameters(const EffectParameters &parameters);

    void configure(std::uint32_t sampleRate, std::uint32_t channels);
    void reset();

    void apply(std::span<const float> input, std::vector<float> &output);
    /// What echo and reverb still have to say after the last sample.
    void appendTail(std::vector<float> &output);

private:
    static constexpr std::size_t chunkFrames = 256;
    using Chunk = std::array<float, chunkFrames>;

    /// A ring of samples of one channel that gives back what it took in one round ago.
    struct Ring
    {
        std::vector<float> line;
        std::size_t position = 0;
        float damped = 0;

        void clear();
    };
    struct Channel
    {
        std::vector<float> echo;
        std::vector<float> chorus;
        std::array<Ring, 8> combs;
        std::array<Ring, 4> allpasses;
        float echoTone = 0;
        float highPass = 0, highPassInput = 0, lowPass = 0;
    };
    /// A level that follows its setting with a time constant of 20 ms.
    struct Glide
    {
        double value = 0;

        bool audible(double target) const;
        void follow(double target, double factor, std::span<float> levels);
    };

    void applyChunk(std::span<const float> input, std::span<float> output);
    void bandLimit(Channel &channel, std::span<const float> dry, std::span<float> send) const;
    void addEcho(Channel &channel, std::span<const float> send, std::span<float> wet) const;
    void addReverb(Channel &channel, std::span<const float> send, std::span<float> wet) const;
    static void runCombs(std::array<Ring, 8> &combs, float feedback, float damping, std::span<const float> send,
                         std::span<float> sum);
    void addChorus(Channel &channel, std::span<const float> dry, std::span<float> wet) const;
    void advanceChorusDelays(std::size_t frames);

    EffectParameters m_parameters;
    std::uint32_t m_sampleRate = 0;
    std::vector<Channel> m_channels;
    std::size_t m_echoFrames = 0, m_chorusFrames = 0;
    std::size_t m_echoPosition = 0, m_chorusPosition = 0;
    double m_lfoPhase = 0;
    Glide m_echoMix, m_reverbMix, m_chorusMix;

    // The same for all channels of the chunk being worked on.
    bool m_echoOn = false, m_reverbOn = false, m_chorusOn = false;
    Chunk m_echoLevels, m_reverbLevels, m_chorusLevels, m_dryLevels;
    std::array<double, chunkFrames> m_chorusDelays;
    std::vector<float> m_silence, m_tail;
};

} // namespace kest::core
