#pragma once
#include "audience/AudienceRules.h"
#include "audience/AudienceScreens.h"
#include "base/Feature.h"

#include <QPointer>
#include <QString>
#include <QStringList>
#include <QUrl>
#include <QVariant>

#include <optional>

class QScreen;

namespace kest::qtquick {

/// What the room reads on the second screen.
class AudienceDisplay : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    /// A song is being sung, or paused: nothing else may cover it.
    bool audiencePerformanceActive() const;
    bool audienceVisible() const { return m_audienceVisible; }
    bool audienceFullscreen() const { return m_audienceFullscreen; }
    QStringList audienceScreenNames() const;
    int audienceScreenIndex() const { return settings.audienceScreenIndex; }
    void setAudienceScreenIndex(int value);
    int audienceScreenX() const { return screenOrigin().x(); }
    int audienceScreenY() const { return screenOrigin().y(); }
    QString audienceNowPlayingLine() const { return m_audienceNowPlayingLine; }
    QString audienceUpNextLine() const { return m_audienceUpNextLine; }
    bool audienceMarqueeEnabled() const { return settings.audienceMarqueeEnabled; }
    void setAudienceMarqueeEnabled(bool value);
    /// The running line, composed from the event; the text that can be set is kept but not shown.
    QString audienceMarqueeText() const;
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
    QUrl audienceBackgroundImageUrl() const;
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
    void refreshNowPlayingLine();
    /// The screens changed: the window stays on its own, or lets the operator's come forward when that is gone.
    void screenRemoved();
    /// A loose cable: the window goes back to the screen it had, unless the operator has found it another place.
    void screenAdded();

    /// What stays between nights.
    struct Settings
    {
        int audienceScreenIndex = 0;
        bool audienceMarqueeEnabled = true;
        QString audienceMarqueeText = u"Welcome to Kest"_s;
        int audienceMarqueeSpeed = kest_audience_default_value_36();
        QString audienceMarqueeDirection = coreText(kest_audience_default_marquee_direction());
        int audienceMarqueeSingerCount = 5;
        bool audienceMarqueeAtTop = false;
        QString audienceMarqueeBackgroundColor = u"#000000"_s;
        QString audienceMarqueeTextColor = u"#FFFFFF"_s;
        QStringList audienceTextFields = defaultMarqueeTexts(); ///< One entry a text card, as in the next six lists.
        QVariantList audienceTextFieldFontSizes = defaultTextFieldFontSizes();
        QVariantList audienceTextFieldXPositions = defaultTextFieldXPositions();
        QVariantList audienceTextFieldYPositions = defaultTextFieldYPositions();
        QStringList audienceTextColors = QStringList(5, u"#FFFFFF"_s);
        QStringList audienceTextBackgroundColors = QStringList(5, u"#000000"_s);
        QStringList audienceTextBorderColors = QStringList(5, u"#FFFFFF"_s);
        double audienceTextShadowStrength = kest_audience_default_text_shadow_strength();
        QString audienceBackgroundColor = u"#000000"_s;
        QString audienceBackgroundImagePath;
        QString audienceProgressBarColor = u"#FFFFFF"_s;
        int audienceProgressBarThickness = 4;
        QString audienceProgressBarPosition = coreText(kest_audience_default_progress_bar_position());
    } settings;

private:
    /// Sets a value, saves it, says so and tells the window; nothing when it had that value already.
    template <typename T>
    void set(T &setting, const T &value, const QString &status = {});
    void commit(const QString &status = {});
    void publishAudiencePresentation();

    void setColor(QString &color, const QString &value);
    void setCardColor(QStringList &colors, int index, const QString &value, const QString &status);
    void apply(const AudienceWindowChange &change);
    QPoint screenOrigin() const;
    void rememberScreen();

    bool m_audienceVisible = false;
    bool m_audienceFullscreen = false;
    QPointer<QScreen> m_screen; ///< The chosen one, to tell it from others when a screen is unplugged.
    QString m_screenName;
    struct LostScreen
    {
        QString name;
        bool fullscreen = false;
    };
    std::optional<LostScreen> m_lostScreen; ///< The chosen one while it is unplugged.
    QString m_audienceNowPlayingLine;
    QString m_audienceUpNextLine;
    LatestJob m_backgroundImageCheck;
    bool m_hasUnsavedMove = false; ///< A text card was dragged and not yet dropped.
};

} // namespace kest::qtquick
