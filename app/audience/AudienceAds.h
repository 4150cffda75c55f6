#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// Ad cards shown to the room on a schedule.
class AudienceAds : public Feature
{
public:
    using Feature::Feature;

    QVariantList upcomingAudienceAdSlots() const { return m_upcomingAudienceAdSlots; }
    QVariantList scheduledAudienceAds() const { return settings.scheduledAudienceAds; }
    void setScheduledAudienceAds(const QVariantList &value);
    QString scheduledAudienceAdsJson() const { return settings.scheduledAudienceAdsJson; }
    void setScheduledAudienceAdsJson(const QString &value);
    int scheduledAudienceAdIntervalSeconds() const { return settings.scheduledAudienceAdIntervalSeconds; }
    void setScheduledAudienceAdIntervalSeconds(int value);
    int scheduledAudienceAdDurationSeconds() const { return settings.scheduledAudienceAdDurationSeconds; }
    void setScheduledAudienceAdDurationSeconds(int value);
    bool activeScheduledAudienceAd() const { return m_activeScheduledAudienceAd; }
    QString activeScheduledAudienceAdTitle() const { return m_activeScheduledAudienceAdTitle; }
    QString activeScheduledAudienceAdPlacement() const { return m_activeScheduledAudienceAdPlacement; }
    QString activeScheduledAudienceAdMediaType() const { return m_activeScheduledAudienceAdMediaType; }
    QString activeScheduledAudienceAdText() const { return m_activeScheduledAudienceAdText; }
    QString activeScheduledAudienceAdMediaPath() const { return m_activeScheduledAudienceAdMediaPath; }
    QUrl activeScheduledAudienceAdMediaUrl() const { return m_activeScheduledAudienceAdMediaUrl; }

    /// What stays between nights.
    struct Settings
    {
        QVariantList scheduledAudienceAds;
        QString scheduledAudienceAdsJson;
        int scheduledAudienceAdIntervalSeconds = 120;
        int scheduledAudienceAdDurationSeconds = 20;
    } settings;

private:
    QVariantList m_upcomingAudienceAdSlots;
    bool m_activeScheduledAudienceAd = false;
    QString m_activeScheduledAudienceAdTitle;
    QString m_activeScheduledAudienceAdPlacement = QStringLiteral("fullscreen");
    QString m_activeScheduledAudienceAdMediaType = QStringLiteral("text");
    QString m_activeScheduledAudienceAdText;
    QString m_activeScheduledAudienceAdMediaPath;
    QUrl m_activeScheduledAudienceAdMediaUrl;
};

} // namespace kest::qtquick
