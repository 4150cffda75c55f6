#include "playback/LyricsDisplay.h"

namespace kest::qtquick {

void LyricsDisplay::setLyricsSyncMilliseconds(int value)
{
    change(settings.lyricsSyncMilliseconds, value, &OperatorSignals::lyricsSyncChanged);
}

void LyricsDisplay::setLyricDisplayScale(double value)
{
    change(settings.lyricDisplayScale, value, &OperatorSignals::audiencePresentationChanged);
}

void LyricsDisplay::setLyricDisplayColor(const QString &value)
{
    change(settings.lyricDisplayColor, value, &OperatorSignals::audiencePresentationChanged);
}

void LyricsDisplay::setOperatorLyricsLightBackgroundColor(const QString &value)
{
    change(settings.operatorLyricsLightBackgroundColor, value, &OperatorSignals::changed);
}

void LyricsDisplay::setOperatorLyricsLightTextColor(const QString &value)
{
    change(settings.operatorLyricsLightTextColor, value, &OperatorSignals::changed);
}

void LyricsDisplay::setOperatorLyricsDarkBackgroundColor(const QString &value)
{
    change(settings.operatorLyricsDarkBackgroundColor, value, &OperatorSignals::changed);
}

void LyricsDisplay::showLyrics() {}

} // namespace kest::qtquick
