#pragma once
#include "kest_pcm.h"

#include <QList>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The arithmetic behind effects that follow the music. Times are milliseconds of a clock that never goes back.

/// A rhythm tapped for one effect, which then sounds on its taps in a loop.
struct EffectPattern
{
    QString effect;     ///< "echo", "reverb", "chorus"; empty for none.
    QList<qint64> taps; ///< After the first tap.
    qint64 startedAt = 0;
    qint64 length = 0;
};
struct Beat
{
    double bpm = 0;
    double confidence = 0;
    qint64 lastAt = 0;

    bool isUsable() const { return bpm > 0 && confidence >= 0.25 && lastAt > 0; }
};
/// The three levels as they sound at this moment: a little raised, gated by the pattern, loudest on the beat.
void applyRhythm(core::EffectParameters &effects, const EffectPattern &pattern, const Beat &beat, qint64 now);

QString normalizeEffectPatternName(const QString &name);

struct TapTempo
{
    QList<qint64> taps;
    double interval = 0; ///< Milliseconds; 0 while there is no tempo.
};
TapTempo tapTempo(QList<qint64> taps, qint64 now);

/// Hears the beat in the levels of a Music deck.
class BeatTracker
{
public:
    struct Step
    {
        bool onset = false;
        bool lost = false;
        bool changed = false;
    };
    /// One step for fresh levels.
    Step listen(const QVariantList &levels, double peak, qint64 now, bool onlyLevel);

    Beat beat;
    double level = 0; ///< Smoothed loudness, 0 to 1.
    QList<qint64> onsets;

private:
    void estimateTempo();

    double m_fast = 0, m_slow = 0, m_previous = 0;
};

} // namespace kest::qtquick
