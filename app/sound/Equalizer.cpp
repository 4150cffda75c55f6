#include "sound/Equalizer.h"

#include "music/MusicDecks.h"
#include "sound/AudioRoutes.h"
#include "sound/Effects.h"
#include "sound/EqualizerFiles.h"

#include <QTimer>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

bool audible(const QVariantList &gains)
{
    return std::any_of(gains.begin(), gains.end(),
                       [](const QVariant &gain) { return std::abs(gain.toDouble()) >= 0.01; });
}

QChar deckLetter(bool deckB)
{
    return deckB ? u'B' : u'A';
}

} // namespace

void Equalizer::start()
{
    m_equalizerSaveTimer = new QTimer(&m_notify);
    m_equalizerSaveTimer->setSingleShot(true);
    m_equalizerSaveTimer->setInterval(350ms);
    QObject::connect(m_equalizerSaveTimer, &QTimer::timeout, &m_notify, [this] { flushPendingEqualizerSave(); });
    // Three processors report many times a second; the window hears of it once a turn of the event loop.
    m_meterTimer = new QTimer(&m_notify);
    m_meterTimer->setSingleShot(true);
    m_meterTimer->setInterval(0ms);
    QObject::connect(m_meterTimer, &QTimer::timeout, &m_notify, &OperatorSignals::equalizerMetersChanged);

    const auto follow = [this](KestQtQuickAudioProcessor &processor, QVariantList Equalizer::*levels, auto alsoTell) {
        QObject::connect(&processor, &KestQtQuickAudioProcessor::meterLevelsChanged, &m_notify,
                         [this, &processor, levels, alsoTell] {
                             this->*levels = processor.meterLevels();
                             alsoTell(processor);
                             if (!m_meterTimer->isActive())
                                 m_meterTimer->start();
                         });
    };
    const auto beat = [this](const QString &deck, QString (MusicDecks::*status)() const) {
        return [this, deck, status](const KestQtQuickAudioProcessor &processor) {
            const QString now = (m_features.music.get()->*status)();
            if (now == u"playing" || now == u"fadingIn")
                m_features.effects->updateEffectsBeat(processor.meterLevels(), processor.peakAmplitude(), deck);
        };
    };
    AudioRoutes &sound = *m_features.sound;
    follow(sound.karaoke(), &Equalizer::m_equalizerMeterLevels, [](const KestQtQuickAudioProcessor &) {});
    follow(sound.deckA(), &Equalizer::m_fillerDeckAEqualizerMeterLevels,
           beat(u"Deck A"_s, &MusicDecks::fillerDeckAStatus));
    follow(sound.deckB(), &Equalizer::m_fillerDeckBEqualizerMeterLevels,
           beat(u"Deck B"_s, &MusicDecks::fillerDeckBStatus));
}

QVariantList Equalizer::equalizerBandFrequencies() const
{
    return {31.5, 50, 80, 125, 200, 315, 500, 800, 1250, 2000, 3150, 5000, 8000, 12500, 16000};
}

void Equalizer::setEqualizerBandGain(int index, double gainDb)
{
    QVariantList &gains = settings.equalizerGains;
    if (index < 0 || index >= gains.size())
        return;
    const double gain = kest_settings_clamp_equalizer_gain(gainDb);
    QVariantList wanted = gains;
    if (settings.equalizerBandsLocked)
        wanted.fill(gain);
    else
        wanted[index] = gain;
    if (wanted == gains)
        return;
    gains = wanted;
    m_features.sound->karaoke().setEqualizerGains(gains);
    gainsChanged(u"Equalizer band %1 set to %2 dB"_s.arg(index + 1).arg(gain, 0, 'f', 1));
}

void Equalizer::resetEqualizer()
{
    settings.equalizerGains = flatGains();
    m_features.sound->applyAudioProcessorSettings();
    gainsChanged(u"Equalizer reset to flat"_s);
}

void Equalizer::gainsChanged(const QString &status)
{
    if (settings.equalizerProfilesPersist && !m_equalizerContextPath.isEmpty())
        m_equalizerSaveTimer->start();
    saveSoon();
    say(status);
    publishDerivedState();
}

void Equalizer::setEqualizerBandsLocked(bool value)
{
    change(settings.equalizerBandsLocked, value, &OperatorSignals::changed,
           value ? u"Equalizer bands locked"_s : u"Equalizer bands unlocked"_s);
}

bool Equalizer::mainEqualizerRouteEnabled() const
{
    return audible(settings.equalizerGains);
}

QVariantList &Equalizer::deckGains(bool deckB)
{
    return deckB ? settings.fillerDeckBEqualizerGains : settings.fillerDeckAEqualizerGains;
}

