#pragma once
#include "audience/AdCards.h"
#include "base/Feature.h"

#include <QString>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// Ad cards shown to the room on a schedule.
class AudienceAds : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    QVariantList scheduledAudienceAds() const { return scheduledAdCardsVariantList(settings.schedule.cards); }
    void setScheduledAudienceAds(const QVariantList &value);
    QString scheduledAudienceAdsJson() const;
    void setScheduledAudienceAdsJson(const QString &value);
    int scheduledAudienceAdIntervalSeconds() const { return settings.schedule.intervalSeconds; }
    void setScheduledAudienceAdIntervalSeconds(int value);
    int scheduledAudienceAdDurationSeconds() const { return settings.schedule.durationSeconds; }
    void setScheduledAudienceAdDurationSeconds(int value);

    QVariantList upcomingAudienceAdSlots() const { return m_upcomingAudienceAdSlots; }
    bool activeScheduledAudienceAd() const { return m_shown.active; }
    QString activeScheduledAudienceAdTitle() const { return m_shown.card.title; }
    QString activeScheduledAudienceAdPlacement() const { return m_shown.card.placement; }
    QString activeScheduledAudienceAdMediaType() const { return m_shown.card.mediaType; }
    QString activeScheduledAudienceAdText() const { return m_shown.card.text; }
    QString activeScheduledAudienceAdMediaPath() const { return m_shown.card.mediaPath; }
    QUrl activeScheduledAudienceAdMediaUrl() const;

    /// Brings screen and outlook up to the clock; whoever changes the schedule from outside calls it.
    void scheduleChanged();

    /// The clip on air cannot be played. That is no fault of the loaded song, and nothing to say during one.
    void reportAudienceAdError(const QString &message);

    /// What stays between nights.
    struct Settings
    {
        AdSchedule schedule;
    } settings;

private:
    void audienceTick();
    void commitTiming(int &setting, int value, const QString &status);

    ActiveAd m_shown;
    QVariantList m_upcomingAudienceAdSlots;
    qint64 m_nextOutlookAt = 0; ///< Milliseconds since 1970.
};

} // namespace kest::qtquick
