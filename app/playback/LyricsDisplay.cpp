#include "playback/LyricsDisplay.h"

#include "appearance/Appearance.h"
#include "appearance/ColorRules.h"
#include "audience/AudienceDisplay.h"
#include "base/SessionTrace.h"
#include "desk/OperatorWindows.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

void LyricsDisplay::setLyricsSyncMilliseconds(int value)
{
    const int offset = std::clamp(value, -lyricsSyncLimit(), lyricsSyncLimit());
    if (m_features.currentSong->currentCdgPath().isEmpty() || offset == m_lyricsSyncMilliseconds)
        return;
    m_lyricsSyncMilliseconds = offset;
    CdgFeed &feed = *m_features.cdgFeed;
    const bool playing = event().isPlaying();
    writeSessionTrace(
        u"cdg.sync"_s,
        {{u"offsetMs"_s, offset}, {u"changes"_s, ++feed.statistics.syncChanges}, {u"playing"_s, playing}});
    feed.redrawNext();
    if (!playing)
        feed.redrawShownPosition();
    Q_EMIT m_notify.lyricsSyncChanged();
}

void LyricsDisplay::resetForNewSong()
{
    m_lyricsSyncMilliseconds = 0;
    m_features.cdgFeed->redrawNext();
    Q_EMIT m_notify.lyricsSyncChanged();
}

void LyricsDisplay::setLyricDisplayScale(double value)
{
    const double scale = kest_settings_clamp_lyric_display_scale(value);
    if (std::abs(scale - settings.lyricDisplayScale) < 0.0001)
        return;
    settings.lyricDisplayScale = scale;
    saveSoon();
    Q_EMIT m_notify.audiencePresentationChanged();
}

void LyricsDisplay::setLyricDisplayColor(const QString &value)
{
    change(settings.lyricDisplayColor, normalizeHexColor(value, settings.lyricDisplayColor),
           &OperatorSignals::audiencePresentationChanged);
}

/// A value that is no colour changes nothing.
void LyricsDisplay::setColor(QString &setting, const QString &value)
{
    change(setting, normalizeHexColor(value, setting), &OperatorSignals::changed);
}

void LyricsDisplay::setOperatorLyricsLightBackgroundColor(const QString &value)
{
    setColor(settings.operatorLyricsLightBackgroundColor, value);
}

void LyricsDisplay::setOperatorLyricsLightTextColor(const QString &value)
{
    setColor(settings.operatorLyricsLightTextColor, value);
}

void LyricsDisplay::setOperatorLyricsDarkBackgroundColor(const QString &value)
{
    setColor(settings.operatorLyricsDarkBackgroundColor, value);
}

bool LyricsDisplay::lightCanvas() const
{
    return QColor(m_features.appearance->canvasColor()).lightnessF() > 0.5f;
}

QString LyricsDisplay::operatorLyricsBackgroundColor() const
{
    return lightCanvas() ? settings.operatorLyricsLightBackgroundColor : settings.operatorLyricsDarkBackgroundColor;
}

QString LyricsDisplay::operatorLyricsTextColor() const
{
    return lightCanvas() ? settings.operatorLyricsLightTextColor : u"#FFFFFF"_s;
}

void LyricsDisplay::showLyrics()
{
    const OperatorWindows &windows = *m_features.windows;
    if (windows.equalizerVisible() || windows.remoteRequestsVisible())
        m_features.windows->showPanel(false, false, u"Playback lyrics visible"_s);
}

} // namespace kest::qtquick
