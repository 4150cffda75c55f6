#include "selftest/playback/MeterEvidence.h"

#include "desk/OperatorWindows.h"
#include "music/MusicDecks.h"
#include "operator/KestQtQuickOperatorState.h"
#include "selftest/playback/OperatorView.h"
#include "sound/KestQtQuickAudioProcessor.h"

#include <QQuickItem>
#include <QQuickWindow>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double silence = 0.001;
constexpr double lowestVisibleBar = 3;

QColor blend(const QColor &front, double opacity, const QColor &back)
{
    const auto mix = [opacity](int a, int b) { return qRound(a * opacity + b * (1 - opacity)); };
    return {mix(front.red(), back.red()), mix(front.green(), back.green()), mix(front.blue(), back.blue())};
}

QJsonObject toJson(const MeterEvidence &meter)
{
    return {{"spectralPeak", meter.spectralPeak},   {"pcmPeak", meter.pcmPeak},
            {"displayedPeak", meter.displayedPeak}, {"minBarHeight", meter.minBarHeight.value_or(0)},
            {"maxBarHeight", meter.maxBarHeight},   {"samples", meter.samples},
            {"coloredPixels", meter.coloredPixels}, {"screenshot", meter.screenshot}};
}

QJsonObject toJson(const SpectralEvidence &spectrum)
{
    return {{"phase", int(spectrum.phase)},
            {"shownPeak", spectrum.shownPeak},
            {"shownOutput", spectrum.shownOutput},
            {"hiddenStillHasPcmPeak", spectrum.hiddenStillHasPcmPeak}};
}

} // namespace

bool MeterEvidence::showsOutput() const
{
    return pcmPeak > silence && maxBarHeight > lowestVisibleBar &&
           maxBarHeight - minBarHeight.value_or(maxBarHeight) > 1 && coloredPixels >= 8;
}

QString meterName(WatchedDeck deck)
{
    static const PerWatchedDeck<QString> names{
        {u"singerVolumeMeter"_s, u"fillerCardVolumeA"_s, u"fillerCardVolumeB"_s}};
    return names[deck];
}

QString meterPicturePath(const QString &reportPath, WatchedDeck deck)
{
    return reportPath + u'.' + meterName(deck) + u".png"_s;
}

int countBarPixels(const QImage &picture, const QRectF &bar, double scale, const QColor &expected)
{
    constexpr int tolerance = 18;
    const QRectF inner = bar.adjusted(3, 1, -3, -1);
    int count = 0;
    for (int y = qCeil(inner.top() * scale); y < qFloor(inner.bottom() * scale); ++y) {
        for (int x = qCeil(inner.left() * scale); x < qFloor(inner.right() * scale); ++x) {
            if (!picture.valid(x, y))
                continue;
            const QColor seen = picture.pixelColor(x, y);
            count += std::abs(seen.red() - expected.red()) < tolerance &&
                     std::abs(seen.green() - expected.green()) < tolerance &&
                     std::abs(seen.blue() - expected.blue()) < tolerance;
        }
    }
    return count;
}

MeterWatch::MeterWatch(KestQtQuickOperatorState &show, const DeckWatch &decks, OperatorView &view,
                       const QString &reportPath)
    : m_show(show)
    , m_decks(decks)
    , m_view(view)
    , m_reportPath(reportPath)
    , m_skipMusicVisuals(qEnvironmentVariableIsSet("KEST_MEDIA_SMOKE_SKIP_FILLER_METER_VISUALS"))
{}

void MeterWatch::sample()
{
    PerWatchedDeck<double> levels; // as they are before a spectrum is hidden
    for (const WatchedDeck deck : watchedDecks)
        levels[deck] = m_decks.spectralLevel(deck);
    const auto unfinished = std::ranges::find_if(watchedDecks, [this](WatchedDeck deck) {
        return m_decks.isPlaying(deck) && m_spectral[deck].phase != SpectralEvidence::Done;
    });
    if (unfinished != watchedDecks.end())
        stepSpectrum(*unfinished, levels[*unfinished]);

    // Two pictures in a row would hold the lyrics up for nearly as long as they may stand still.
    bool pictured = false;
    for (const WatchedDeck deck : watchedDecks)
        pictured |= sampleVolumeMeter(deck, levels[deck], !pictured);
}

// --- Spectra ---------------------------------------------------------------------------------------------------------

