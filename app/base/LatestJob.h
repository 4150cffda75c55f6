#pragma once
#include "base/KestMediaWorkQueue.h"

namespace kest::qtquick {

/// For background work of which only the newest request counts. A job that was replaced or cancelled is asked to stop,
/// and neither its result nor its failure is delivered. GUI thread only.
class LatestJob
{
public:
    LatestJob() = default;
    LatestJob(const LatestJob &) = delete;
    LatestJob &operator=(const LatestJob &) = delete;
    ~LatestJob() { cancel(); }

    /// From the request until just before its result or failure is delivered.
    bool isRunning() const { return m_cancel != nullptr; }
    void cancel()
    {
        if (m_cancel)
            *std::exchange(m_cancel, nullptr) = true;
    }

private:
    friend class Feature;

    KestMediaWorkQueue::CancelFlag m_cancel;
};

} // namespace kest::qtquick
