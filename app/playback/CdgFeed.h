#pragma once
#include "base/Feature.h"
#include "playback/CdgRendering.h"

#include <QString>
#include <QStringList>

#include <map>

namespace kest::qtquick {

class KestCdgImageProvider;

/// The lyrics picture for the position of the song. A screen that the song clears keeps the picture before it.
class CdgFeed : public Feature
{
public:
    using Feature::Feature;

    /// Where the pictures go; the window's engine owns it.
    void setCdgImageProvider(KestCdgImageProvider *provider);
    /// The address of the picture on screen; empty while there is none.
    QString cdgFrameDataUrl() const { return m_cdgFrameDataUrl; }

    /// Loads the current song's lyrics when they are not the loaded ones.
    void prepareCdgRenderer();
    /// Lyrics that are still being read are asked for anew then. Their drive may hang, and Music waits behind them.
    void putOffLoading();
    /// Keeps these lyrics ready and lets go of all others: their drive may be gone by the time they are due.
    void preloadLyrics(QStringList paths);
    int preloadedLyrics() const { return int(m_ready.size()); }
    /// Draws the picture for a position; true when the windows got a new one.
    bool renderCdgFrame(double positionMilliseconds);
    /// The next call draws even where the position did not move.
    void redrawNext() { m_cdgFrameIndex = -1; }
    /// Draws again for the position on screen. That is what the room heard last, and the player is ahead of it.
    void redrawShownPosition() { renderCdgFrame(m_shownPosition); }

    /// What drawing cost since the song was loaded.
    struct Statistics
    {
        quint64 renders = 0;
        qint64 syncChanges = 0;
        double totalMilliseconds = 0, maxMilliseconds = 0;
        qint64 lastRenderAt = -1, gapTotal = 0, gapMax = 0;
    } statistics;

private:
    void adopt(CdgRenderer renderer, const QString &path);
    bool publishPicture();
    void measure(double milliseconds, bool wentBack);

    CdgRenderer m_cdgRenderer;
    QString m_cdgRendererPath;
    QString m_cdgRendererPendingPath;
    qint64 m_songSerial = 0; ///< Part of the address, so that no song shows the cached picture of another.
    LatestJob m_cdgLoad;
    std::map<QString, CdgRenderer> m_ready; ///< Also the lyrics shown last, whose song may come back.
    std::map<QString, LatestJob> m_preloads;
    double m_shownPosition = 0;
    int m_cdgFrameIndex = -1;
    quint64 m_cdgPublishedFrameSerial = ~0ULL;
    QString m_cdgFrameDataUrl;
    KestCdgImageProvider *m_cdgImageProvider = nullptr;
};

} // namespace kest::qtquick
