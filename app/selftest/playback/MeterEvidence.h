#pragma once
#include "selftest/playback/DeckWatch.h"

#include <QColor>
#include <QImage>
#include <QJsonObject>

#include <optional>

namespace kest::qtquick {

class OperatorView;

/// A deck's spectrum moves while it is shown, and costs nothing while it is hidden.
struct SpectralEvidence
{
    enum Phase { NotBegun, AskedToShow, AskedToHide, Done } phase = NotBegun;
    double shownPeak = 0;
    quint64 renderedFramesAtHide = 0;
    bool shownOutput = false;
    bool hiddenStillHasPcmPeak = false;
};

/// A volume meter's bar moves, and is really on screen.
struct MeterEvidence
{
    double spectralPeak = 0;
    double pcmPeak = 0;
    double displayedPeak = 0;
    std::optional<double> minBarHeight;
    double maxBarHeight = 0;
    double picturedBarHeight = 0;
    int samples = 0;
    int coloredPixels = 0;
    QString screenshot;

    bool showsOutput() const;
};

QString meterName(WatchedDeck deck);
QString meterPicturePath(const QString &reportPath, WatchedDeck deck);
/// The pixels of about that colour inside a bar, without its rounded rim. The scale is pixels to one unit of the bar.
int countBarPixels(const QImage &picture, const QRectF &bar, double scale, const QColor &expected);

/// Gathers the evidence of all three decks while they play.
class MeterWatch
{
public:
    MeterWatch(KestQtQuickOperatorState &show, const DeckWatch &decks, OperatorView &view, const QString &reportPath);

    void sample();

    void addChecks(QJsonObject &checks, bool realSong) const;
    void addEvidence(QJsonObject &report) const;

private:
    void stepSpectrum(WatchedDeck deck, double level);
    void showSpectrum(WatchedDeck deck);
    void hideSpectrum(WatchedDeck deck);
    bool sampleVolumeMeter(WatchedDeck deck, double spectralLevel, bool mayTakePicture);
    void pictureBar(WatchedDeck deck, const QQuickItem &meter, const QQuickItem &bar);

    KestQtQuickOperatorState &m_show;
    const DeckWatch &m_decks;
    OperatorView &m_view;
    const QString m_reportPath;
    const bool m_skipMusicVisuals;
    PerWatchedDeck<SpectralEvidence> m_spectral;
    PerWatchedDeck<MeterEvidence> m_meters;
};

} // namespace kest::qtquick