void Equalizer::setFillerDeckEqualizerBandGain(bool deckB, int index, double gainDb)
{
    QVariantList &gains = deckGains(deckB);
    const double gain = kest_settings_clamp_equalizer_gain(gainDb);
    if (index < 0 || index >= gains.size() || gains[index].toDouble() == gain)
        return;
    gains[index] = gain;
    deckGainsChanged(u"Deck %1 EQ band %2 set to %3 dB"_s.arg(deckLetter(deckB)).arg(index + 1).arg(gain, 0, 'f', 1));
}

void Equalizer::resetFillerDeckEqualizer(bool deckB)
{
    deckGains(deckB).fill(0.0);
    deckGainsChanged(u"Deck %1 EQ reset to flat"_s.arg(deckLetter(deckB)));
}

void Equalizer::deckGainsChanged(const QString &status)
{
    m_features.sound->applyDeckEqualizers();
    saveSoon();
    say(status);
    publishDerivedState();
}

bool Equalizer::fillerEqualizerRouteEnabled() const
{
    return audible(settings.fillerDeckAEqualizerGains) || audible(settings.fillerDeckBEqualizerGains);
}

void Equalizer::setEqualizerAppliesToFiller(bool)
{
    if (!m_appliesToFiller)
        return;
    leaveEqualizerContext();
    m_appliesToFiller = false;
    activateEqualizerContext();
    m_features.sound->applyAudioProcessorSettings();
    tell(u"Equalizer routed to singer playback"_s);
    saveSoon();
}

void Equalizer::setEqualizerProfilesPersist(bool value)
{
    change(settings.equalizerProfilesPersist, value, &OperatorSignals::changed);
}

void Equalizer::setEqualizerResetOnProfileChange(bool value)
{
    change(settings.equalizerResetOnProfileChange, value, &OperatorSignals::changed);
}

void Equalizer::saveCurrentEqualizerAsSingerDefault()
{
    tell(saveEqualizerPresetFile(singerDefaultEqualizerPath(), settings.equalizerGains, u"singerDefault"_s)
             ? u"Saved current EQ as the singer default"_s
             : u"Could not save the singer default EQ"_s);
}

void Equalizer::resetSingerDefaultEqualizer()
{
    tell(saveEqualizerPresetFile(singerDefaultEqualizerPath(), flatGains(), u"singerDefault"_s)
             ? u"Singer default EQ reset"_s
             : u"Could not reset the singer default EQ"_s);
}

void Equalizer::loadSingerDefaultEqualizer()
{
    const auto gains = loadEqualizerGainsFile(singerDefaultEqualizerPath());
    settings.equalizerGains = gains.value_or(flatGains());
    m_features.sound->applyAudioProcessorSettings();
    gainsChanged(gains ? u"Loaded singer default EQ"_s : u"No singer default EQ was saved; loaded flat EQ"_s);
}

void Equalizer::activateEqualizerContext()
{
    const std::optional<LoadedPerformance> live = event().loaded();
    const QString track = m_appliesToFiller ? m_features.music->currentTrackPath() : QString();
    QString path, kind;
    if (m_appliesToFiller && !track.isEmpty()) {
        path = fillerEqualizerPresetPath(track);
        kind = u"filler"_s;
    } else if (!m_appliesToFiller && live && live->singer.id > 0) {
        path = singerEqualizerPath(live->singer.id, live->singer.name);
        kind = u"singer"_s;
    }
    if (path == m_equalizerContextPath)
        return;
    flushPendingEqualizerSave();
    m_equalizerContextPath = path;
    m_equalizerContextKind = kind;

    std::optional<QVariantList> gains;
    if (settings.equalizerProfilesPersist && !path.isEmpty()) {
        gains = loadEqualizerGainsFile(path);
        if (!gains && kind == u"singer") // a restore gives the singer another id
            gains = loadEqualizerGainsFile(newestSingerEqualizerPath(live->singer.name));
        if (!gains && kind == u"singer")
            gains = loadEqualizerGainsFile(singerDefaultEqualizerPath());
    }
    if (gains)
        settings.equalizerGains = *gains;
    else if (settings.equalizerResetOnProfileChange)
        settings.equalizerGains = flatGains();
    m_features.sound->applyAudioProcessorSettings();
}

void Equalizer::leaveEqualizerContext()
{
    flushPendingEqualizerSave();
    m_equalizerContextPath.clear();
    m_equalizerContextKind.clear();
}

void Equalizer::flushPendingEqualizerSave()
{
    m_equalizerSaveTimer->stop();
    if (settings.equalizerProfilesPersist && !m_equalizerContextPath.isEmpty())
        saveEqualizerPresetFile(m_equalizerContextPath, settings.equalizerGains, m_equalizerContextKind);
}

} // namespace kest::qtquick
