#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Echo, reverb and chorus, and effect patterns on the beat.
class Effects : public Feature
{
public:
    using Feature::Feature;

    double echoMix() const { return settings.echoMix; }
    void setEchoMix(double value);
    double echoDelayMilliseconds() const { return settings.echoDelayMilliseconds; }
    void setEchoDelayMilliseconds(double value);
    double echoFeedback() const { return settings.echoFeedback; }
    void setEchoFeedback(double value);
    double reverbMix() const { return settings.reverbMix; }
    void setReverbMix(double value);
    double reverbRoomSize() const { return settings.reverbRoomSize; }
    void setReverbRoomSize(double value);
    double chorusMix() const { return settings.chorusMix; }
    void setChorusMix(double value);
    double chorusRateHz() const { return settings.chorusRateHz; }
    void setChorusRateHz(double value);
    double chorusDepthMilliseconds() const { return settings.chorusDepthMilliseconds; }
    void setChorusDepthMilliseconds(double value);
    double effectsTapBpm() const { return m_effectsTapBpm; }
    int effectsTapCount() const { return m_effectsTapCount; }
    int effectPatternTapPulse() const { return m_effectPatternTapPulse; }
    QString armedEffectPattern() const { return m_armedEffectPattern; }
    QString activeEffectPattern() const { return m_activeEffectPattern; }
    double effectsBeatBpm() const { return m_effectsBeatBpm; }
    double effectsBeatConfidence() const { return m_effectsBeatConfidence; }
    double effectsBeatLevel() const { return m_effectsBeatLevel; }
    QString effectsBeatSource() const { return m_effectsBeatSource; }
    int effectsBeatPulse() const { return m_effectsBeatPulse; }
    bool effectsTapOverrideActive() const { return m_effectsTapOverrideActive; }

    void tapEffectsTempo();
    void startEffectsTapOverride();
    void resetEffectsTapTempo();
    void armEffectPattern(const QString &effect);
    void finishArmedEffectPattern();
    void tapArmedEffectPattern();
    void clearEffectPattern();
    void resetEffects();

    /// What stays between nights.
    struct Settings
    {
        double echoMix = 0;
        double echoDelayMilliseconds = 320;
        double echoFeedback = 0.22;
        double reverbMix = 0;
        double reverbRoomSize = 0.5;
        double chorusMix = 0;
        double chorusRateHz = 0.8;
        double chorusDepthMilliseconds = 8;
    } settings;

private:
    double m_effectsTapBpm = 0;
    int m_effectsTapCount = 0;
    int m_effectPatternTapPulse = 0;
    QString m_armedEffectPattern;
    QString m_activeEffectPattern;
    double m_effectsBeatBpm = 0;
    double m_effectsBeatConfidence = 0;
    double m_effectsBeatLevel = 0;
    QString m_effectsBeatSource;
    int m_effectsBeatPulse = 0;
    bool m_effectsTapOverrideActive = false;
};

} // namespace kest::qtquick
