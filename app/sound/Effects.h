#pragma once
#include "base/Feature.h"
#include "sound/EffectRules.h"

#include <QString>

class QTimer;

namespace kest::qtquick {

/// Echo, reverb and chorus, and effect patterns on the beat. All processors follow every change at once.
class Effects : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    double echoMix() const { return m_values.echoMix; }
    void setEchoMix(double value) { set(&Values::echoMix, value); }
    double echoDelayMilliseconds() const { return m_values.echoDelayMilliseconds; }
    void setEchoDelayMilliseconds(double value) { set(&Values::echoDelayMilliseconds, value); }
    double echoFeedback() const { return m_values.echoFeedback; }
    void setEchoFeedback(double value) { set(&Values::echoFeedback, value); }
    double reverbMix() const { return m_values.reverbMix; }
    void setReverbMix(double value) { set(&Values::reverbMix, value); }
    double reverbRoomSize() const { return m_values.reverbRoomSize; }
    void setReverbRoomSize(double value) { set(&Values::reverbRoomSize, value); }
    double chorusMix() const { return m_values.chorusMix; }
    void setChorusMix(double value) { set(&Values::chorusMix, value); }
    double chorusRateHz() const { return m_values.chorusRateHz; }
    void setChorusRateHz(double value) { set(&Values::chorusRateHz, value); }
    double chorusDepthMilliseconds() const { return m_values.chorusDepthMilliseconds; }
    void setChorusDepthMilliseconds(double value) { set(&Values::chorusDepthMilliseconds, value); }
    void resetEffects();

    // A pattern: armed, tapped in, then looping
    QString armedEffectPattern() const { return m_armedEffectPattern; }
    QString activeEffectPattern() const { return m_pattern.effect; }
    int effectPatternTapPulse() const { return m_effectPatternTapPulse; }
    void armEffectPattern(const QString &effect);
    void tapArmedEffectPattern();
    void finishArmedEffectPattern();
    void clearEffectPattern();

    // A tempo tapped by hand, which takes the place of the heard one
    bool effectsTapOverrideActive() const { return m_effectsTapOverrideActive; }
    double effectsTapBpm() const { return m_effectsTapBpm; }
    int effectsTapCount() const { return int(m_effectsTapTimes.size()); }
    void startEffectsTapOverride();
    void tapEffectsTempo();
    void resetEffectsTapTempo();

    // The beat
    double effectsBeatBpm() const { return m_tracker.beat.bpm; }
    double effectsBeatConfidence() const { return m_tracker.beat.confidence; }
    double effectsBeatLevel() const { return m_tracker.level; }
    QString effectsBeatSource() const { return m_effectsBeatSource; }
    int effectsBeatPulse() const { return m_effectsBeatPulse; }
    void updateEffectsBeat(const QVariantList &levels, double peak, const QString &source);

private:
    using Values = core::EffectParameters;

    void set(double Values::*setting, double value);
    void applyEffectsToAudio();
    void tick();
    void activateArmedPattern(qint64 now);
    void forgetPattern();
    void resetEffectsBeat();

    Values m_values;
    QString m_armedEffectPattern;
    EffectPattern m_pattern; ///< While a pattern is armed, only its taps count.
    qint64 m_firstTapAt = 0, m_lastTapAt = 0;
    int m_effectPatternTapPulse = 0;
    bool m_effectsTapOverrideActive = false;
    QList<qint64> m_effectsTapTimes;
    double m_effectsTapBpm = 0;
    BeatTracker m_tracker;
    QString m_effectsBeatSource;
    int m_effectsBeatPulse = 0;
    qint64 m_effectsBeatLastUpdateAt = 0;
    QTimer *m_effectsTimer = nullptr;
};

} // namespace kest::qtquick
