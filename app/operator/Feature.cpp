#include "operator/Feature.h"

#include "operator/Feedback.h"
#include "settings/Settings.h"

namespace kest::qtquick {

void Feature::inBackground(KestMediaWorkQueue::Work work, KestMediaWorkQueue::Completion apply,
                           KestMediaWorkQueue::Lane lane, KestMediaWorkQueue::CancelFlag cancel)
{
    if (m_features.shuttingDown)
        return;
    ++m_features.mediaWorkInFlight;
    auto whenDone = [&features = m_features, apply = std::move(apply)](const QVariantMap &result) {
        --features.mediaWorkInFlight;
        if (!features.shuttingDown)
            apply(result);
    };
    m_features.workQueue->submit(std::move(work), std::move(whenDone), lane, std::move(cancel));
}

void Feature::say(const QString &status)
{
    m_features.feedback->say(status);
}

void Feature::saveSoon()
{
    m_features.settings->saveSoon();
}

} // namespace kest::qtquick
