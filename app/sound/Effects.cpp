#include "sound/Effects.h"

#include "sound/AudioRoutes.h"

#include <QTimer>

#include <algorithm>
#include <chrono>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr qint64 patternPause = 3000; ///< Without a tap for so long, the pattern is complete.

/// Not the clock on the wall: when that is set back, the beat would stand still until it caught up.
qint64 currentTime()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

} // namespace

void Effects::start()
{
    m_effectsTimer = new QTimer(&m_notify);
    m_effectsTimer->setInterval(25ms);
    QObject::connect(m_effectsTimer, &QTimer::timeout, &m_notify, [this] { tick(); });
    applyEffectsToAudio();
}

void Effects::set(double Values::*setting, double value)
{
    Values wanted = m_values;
    wanted.*setting = value;
    wanted = boundedEffects(wanted);
    if (qFuzzyCompare(m_values.*setting + 1, wanted.*setting + 1))
        return;
    m_values.*setting = wanted.*setting; // and nothing else: a tapped tempo may lie beyond the slider's end
    applyEffectsToAudio();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::applyEffectsToAudio()
{
    core::EffectParameters effects = m_values;
    applyRhythm(effects, m_pattern, m_tracker.beat, currentTime());
    for (KestQtQuickAudioProcessor *processor : m_features.sound->all())
        processor->setEffects(effects);
}

void Effects::tick()
{
    const qint64 now = currentTime();
    if (!m_armedEffectPattern.isEmpty() && m_lastTapAt != 0 && now - m_lastTapAt >= patternPause)
        activateArmedPattern(now);
    if (!m_pattern.effect.isEmpty() || m_tracker.beat.isUsable())
        applyEffectsToAudio();
    else if (m_armedEffectPattern.isEmpty())
        m_effectsTimer->stop();
}

void Effects::resetEffects()
{
    m_values = {};
    m_effectsTapTimes.clear();
    m_effectsTapBpm = 0;
    m_effectsTapOverrideActive = false;
    resetEffectsBeat();
    clearEffectPattern();
}

// --- Patterns --------------------------------------------------------------------------------------------------------

void Effects::armEffectPattern(const QString &effect)
{
    const QString name = normalizeEffectPatternName(effect);
    if (name.isEmpty())
        return;
    forgetPattern();
    m_armedEffectPattern = name;
    m_effectsTimer->start();
    applyEffectsToAudio();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::tapArmedEffectPattern()
{
    if (m_armedEffectPattern.isEmpty())
        return;
    m_lastTapAt = currentTime();
    if (m_firstTapAt == 0)
        m_firstTapAt = m_lastTapAt;
    m_pattern.taps.append(m_lastTapAt - m_firstTapAt);
    ++m_effectPatternTapPulse;
    applyEffectsToAudio();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::finishArmedEffectPattern()
{
    if (m_armedEffectPattern.isEmpty())
        return;
    if (m_pattern.taps.isEmpty())
        return clearEffectPattern();
    activateArmedPattern(currentTime());
    applyEffectsToAudio();
}

void Effects::activateArmedPattern(qint64 now)
{
    m_pattern.effect = std::exchange(m_armedEffectPattern, QString());
    m_pattern.length = std::max<qint64>(500, m_pattern.taps.last() + patternPause);
    m_pattern.startedAt = now;
    m_effectsTimer->start();
    Q_EMIT m_notify.effectsChanged();
}

/// The timer goes on while a beat is followed, and stops itself when it is not.
void Effects::clearEffectPattern()
{
    forgetPattern();
    applyEffectsToAudio();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::forgetPattern()
{
    m_armedEffectPattern.clear();
    m_pattern = {};
    m_firstTapAt = m_lastTapAt = 0;
}

// --- A tapped tempo --------------------------------------------------------------------------------------------------

void Effects::startEffectsTapOverride()
{
    m_effectsTapOverrideActive = true;
    m_effectsTapTimes.clear();
    m_effectsTapBpm = 0;
    m_tracker.beat = {.bpm = 0, .confidence = 0.35, .lastAt = currentTime()};
    m_effectsBeatSource = u"Tap"_s;
    ++m_effectsBeatPulse;
    m_effectsTimer->start();
    Q_EMIT m_notify.effectsBeatChanged();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::tapEffectsTempo()
{
    if (!m_effectsTapOverrideActive)
        startEffectsTapOverride();
    const qint64 now = currentTime();
    const TapTempo tempo = tapTempo(m_effectsTapTimes, now);
    m_effectsTapTimes = tempo.taps;
    m_effectsBeatSource = u"Tap"_s;
    m_tracker.beat.confidence = std::max(m_tracker.beat.confidence, 0.35);
    m_tracker.beat.lastAt = now;
    m_tracker.level = 1;
    ++m_effectsBeatPulse;
    if (tempo.interval > 0) {
        m_effectsTapBpm = 60000 / tempo.interval;
        m_tracker.beat.bpm = m_effectsTapBpm;
        m_tracker.beat.confidence = 1;
        m_values.echoDelayMilliseconds = tempo.interval;
        m_values.chorusRateHz = std::clamp(m_effectsTapBpm / 60, 0.05, 6.0);
        m_effectsTimer->start();
        applyEffectsToAudio();
    }
    Q_EMIT m_notify.effectsBeatChanged();
    Q_EMIT m_notify.effectsChanged();
}

void Effects::resetEffectsTapTempo()
{
    m_effectsTapTimes.clear();
    m_effectsTapBpm = 0;
    m_effectsTapOverrideActive = false;
    resetEffectsBeat();
    Q_EMIT m_notify.effectsChanged();
}

// --- The beat of the Music decks -------------------------------------------------------------------------------------

void Effects::updateEffectsBeat(const QVariantList &levels, double peak, const QString &source)
{
    constexpr qint64 shortestStep = 45;
    const qint64 now = currentTime();
    if (m_effectsBeatLastUpdateAt != 0 && now - m_effectsBeatLastUpdateAt < shortestStep)
        return;
    m_effectsBeatLastUpdateAt = now;
    const BeatTracker::Step step = m_tracker.listen(levels, peak, now, m_effectsTapOverrideActive);
    if (step.lost)
        return resetEffectsBeat();
    if (!step.changed)
        return;
    m_effectsBeatSource = m_effectsTapOverrideActive ? u"Tap"_s : source;
    m_effectsBeatPulse += step.onset;
    if (step.onset && m_tracker.beat.isUsable())
        m_effectsTimer->start();
    Q_EMIT m_notify.effectsBeatChanged();
}

void Effects::resetEffectsBeat()
{
    const bool shown = m_tracker.beat.bpm > 0 || m_tracker.beat.confidence > 0 || m_tracker.level > 0 ||
                       !m_effectsBeatSource.isEmpty() || !m_tracker.onsets.isEmpty();
    m_tracker = {};
    m_effectsBeatSource.clear();
    m_effectsBeatLastUpdateAt = 0;
    if (shown)
        Q_EMIT m_notify.effectsBeatChanged();
}

} // namespace kest::qtquick
