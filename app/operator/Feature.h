#pragma once
#include "operator/Features.h"
#include "operator/KestMediaWorkQueue.h"
#include "operator/OperatorSignals.h"

namespace kest::qtquick {

/// What every feature knows: its neighbours and the signals towards the window.
class Feature
{
public:
    Feature(Features &features, OperatorSignals &notify) : m_features(features), m_notify(notify) {}
    Feature(const Feature &) = delete;
    Feature &operator=(const Feature &) = delete;
    virtual ~Feature() = default;

    /// Called once, when all neighbours exist and the settings are read: timers, connections, first rows.
    virtual void start() {}
    /// Called once, while the application still runs: last words to disk and to peers.
    virtual void shutdown() {}

protected:
    /// Writes a setting, saves it soon and tells the window. False when it had that value already.
    template <typename T, typename Signal>
    bool change(T &setting, const T &value, Signal signal)
    {
        if (setting == value)
            return false;
        setting = value;
        saveSoon();
        Q_EMIT(m_notify.*signal)();
        return true;
    }

    /// Runs work on a background lane and hands its answer to apply on the GUI thread. Nothing is applied once the
    /// program shuts down. Work must not touch the feature; what it needs it carries by value.
    void inBackground(KestMediaWorkQueue::Work work, KestMediaWorkQueue::Completion apply,
                      KestMediaWorkQueue::Lane lane = KestMediaWorkQueue::General,
                      KestMediaWorkQueue::CancelFlag cancel = {});

    /// Sets the status line; it shows with the next signal.
    void say(const QString &status);
    void saveSoon();

    Features &m_features;
    OperatorSignals &m_notify;
};

} // namespace kest::qtquick