void MeterWatch::stepSpectrum(WatchedDeck deck, double level)
{
    SpectralEvidence &evidence = m_spectral[deck];
    const KestQtQuickAudioProcessor &processor = m_decks.processor(deck);
    const QVariant enabled = processor.bufferSnapshot().value(u"spectralMeterEnabled"_s);
    switch (evidence.phase) {
    case SpectralEvidence::NotBegun:
        showSpectrum(deck);
        evidence.phase = SpectralEvidence::AskedToShow;
        break;
    case SpectralEvidence::AskedToShow:
        if (!enabled.toBool() || level <= silence)
            break;
        evidence.shownOutput = true;
        evidence.shownPeak = level;
        evidence.renderedFramesAtHide = processor.renderedFrames();
        hideSpectrum(deck);
        evidence.phase = SpectralEvidence::AskedToHide;
        break;
    case SpectralEvidence::AskedToHide:
        evidence.hiddenStillHasPcmPeak = enabled.isValid() && !enabled.toBool() && level <= silence &&
                                         processor.peakAmplitude() > silence &&
                                         processor.renderedFrames() > evidence.renderedFramesAtHide;
        if (evidence.hiddenStillHasPcmPeak)
            evidence.phase = SpectralEvidence::Done;
        break;
    case SpectralEvidence::Done:
        break;
    }
}

void MeterWatch::showSpectrum(WatchedDeck deck)
{
    if (deck == WatchedDeck::Karaoke)
        return m_show.windows->showEqualizer();
    m_show.music->setFillerDeckAEqualizerVisible(deck == WatchedDeck::MusicA);
    m_show.music->setFillerDeckBEqualizerVisible(deck == WatchedDeck::MusicB);
    m_show.music->setShowFillerDeckEqualizer(true);
}

void MeterWatch::hideSpectrum(WatchedDeck deck)
{
    if (deck != WatchedDeck::Karaoke)
        return m_show.music->setShowFillerDeckEqualizer(false);
    m_show.windows->toggleKaraokePanelMode(); // to the requests
    m_show.windows->toggleKaraokePanelMode(); // and on to the lyrics
}

// --- Volume meters ---------------------------------------------------------------------------------------------------

/// True when it took a picture.
bool MeterWatch::sampleVolumeMeter(WatchedDeck deck, double spectralLevel, bool mayTakePicture)
{
    const QQuickItem *meter = m_view.shownItem(meterName(deck), 10);
    const QQuickItem *bar = meter ? meter->findChild<QQuickItem *>(u"liveLevelBar"_s) : nullptr;
    if (!bar || !meter->property("active").toBool())
        return false;
    MeterEvidence &evidence = m_meters[deck];
    const double height = bar->height();
    ++evidence.samples;
    evidence.spectralPeak = std::max(evidence.spectralPeak, spectralLevel);
    evidence.pcmPeak = std::max(evidence.pcmPeak, meter->property("signalPeak").toDouble());
    evidence.displayedPeak = std::max(evidence.displayedPeak, meter->property("displayedLevel").toDouble());
    evidence.minBarHeight = std::min(evidence.minBarHeight.value_or(height), height);
    evidence.maxBarHeight = std::max(evidence.maxBarHeight, height);
    if (!mayTakePicture || height <= std::max(lowestVisibleBar, evidence.picturedBarHeight))
        return false;
    evidence.picturedBarHeight = height;
    pictureBar(deck, *meter, *bar);
    return true;
}

void MeterWatch::pictureBar(WatchedDeck deck, const QQuickItem &meter, const QQuickItem &bar)
{
    const QString path = meterPicturePath(m_reportPath, deck);
    const QImage picture = m_view.takePicture(path);
    if (picture.isNull())
        return;
    const QColor expected =
        blend(bar.property("color").value<QColor>(), bar.opacity(), meter.property("color").value<QColor>());
    const int pixels = countBarPixels(picture, bar.mapRectToScene(bar.boundingRect()),
                                      double(picture.width()) / m_view.window()->width(), expected);
    MeterEvidence &evidence = m_meters[deck];
    evidence.coloredPixels = std::max(evidence.coloredPixels, pixels);
    evidence.screenshot = path;
}

// --- The verdict -----------------------------------------------------------------------------------------------------

void MeterWatch::addChecks(QJsonObject &checks, bool realSong) const
{
    checks["liveEqualizerMeters"] = m_spectral[WatchedDeck::Karaoke].shownOutput;
    for (const WatchedDeck deck : watchedDecks) {
        const bool rendered = m_decks.buffers(deck) > 0 && m_decks.processor(deck).renderedFrames() != 0;
        const bool waived = deck != WatchedDeck::Karaoke && (realSong || (m_skipMusicVisuals && rendered));
        const SpectralEvidence &spectrum = m_spectral[deck];
        checks[meterName(deck) + u"VisibleOutput"_s] = waived || m_meters[deck].showsOutput();
        checks[meterName(deck) + u"SpectralVisibility"_s] =
            waived || (spectrum.shownOutput && spectrum.hiddenStillHasPcmPeak);
    }
}

void MeterWatch::addEvidence(QJsonObject &report) const
{
    QJsonObject meters, spectra;
    for (const WatchedDeck deck : watchedDecks) {
        meters[meterName(deck)] = toJson(m_meters[deck]);
        spectra[meterName(deck)] = toJson(m_spectral[deck]);
    }
    report["volumeMeterEvidence"] = meters;
    report["spectralVisibilityEvidence"] = spectra;
    report["headlessFillerMeterVisualsSkipped"] = m_skipMusicVisuals;
}

} // namespace kest::qtquick
