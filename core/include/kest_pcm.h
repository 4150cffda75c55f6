#pragma once
// The sound chain of one playing stream: equalizer, tempo and key, effects.
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace kest::core {

/// Levels and shapes of echo, reverb and chorus.
struct EffectParameters
{
    double echoMix = 0;
    double echoDelayMilliseconds = 320;
    double echoFeedback = 0.22;
    double echoDamping = 0.35;
    double reverbMix = 0;
    double reverbRoomSize = 0.5;
    double reverbDamping = 0.5;
    double chorusMix = 0;
    double chorusRateHz = 0.8;
    double chorusDepthMilliseconds = 8;
    double chorusBaseDelayMilliseconds = 18;

    bool operator==(const EffectParameters &) const = default;
};
/// How far a value may go and still sound right.
struct EffectRange
{
    const char *name;
    double EffectParameters::*value;
    double from, to;
};
std::span<const EffectRange> effectRanges();
/// Each value within its range; one that is no number becomes neutral. The sound chain takes no others.
EffectParameters boundedEffects(const EffectParameters &wanted);

/// Takes interleaved 32-bit float samples block by block; what comes out is finite, and may exceed full scale: it
/// is to be cut once, after the volume. Belongs to one thread. Misuse throws std::invalid_argument with a text for the
/// operator and changes nothing.
class PcmProcessor
{
public:
    PcmProcessor();
    ~PcmProcessor();
    PcmProcessor(PcmProcessor &&) noexcept;
    PcmProcessor &operator=(PcmProcessor &&) noexcept;

    /// Prepares for a stream format: 8000 to 384000 Hz, 1 to 16 channels. The same format again changes nothing.
    void configure(std::uint32_t sampleRate, std::uint32_t channels);

    /// These follow at once and never need a reset. Gains are in dB, one for each equalizer band.
    void setControls(double tempo, std::int32_t keySemitones, std::span<const double> gains);
    void setEffectParameters(const EffectParameters &parameters);

    /// Replaces output by what is ready to be played, which can be more or less than went in.
    void process(std::span<const float> input, std::vector<float> &output);
    /// Ends the stream: what was held back, then the ringing out of echo and reverb.
    void finish(std::vector<float> &output);
    /// Forgets the stream, keeps format and controls.
    void reset();

    /// Frames taken in and not yet given out, counted at the speed of the output.
    double bufferedFrames() const;
    std::uint32_t initialLatencyFrames() const;

private:
    struct Chain;
    std::unique_ptr<Chain> m_chain;
};

} // namespace kest::core
