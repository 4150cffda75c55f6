#pragma once
#include "audience/AudienceRules.h"
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// What the room reads on the second screen.
class AudienceDisplay : public Feature
{
public:
    using Feature::Feature;

    bool audiencePerformanceActive() const { return m_audiencePerformanceActive; }
    bool audienceVisible() const { return m_audienceVisible; }
    bool audienceFullscreen() const { return m_audienceFullscreen; }
    QStringList audienceScreenNames() const { return m_audienceScreenNames; }
    int audienceScreenIndex() const { return settings.audienceScreenIndex; }
    void setAudienceScreenIndex(int value);
    int audienceScreenX() const { return m_audienceScreenX; }
    int audienceScreenY() const { return m_audienceScreenY; }
    QString audienceNowPlayingLine() const { return m_audienceNowPlayingLine; }
    QString audienceUpNextLine() const { return m_audienceUpNextLine; }
    bool audienceMarqueeEnabled() const { return settings.audienceMarqueeEnabled; }
    void setAudienceMarqueeEnabled(bool value);
    QString audienceMarqueeText() const { return settings.audienceMarqueeText; }
    void setAudienceMarqueeText(const QString &value);
    int audienceMarqueeSpeed() const { return settings.audienceMarqueeSpeed; }
    void setAudienceMarqueeSpeed(int value);
    QString audienceMarqueeDirection() const { return settings.audienceMarqueeDirection; }
    void setAudienceMarqueeDirection(const QString &value);
    int audienceMarqueeSingerCount() const { return settings.audienceMarqueeSingerCount; }
    void setAudienceMarqueeSingerCount(int value);
    bool audienceMarqueeAtTop() const { return settings.audienceMarqueeAtTop; }
    void setAudienceMarqueeAtTop(bool value);
    QString audienceMarqueeBackgroundColor() const { return settings.audienceMarqueeBackgroundColor; }
    void setAudienceMarqueeBackgroundColor(const QString &value);
    QString audienceMarqueeTextColor() const { return settings.audienceMarqueeTextColor; }
    void setAudienceMarqueeTextColor(const QString &value);
    QStringList audienceTextFields() const { return settings.audienceTextFields; }
    QVariantList audienceTextFieldFontSizes() const { return settings.audienceTextFieldFontSizes; }
    QVariantList audienceTextFieldXPositions() const { return settings.audienceTextFieldXPositions; }
    QVariantList audienceTextFieldYPositions() const { return settings.audienceTextFieldYPositions; }
    QStringList audienceTextColors() const { return settings.audienceTextColors; }
    QStringList audienceTextBackgroundColors() const { return settings.audienceTextBackgroundColors; }
    QStringList audienceTextBorderColors() const { return settings.audienceTextBorderColors; }
    double audienceTextShadowStrength() const { return settings.audienceTextShadowStrength; }
    void setAudienceTextShadowStrength(double value);
    QString audienceBackgroundColor() const { return settings.audienceBackgroundColor; }
    void setAudienceBackgroundColor(const QString &value);
    QString audienceBackgroundImagePath() const { return settings.audienceBackgroundImagePath; }
    QUrl audienceBackgroundImageUrl() const { return m_audienceBackgroundImageUrl; }
    QString audienceProgressBarColor() const { return settings.audienceProgressBarColor; }
    void setAudienceProgressBarColor(const QString &value);
    int audienceProgressBarThickness() const { return settings.audienceProgressBarThickness; }
    void setAudienceProgressBarThickness(int value);
    QString audienceProgressBarPosition() const { return settings.audienceProgressBarPosition; }
    void setAudienceProgressBarPosition(const QString &value);

    void showAudience();
    void hideAudience();
    void toggleAudience();
    void toggleAudienceFullscreen();
    void setAudienceTextField(int index, const QString &text);
    void setAudienceTextFieldFontSize(int index, double value);
    void setAudienceTextFieldPosition(int index, double x, double y, bool persist);
    void resetAudienceTextFieldPosition(int index);
    void setAudienceTextFieldColor(int index, const QString &value);
    void setAudienceTextFieldBackgroundColor(int index, const QString &value);
    void setAudienceTextFieldBorderColor(int index, const QString &value);
    void setAudienceBackgroundImage(const QString &path);
    void clearAudienceBackgroundImage();
    void cycleAudienceDisplay();
    void resetAudienceSettings();

    void refreshUpNextLine();

    void screenRemoved();

    void refreshNowPlayingLine();

    /// What stays between nights.
    struct Settings
    {
        int audienceScreenIndex = 0;
        bool audienceMarqueeEnabled = true;
        QString audienceMarqueeText = QStringLiteral("Welcome to Kest");
        int audienceMarqueeSpeed = 36;
        QString audienceMarqueeDirection = QStringLiteral("rightToLeft");
        int audienceMarqueeSingerCount = 5;
        bool audienceMarqueeAtTop = false;
        QString audienceMarqueeBackgroundColor = QStringLiteral("#000000");
        QString audienceMarqueeTextColor = QStringLiteral("#FFFFFF");
        QStringList audienceTextFields = defaultMarqueeTexts(); ///< One entry a text card, as in the next six lists.
        QVariantList audienceTextFieldFontSizes = defaultTextFieldFontSizes();
        QVariantList audienceTextFieldXPositions = defaultTextFieldXPositions();
        QVariantList audienceTextFieldYPositions = defaultTextFieldYPositions();
        QStringList audienceTextColors = QStringList(5, QStringLiteral("#FFFFFF"));
        QStringList audienceTextBackgroundColors = QStringList(5, QStringLiteral("#000000"));
        QStringList audienceTextBorderColors = QStringList(5, QStringLiteral("#FFFFFF"));
        double audienceTextShadowStrength = 0.72;
        QString audienceBackgroundColor = QStringLiteral("#000000");
        QString audienceBackgroundImagePath;
        QString audienceProgressBarColor = QStringLiteral("#FFFFFF");
        int audienceProgressBarThickness = 4;
        QString audienceProgressBarPosition = QStringLiteral("top");
    } settings;

private:
    bool m_audiencePerformanceActive = false;
    bool m_audienceVisible = false;
    bool m_audienceFullscreen = false;
    QStringList m_audienceScreenNames;
    int m_audienceScreenX = 0;
    int m_audienceScreenY = 0;
    QString m_audienceNowPlayingLine;
    QString m_audienceUpNextLine;
    QUrl m_audienceBackgroundImageUrl;
};

} // namespace kest::qtquick
