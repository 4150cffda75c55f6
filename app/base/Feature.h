#pragma once
#include "base/EventReader.h"
#include "base/Features.h"
#include "base/KestMediaWorkQueue.h"
#include "base/LatestJob.h"
#include "base/Literals.h"
#include "base/OperatorSignals.h"

#include <optional>

namespace kest::qtquick {

/// What every feature knows: its neighbours, the event and the signals towards the window. GUI thread only.
class Feature
{
public:
    Feature(Features &features, OperatorSignals &notify);
    Feature(const Feature &) = delete;
    Feature &operator=(const Feature &) = delete;
    virtual ~Feature() = default;

    /// Called once, when all neighbours exist and the settings are read: timers, connections, first rows. A neighbour
    /// may not have started yet.
    virtual void start() {}
    /// Called once, while the application still runs: last words to disk and to peers.
    virtual void shutdown() {}

protected:
    using Lane = KestMediaWorkQueue::Lane;
    /// Hears why a job has no result: its lane was full, it was cancelled, or it threw.
    using JobFailed = std::function<void(const QString &why)>;

    /// The live event. Ask anew each time: a restore replaces it.
    EventReader event() const { return EventReader(m_features.core.get()); }

    /// Sets the status line and tells the window.
    void tell(const QString &status);
    /// Sets the status line only, for an operation that announces later.
    void say(const QString &status);

    /// For the diagnostics table: how long something took, and that a row of it has changed.
    void recordTiming(const QString &name, double milliseconds, const QString &detail);
    void refreshDiagnostics();

    /// Has the desktop show files or a folder of this computer, and then says `opened`, or that nothing opened.
    void showFiles(const QStringList &paths, const QString &opened);
    void openFolder(const QString &folder, const QString &opened);

    /// Saves the settings a moment later, with what else changes until then.
    void saveSoon();

    /// Every edit of the event ends here: rebuilds what the window shows, has the night saved, and tells the window.
    void refreshPublishedState();
    /// The part of it that an edit of the rotation or a queue touches; announces nothing.
    void refreshRotation();
    /// Announces playback, equalizer and status values where they changed. Cheap enough for every step of a fade.
    void publishDerivedState();

    /// Writes a setting, saves it soon, says so and tells the window. False when it had that value already.
    template <typename T, typename Signal>
    bool change(T &setting, const T &value, Signal signal, const QString &status = {})
    {
        if (!store(setting, value, status))
            return false;
        Q_EMIT(m_notify.*signal)();
        return true;
    }
    /// The same for a value that publishDerivedState announces.
    template <typename T>
    bool changeControl(T &setting, const T &value, const QString &status = {})
    {
        if (!store(setting, value, status))
            return false;
        publishDerivedState();
        return true;
    }

    /// Runs `work` on a background lane, then either `apply` or `failed` on the GUI thread: never within this call, and
    /// never once the program shuts down. Work must not touch a feature; what it needs it carries by value. It may take
    /// a `const std::atomic_bool &`, which turns true when it should stop.
    template <typename T, typename Work>
    void inBackground(Work work, std::function<void(T)> apply, JobFailed failed, Lane lane = Lane::General)
    {
        runJob<T>(nullptr, std::move(work), std::move(apply), std::move(failed), lane);
    }
    /// The same, in place of the job that `latest` stands for.
    template <typename T, typename Work>
    void inBackground(LatestJob &latest, Work work, std::function<void(T)> apply, JobFailed failed,
                      Lane lane = Lane::General)
    {
        runJob<T>(&latest, std::move(work), std::move(apply), std::move(failed), lane);
    }

    Features &m_features;
    OperatorSignals &m_notify;

private:
    template <typename T>
    bool store(T &setting, const T &value, const QString &status)
    {
        Q_ASSERT(onGuiThread());
        if (setting == value)
            return false;
        if (!status.isEmpty())
            say(status);
        setting = value;
        saveSoon();
        return true;
    }
    template <typename T, typename Work>
    void runJob(LatestJob *latest, Work work, std::function<void(T)> apply, JobFailed failed, Lane lane)
    {
        const auto result = std::make_shared<std::optional<T>>();
        submitJob(
            latest,
            [work = std::move(work), result]([[maybe_unused]] const std::atomic_bool &cancelled) mutable {
                if constexpr (std::is_invocable_v<Work &, const std::atomic_bool &>)
                    result->emplace(work(cancelled));
                else
                    result->emplace(work());
            },
            [apply = std::move(apply), result] { apply(std::move(**result)); }, std::move(failed), lane);
    }
    void submitJob(LatestJob *latest, std::function<void(const std::atomic_bool &)> work, std::function<void()> apply,
                   JobFailed failed, Lane lane);
    bool onGuiThread() const;
};

} // namespace kest::qtquick
