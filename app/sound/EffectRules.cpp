#include "sound/EffectRules.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace kest::qtquick {

namespace {

void scaleMixes(core::EffectParameters &effects, double factor)
{
    effects.echoMix *= factor;
    effects.reverbMix *= factor;
    effects.chorusMix *= factor;
    effects = boundedEffects(effects);
}

/// 1 on the beat, 0.2 just before the next one.
double beatFactor(const Beat &beat, qint64 now)
{
    if (!beat.isUsable())
        return 1;
    const double period = std::clamp(60000 / beat.bpm, 300.0, 1200.0);
    const double phase = std::fmod(double(std::max<qint64>(0, now - beat.lastAt)), period) / period;
    return 1 - 0.8 * phase;
}

bool soundsNow(const EffectPattern &pattern, qint64 now)
{
    constexpr qint64 nearTap = 110;
    const qint64 position = (now - pattern.startedAt) % pattern.length;
    return std::any_of(pattern.taps.begin(), pattern.taps.end(), [&](qint64 tap) {
        const qint64 distance = std::llabs(position - tap);
        return std::min(distance, pattern.length - distance) <= nearTap;
    });
}

/// Tempo of a gap between two onsets, brought into the range of dance music; 0 when it is no beat.
double intervalToBpm(qint64 interval)
{
    if (interval < 300 || interval > 1200)
        return 0;
    double bpm = 60000.0 / double(interval);
    while (bpm > 180)
        bpm /= 2;
    while (bpm < 70)
        bpm *= 2;
    return bpm;
}

} // namespace

QString normalizeEffectPatternName(const QString &name)
{
    const QString effect = name.toLower();
    return effect == u"echo" || effect == u"reverb" || effect == u"chorus" ? effect : QString();
}

void applyRhythm(core::EffectParameters &effects, const EffectPattern &pattern, const Beat &beat, qint64 now)
{
    constexpr double raise = 1.3;
    const bool gated = !pattern.effect.isEmpty() && !pattern.taps.isEmpty() && pattern.length > 0;
    double *own = !gated                        ? nullptr
                  : pattern.effect == u"echo"   ? &effects.echoMix
                  : pattern.effect == u"reverb" ? &effects.reverbMix
                                                : &effects.chorusMix;
    const double factor = beatFactor(beat, now);
    scaleMixes(effects, raise);
    const double raised = own ? std::exchange(*own, 0) : 0;
    scaleMixes(effects, factor);
    if (!own || !soundsNow(pattern, now))
        return;
    *own = raised;
    scaleMixes(effects, factor);
}

TapTempo tapTempo(QList<qint64> taps, qint64 now)
{
    constexpr qint64 newSeriesAfter = 2500;
    constexpr int keptTaps = 8;
    if (!taps.isEmpty() && now - taps.last() > newSeriesAfter)
        taps.clear();
    taps.append(now);
    while (taps.size() > keptTaps)
        taps.removeFirst();
    const double interval = taps.size() < 2 ? 0 : double(taps.last() - taps.first()) / double(taps.size() - 1);
    return {taps, interval >= 200 && interval <= 2000 ? interval : 0};
}

BeatTracker::Step BeatTracker::listen(const QVariantList &levels, double peak, qint64 now, bool onlyLevel)
{
    constexpr int lowestBand = 3, bandsEnd = 12;
    double sum = 0;
    int used = 0;
    for (int band = lowestBand; band < std::min<int>(bandsEnd, int(levels.size())); ++band, ++used)
        sum += std::clamp(levels[band].toDouble(), 0.0, 1.0);
    const double average = sum / std::max(used, 1);
    const double loudness = std::isfinite(peak) ? std::clamp(peak, 0.0, 1.0) : 0;
    const double signal = std::max(0.32 * loudness, average);
    level = std::clamp(0.52 * std::max(loudness, 4 * average) + 0.48 * level, 0.0, 1.0);
    if (onlyLevel)
        return {.changed = level > 0};

    m_fast = m_fast > 0 ? 0.28 * m_fast + 0.72 * signal : signal;
    m_slow = m_slow > 0 ? 0.965 * m_slow + 0.035 * signal : signal;
    const bool onset = signal > 0.035 && m_slow > 0.01 && signal > 1.08 * m_previous && m_fast > 1.22 * m_slow &&
                       (beat.lastAt == 0 || now - beat.lastAt > 259);
    m_previous = signal;
    if (!onset) {
        if (beat.lastAt == 0 || now - beat.lastAt <= 3000 || beat.confidence <= 0)
            return {.changed = level > 0};
        beat.confidence = std::max(beat.confidence - 0.04, 0.0);
        return {.lost = beat.confidence <= 0.05, .changed = true};
    }
    beat.lastAt = now;
    onsets.append(now);
    while (onsets.size() > 10)
        onsets.removeFirst();
    if (onsets.size() < 3)
        beat.confidence = std::max(beat.confidence, 0.15);
    else
        estimateTempo();
    return {.onset = true, .changed = true};
}

void BeatTracker::estimateTempo()
{
    QList<double> tempi;
    for (int i = 1; i < onsets.size(); ++i) {
        if (const double bpm = intervalToBpm(onsets[i] - onsets[i - 1]); bpm > 0)
            tempi.append(bpm);
    }
    if (tempi.size() < 2)
        return;
    std::sort(tempi.begin(), tempi.end());
    const double median = tempi[tempi.size() / 2];
    double spread = 0;
    for (const double bpm : std::as_const(tempi))
        spread += std::abs(bpm - median) / double(tempi.size());
    beat.confidence = std::clamp(0.75 * std::clamp(1 - spread / 18, 0.0, 1.0) + 0.2, 0.0, 1.0);
    beat.bpm = beat.bpm > 0 ? 0.35 * median + 0.65 * beat.bpm : median;
}

} // namespace kest::qtquick
