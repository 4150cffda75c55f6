#pragma once
#include "base/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Lyrics timing and the colours the operator reads them in.
class LyricsDisplay : public Feature
{
public:
    using Feature::Feature;

    int lyricsSyncMilliseconds() const { return m_lyricsSyncMilliseconds; }
    void setLyricsSyncMilliseconds(int value);
    int lyricsSyncLimit() const { return kest_lyrics_sync_limit_ms(); }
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
    QString operatorLyricsBackgroundColor() const;
    QString operatorLyricsTextColor() const;

    void showLyrics();

    /// Every song begins in step.
    void resetForNewSong();

    /// What stays between nights.
    struct Settings
    {
        double lyricDisplayScale = 1;
        QString lyricDisplayColor = u"#FFFFFF"_s;
        QString operatorLyricsLightBackgroundColor = u"#E6E6E6"_s;
        QString operatorLyricsLightTextColor = u"#1A1A1A"_s;
        QString operatorLyricsDarkBackgroundColor = u"#1A1A1A"_s;
    } settings;

private:
    void setColor(QString &setting, const QString &value);
    bool lightCanvas() const;

    int m_lyricsSyncMilliseconds = 0;
};

} // namespace kest::qtquick
