#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Lyrics timing and the colours the operator reads them in.
class LyricsDisplay : public Feature
{
public:
    using Feature::Feature;

    int lyricsSyncMilliseconds() const { return settings.lyricsSyncMilliseconds; }
    void setLyricsSyncMilliseconds(int value);
    int lyricsSyncLimit() const { return 5000; }
    int lyricsSyncStep() const { return 50; }
    double lyricDisplayScale() const { return settings.lyricDisplayScale; }
    void setLyricDisplayScale(double value);
    QString lyricDisplayColor() const { return settings.lyricDisplayColor; }
    void setLyricDisplayColor(const QString &value);
    QString operatorLyricsLightBackgroundColor() const { return settings.operatorLyricsLightBackgroundColor; }
    void setOperatorLyricsLightBackgroundColor(const QString &value);
    QString operatorLyricsLightTextColor() const { return settings.operatorLyricsLightTextColor; }
    void setOperatorLyricsLightTextColor(const QString &value);
    QString operatorLyricsDarkBackgroundColor() const { return settings.operatorLyricsDarkBackgroundColor; }
    void setOperatorLyricsDarkBackgroundColor(const QString &value);
    QString operatorLyricsBackgroundColor() const { return m_operatorLyricsBackgroundColor; }
    QString operatorLyricsTextColor() const { return m_operatorLyricsTextColor; }

    void showLyrics();

    /// What stays between nights.
    struct Settings
    {
        int lyricsSyncMilliseconds = 0;
        double lyricDisplayScale = 0;
        QString lyricDisplayColor;
        QString operatorLyricsLightBackgroundColor;
        QString operatorLyricsLightTextColor;
        QString operatorLyricsDarkBackgroundColor;
    } settings;

private:
    QString m_operatorLyricsBackgroundColor;
    QString m_operatorLyricsTextColor;
};

} // namespace kest::qtquick
