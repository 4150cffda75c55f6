#pragma once
#include <algorithm>
#include <span>

namespace kest::qtquick {

/// The last step before the device: every new volume is reached without a stair, and only here is sound cut to full
/// scale.
class VolumeRamp
{
public:
    /// For a stream that begins.
    void jumpTo(double volume)
    {
        m_volume = m_target = volume;
        m_framesLeft = 0;
    }
    void moveTo(double volume, int sampleRate)
    {
        if (volume == m_target)
            return;
        m_target = volume;
        m_framesLeft = std::max(sampleRate / 20, 1); // longer than the pauses between two steps of a fade
    }
    bool isSilent() const { return m_volume == 0 && m_framesLeft == 0; }
    void apply(std::span<float> samples, int channels)
    {
        for (std::size_t first = 0; first < samples.size(); first += std::size_t(channels)) {
            if (m_framesLeft > 0)
                m_volume += (m_target - m_volume) / double(m_framesLeft--);
            for (float &sample : samples.subspan(first, std::size_t(channels)))
                sample = std::clamp(sample * float(m_volume), -1.0f, 1.0f);
        }
    }

private:
    double m_volume = 1, m_target = 1;
    int m_framesLeft = 0;
};

} // namespace kest::qtquick
