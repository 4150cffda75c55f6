#include "audience/AudienceDisplay.h"

#include "settings/Settings.h"

namespace kest::qtquick {

void AudienceDisplay::setAudienceScreenIndex(int value)
{
    change(settings.audienceScreenIndex, value, &OperatorSignals::changed);
}

void AudienceDisplay::setAudienceMarqueeEnabled(bool value)
{
    change(settings.audienceMarqueeEnabled, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeText(const QString &value)
{
    change(settings.audienceMarqueeText, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeSpeed(int value)
{
    change(settings.audienceMarqueeSpeed, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeDirection(const QString &value)
{
    change(settings.audienceMarqueeDirection, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeSingerCount(int value)
{
    change(settings.audienceMarqueeSingerCount, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeAtTop(bool value)
{
    change(settings.audienceMarqueeAtTop, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeBackgroundColor(const QString &value)
{
    change(settings.audienceMarqueeBackgroundColor, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceMarqueeTextColor(const QString &value)
{
    change(settings.audienceMarqueeTextColor, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceTextShadowStrength(double value)
{
    change(settings.audienceTextShadowStrength, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceBackgroundColor(const QString &value)
{
    change(settings.audienceBackgroundColor, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceProgressBarColor(const QString &value)
{
    change(settings.audienceProgressBarColor, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceProgressBarThickness(int value)
{
    change(settings.audienceProgressBarThickness, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::setAudienceProgressBarPosition(const QString &value)
{
    change(settings.audienceProgressBarPosition, value, &OperatorSignals::audiencePresentationChanged);
}

void AudienceDisplay::showAudience() {}

void AudienceDisplay::hideAudience() {}

void AudienceDisplay::toggleAudience() {}

void AudienceDisplay::toggleAudienceFullscreen() {}

void AudienceDisplay::setAudienceTextField(int, const QString &) {}

void AudienceDisplay::setAudienceTextFieldFontSize(int index, double value)
{
    if (!setTextFieldFontSizeAt(settings.audienceTextFieldFontSizes, index, value))
        return;
    say(QStringLiteral("Audience message size updated"));
    saveSoon();
    Q_EMIT m_notify.audiencePresentationChanged();
}

void AudienceDisplay::setAudienceTextFieldPosition(int index, double x, double y, bool persist)
{
    if (!setTextFieldPositionAt(settings.audienceTextFieldXPositions, settings.audienceTextFieldYPositions, index, x,
                                y))
        return;
    if (persist) {
        say(QStringLiteral("Audience message position updated"));
        saveSoon();
    }
    Q_EMIT m_notify.audiencePresentationChanged();
}

void AudienceDisplay::resetAudienceTextFieldPosition(int index)
{
    if (!resetTextFieldPositionAt(settings.audienceTextFieldXPositions, settings.audienceTextFieldYPositions, index))
        return;
    say(QStringLiteral("Audience message position reset"));
    m_features.settings->saveSettings();
    Q_EMIT m_notify.audiencePresentationChanged();
}

void AudienceDisplay::setAudienceTextFieldColor(int, const QString &) {}

void AudienceDisplay::setAudienceTextFieldBackgroundColor(int, const QString &) {}

void AudienceDisplay::setAudienceTextFieldBorderColor(int, const QString &) {}

void AudienceDisplay::setAudienceBackgroundImage(const QString &) {}

void AudienceDisplay::clearAudienceBackgroundImage() {}

void AudienceDisplay::cycleAudienceDisplay() {}

void AudienceDisplay::resetAudienceSettings() {}

void AudienceDisplay::refreshUpNextLine() {}

void AudienceDisplay::screenRemoved() {}

void AudienceDisplay::refreshNowPlayingLine() {}

} // namespace kest::qtquick
