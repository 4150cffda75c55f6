#include "audience/AudienceAds.h"

namespace kest::qtquick {

void AudienceAds::setScheduledAudienceAds(const QVariantList &value)
{
    change(settings.scheduledAudienceAds, value, &OperatorSignals::scheduledAudienceAdsChanged);
}

void AudienceAds::setScheduledAudienceAdsJson(const QString &value)
{
    change(settings.scheduledAudienceAdsJson, value, &OperatorSignals::scheduledAudienceAdsChanged);
}

void AudienceAds::setScheduledAudienceAdIntervalSeconds(int value)
{
    change(settings.scheduledAudienceAdIntervalSeconds, value, &OperatorSignals::scheduledAudienceAdsChanged);
}

void AudienceAds::setScheduledAudienceAdDurationSeconds(int value)
{
    change(settings.scheduledAudienceAdDurationSeconds, value, &OperatorSignals::scheduledAudienceAdsChanged);
}

} // namespace kest::qtquick
