#include "platform/PulseOutputs.h"

#include "platform/QtSoundConnection.h"

#include <QSemaphore>
#include <QTimer>

#include <pulse/pulseaudio.h>

#include <utility>

using namespace std::chrono_literals;

namespace kest::qtquick {

namespace {

constexpr auto reconnectDelay = 200ms;
/// A machine that never had a server most likely has none.
constexpr auto firstConnectDelay = 3s;
/// Quitting waits for the audio threads, so they must not wait for ever for a server that hangs.
constexpr auto longestCatchUp = 1s;

void forget(pa_operation *operation)
{
    if (operation)
        pa_operation_unref(operation);
}

} // namespace

/// The server's calls arrive on the client library's own thread, and never while the connection is locked.
struct PulseOutputs::Connection
{
    pa_threaded_mainloop *loop = pa_threaded_mainloop_new();
    pa_context *context = nullptr;

    void lock() { pa_threaded_mainloop_lock(loop); }
    void unlock() { pa_threaded_mainloop_unlock(loop); }
};

struct PulseCallbacks
{
    static void state(pa_context *context, void *data)
    {
        auto &outputs = *static_cast<PulseOutputs *>(data);
        const pa_context_state_t state = pa_context_get_state(context);
        if (state == PA_CONTEXT_FAILED)
            outputs.serverWent();
        if (state != PA_CONTEXT_READY)
            return;
        outputs.serverCame();
        pa_context_set_subscribe_callback(context, event, data);
        const auto devices = pa_subscription_mask_t(PA_SUBSCRIPTION_MASK_SINK | PA_SUBSCRIPTION_MASK_SOURCE);
        forget(pa_context_subscribe(context, devices, nullptr, nullptr));
        forget(pa_context_get_source_info_list(context, source, data));
        forget(pa_context_get_sink_info_list(context, sink, data));
    }

    static void event(pa_context *context, pa_subscription_event_type_t event, uint32_t index, void *data)
    {
        auto &self = *static_cast<PulseOutputs *>(data);
        const bool isInput = (event & PA_SUBSCRIPTION_EVENT_FACILITY_MASK) == PA_SUBSCRIPTION_EVENT_SOURCE;
        if ((event & PA_SUBSCRIPTION_EVENT_TYPE_MASK) != PA_SUBSCRIPTION_EVENT_REMOVE)
            forget(isInput ? pa_context_get_source_info_by_index(context, index, source, data)
                           : pa_context_get_sink_info_by_index(context, index, sink, data));
        else if (self.disappeared(isInput ? self.m_inputs : self.m_outputs, index))
            Q_EMIT isInput ? self.inputsChanged() : self.removed(!self.serverHasOutputs());
    }

    static void sink(pa_context *, const pa_sink_info *info, int end, void *data)
    {
        auto &self = *static_cast<PulseOutputs *>(data);
        if (end == 0 && info && self.appeared(self.m_outputs, info->index, info->name))
            Q_EMIT self.serverChanged();
    }

