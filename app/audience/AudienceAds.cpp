#include "audience/AudienceAds.h"

#include "audience/AudienceDisplay.h"
#include "playback/PlaybackRules.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

namespace {
constexpr qint64 outlookMilliseconds = 60'000;
}

void AudienceAds::start()
{
    auto *clock = new QTimer(&m_notify);
    QObject::connect(clock, &QTimer::timeout, &m_notify, [this] { audienceTick(); });
    QObject::connect(&m_notify, &OperatorSignals::playbackControlsChanged, &m_notify, [this] { audienceTick(); });
    clock->start(std::chrono::seconds(1));
    audienceTick();
}

void AudienceAds::setScheduledAudienceAds(const QVariantList &value)
{
    const QList<AdCard> cards = parseScheduledAdCards(value);
    if (cards == settings.schedule.cards)
        return;
    settings.schedule.cards = cards;
    say(u"Scheduled audience ads updated"_s);
    saveSoon();
    scheduleChanged();
    Q_EMIT m_notify.changed();
}

QString AudienceAds::scheduledAudienceAdsJson() const
{
    return QString::fromUtf8(scheduledAdsJsonBytes(settings.schedule.cards, true));
}

void AudienceAds::setScheduledAudienceAdsJson(const QString &value)
{
    const QJsonDocument document = QJsonDocument::fromJson(value.toUtf8());
    if (document.isArray()) {
        setScheduledAudienceAds(document.array().toVariantList());
        return;
    }
    tell(u"Scheduled ad JSON could not be parsed"_s);
}

void AudienceAds::setScheduledAudienceAdIntervalSeconds(int value)
{
    commitTiming(settings.schedule.intervalSeconds, clampScheduledAdIntervalSeconds(value),
                 u"Scheduled audience ad interval updated"_s);
}

void AudienceAds::setScheduledAudienceAdDurationSeconds(int value)
{
    commitTiming(settings.schedule.durationSeconds, clampScheduledAdDurationSeconds(value),
                 u"Scheduled audience ad length updated"_s);
}

void AudienceAds::commitTiming(int &setting, int value, const QString &status)
{
    if (setting == value)
        return;
    setting = value;
    say(status);
    saveSoon();
    scheduleChanged();
    Q_EMIT m_notify.changed();
}

QUrl AudienceAds::activeScheduledAudienceAdMediaUrl() const
{
    return m_shown.card.mediaPath.isEmpty() ? QUrl() : QUrl::fromLocalFile(m_shown.card.mediaPath);
}

void AudienceAds::reportAudienceAdError(const QString &message)
{
    if (event().isStopped())
        tell(playbackErrorText(message));
}

void AudienceAds::scheduleChanged()
{
    m_nextOutlookAt = 0;
    Q_EMIT m_notify.scheduledAudienceAdsChanged();
    audienceTick();
}

void AudienceAds::audienceTick()
{
    const QDateTime now = QDateTime::currentDateTime();
    const qint64 time = now.toMSecsSinceEpoch();
    // A clock that was set back must not leave the outlook standing.
    if (time >= m_nextOutlookAt || time < m_nextOutlookAt - outlookMilliseconds) {
        const QVariantList outlook = upcomingScheduledAdSlots(settings.schedule, now);
        m_nextOutlookAt = time + outlookMilliseconds;
        if (!outlook.isEmpty())
            m_nextOutlookAt = std::min(m_nextOutlookAt, outlook.first().toMap().value(u"timestamp"_s).toLongLong() + 1);
        if (outlook != m_upcomingAudienceAdSlots) {
            m_upcomingAudienceAdSlots = outlook;
            Q_EMIT m_notify.upcomingAudienceAdSlotsChanged();
        }
    }
    const ActiveAd shown =
        selectActiveScheduledAd(settings.schedule, m_features.audience->audiencePerformanceActive(), now);
    if (shown == m_shown)
        return;
    m_shown = shown;
    Q_EMIT m_notify.scheduledAudienceAdChanged();
    Q_EMIT m_notify.audienceMarqueeChanged();
}

} // namespace kest::qtquick