    static void source(pa_context *, const pa_source_info *info, int end, void *data)
    {
        auto &self = *static_cast<PulseOutputs *>(data);
        if (end == 0 && info && self.appeared(self.m_inputs, info->index, info->name))
            Q_EMIT self.inputsChanged();
    }
};

PulseOutputs &PulseOutputs::instance()
{
    static PulseOutputs outputs;
    return outputs;
}

PulseOutputs::PulseOutputs() : m_connection(std::make_unique<Connection>())
{
    if (!m_connection->loop)
        return;
    const auto endAfterNews = [this](const std::function<void()> &endStreams) {
        const auto tell = [this, endStreams] {
            Q_EMIT streamsEnding();
            endStreams();
        };
        QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
    };
    watchQtSoundConnections({endAfterNews, [this] {
                                 QMetaObject::invokeMethod(this, &PulseOutputs::serverChanged, Qt::QueuedConnection);
                             }});
    pa_threaded_mainloop_start(m_connection->loop);
    connectToServer();
}

void PulseOutputs::connectToServer()
{
    Connection &pulse = *m_connection;
    const std::lock_guard lock(pulse);
    if (pulse.context)
        pa_context_unref(pulse.context);
    pulse.context = pa_context_new(pa_threaded_mainloop_get_api(pulse.loop), "Kest Karaoke outputs");
    pa_context_set_state_callback(pulse.context, PulseCallbacks::state, this);
    pa_context_connect(pulse.context, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
}

void PulseOutputs::serverCame()
{
    m_hadServer = true;
    tellQtSoundConnections(SoundServerNews::Came);
    if (m_failures.exchange(0) > 0)
        Q_EMIT serverChanged();
}

/// What is not there when the server comes back has gone with it, and Qt does not notice.
void PulseOutputs::serverWent()
{
    {
        const std::lock_guard lock(m_mutex);
        for (Devices *devices : {&m_outputs, &m_inputs})
            devices->gone += std::exchange(devices->present, {}).values();
    }
    const bool wasThere = ++m_failures == 1 && m_hadServer;
    tellQtSoundConnections(wasThere ? SoundServerNews::Went : SoundServerNews::StillAway);
    if (wasThere)
        Q_EMIT serverChanged();
    const std::chrono::milliseconds delay = m_hadServer ? reconnectDelay : firstConnectDelay;
    QMetaObject::invokeMethod(
        this, [this, delay] { QTimer::singleShot(delay, this, &PulseOutputs::connectToServer); }, Qt::QueuedConnection);
}

PulseOutputs::~PulseOutputs()
{
    Connection &pulse = *m_connection;
    if (!pulse.loop)
        return;
    watchQtSoundConnections({});
    pa_threaded_mainloop_stop(pulse.loop);
    pa_context_disconnect(pulse.context);
    pa_context_unref(pulse.context);
    pa_threaded_mainloop_free(pulse.loop);
}

bool PulseOutputs::isServerOutOfReach() const
{
    return (m_hadServer && m_failures > 0) || isQtReconnectingToSoundServer();
}

bool PulseOutputs::isGone(const QByteArray &name) const
{
    const std::lock_guard lock(m_mutex);
    return m_outputs.gone.contains(name) || isServerOutOfReach();
}

bool PulseOutputs::serverHasOutputs() const
{
    const std::lock_guard lock(m_mutex);
    return !m_outputs.present.isEmpty();
}

bool PulseOutputs::isInputGone(const QByteArray &name) const
{
    const std::lock_guard lock(m_mutex);
    return m_inputs.gone.contains(name) || isServerOutOfReach();
}

/// The server answers in order: its word on anything comes after its news of what went before.
bool PulseOutputs::catchUp()
{
    if (!m_connection->loop)
        return true;
    if (!isServerOutOfReach())
        settleQtSoundConnection(longestCatchUp);
    std::unique_lock lock(*m_connection);
    pa_operation *question = pa_context_get_server_info(m_connection->context, nullptr, nullptr);
    if (!question)
        return true;
    QSemaphore over; // answered, or the connection broke
    pa_operation_set_state_callback(
        question, [](pa_operation *, void *data) { static_cast<QSemaphore *>(data)->release(); }, &over);
    lock.unlock();
    const bool isOver = over.tryAcquire(1, longestCatchUp);
    lock.lock();
    pa_operation_set_state_callback(question, nullptr, nullptr);
    forget(question);
    return isOver;
}

bool PulseOutputs::appeared(Devices &devices, quint32 index, const QByteArray &name)
{
    const std::lock_guard lock(m_mutex);
    devices.present.insert(index, name);
    return devices.gone.removeAll(name) > 0;
}

bool PulseOutputs::disappeared(Devices &devices, quint32 index)
{
    const std::lock_guard lock(m_mutex);
    const QByteArray name = devices.present.take(index);
    if (!name.isEmpty())
        devices.gone.append(name);
    return !name.isEmpty();
}

} // namespace kest::qtquick
