#include "platform/PulseOutputs.h"

#include <QLibrary>
#include <QTimer>

// Qt brings the client library along but not its headers. These are the few lines of its stable interface used here.
extern "C" {
struct pa_threaded_mainloop;
struct pa_mainloop_api;
struct pa_context;
struct pa_operation;
struct pa_sink_info
{
    const char *name;
    uint32_t index;
};
}

using namespace Qt::StringLiterals;

namespace kest::qtquick {

namespace {

constexpr int contextReady = 4;
constexpr int contextFailed = 5;
constexpr int reconnectMs = 3000;
constexpr int noAutospawn = 1;
constexpr int sinkEvents = 1;
constexpr int facilityMask = 0x0F;
constexpr int typeMask = 0x30;
constexpr int sinkFacility = 0;
constexpr int removedType = 0x20;

using ContextCallback = void (*)(pa_context *, void *);
using SubscribeCallback = void (*)(pa_context *, int event, uint32_t index, void *);
using ServerCallback = void (*)(pa_context *, const void *, void *);
using SinkCallback = void (*)(pa_context *, const pa_sink_info *, int end, void *);

} // namespace

/// The server's calls arrive on the client library's own thread.
struct PulseOutputs::Connection
{
    QLibrary library{u"pulse"_s, 0};
    pa_threaded_mainloop *loop = nullptr;
    pa_context *context = nullptr;

    template <typename Result, typename... Arguments>
    Result call(const char *name, Arguments... arguments)
    {
        return reinterpret_cast<Result (*)(Arguments...)>(library.resolve(name))(arguments...);
    }
    void wakeWaiting() { call<void>("pa_threaded_mainloop_signal", loop, 0); }
    void forget(pa_operation *operation)
    {
        if (operation)
            call<void>("pa_operation_unref", operation);
    }
};

struct PulseCallbacks
{
    static void state(pa_context *context, void *outputs)
    {
        auto &connection = *static_cast<PulseOutputs *>(outputs)->m_connection;
        const int state = connection.call<int>("pa_context_get_state", context);
        connection.wakeWaiting();
        if (state == contextFailed)
            static_cast<PulseOutputs *>(outputs)->serverWent();
        if (state != contextReady)
            return;
        static_cast<PulseOutputs *>(outputs)->m_hadServer = true;
        connection.call<void>("pa_context_set_subscribe_callback", context, SubscribeCallback(event), outputs);
        connection.forget(connection.call<pa_operation *>("pa_context_subscribe", context, sinkEvents,
                                                          static_cast<void *>(nullptr), static_cast<void *>(nullptr)));
        connection.forget(
            connection.call<pa_operation *>("pa_context_get_sink_info_list", context, SinkCallback(sink), outputs));
    }

    static void event(pa_context *context, int event, uint32_t index, void *data)
    {
        auto &outputs = *static_cast<PulseOutputs *>(data);
        auto &connection = *outputs.m_connection;
        if ((event & facilityMask) != sinkFacility)
            return;
        if ((event & typeMask) == removedType)
            outputs.disappeared(index);
        else
            connection.forget(connection.call<pa_operation *>("pa_context_get_sink_info_by_index", context, index,
                                                              SinkCallback(sink), data));
    }

    static void answered(pa_context *, const void *, void *connection)
    {
        static_cast<PulseOutputs::Connection *>(connection)->wakeWaiting();
    }

    static void sink(pa_context *, const pa_sink_info *info, int end, void *outputs)
    {
        if (end == 0 && info)
            static_cast<PulseOutputs *>(outputs)->appeared(info->index, info->name);
    }
};

PulseOutputs &PulseOutputs::instance()
{
    static PulseOutputs outputs;
    return outputs;
}

PulseOutputs::PulseOutputs() : m_connection(std::make_unique<Connection>())
{
    Connection &pulse = *m_connection;
    if (!pulse.library.load())
        return;
    pulse.loop = pulse.call<pa_threaded_mainloop *>("pa_threaded_mainloop_new");
    pulse.call<int>("pa_threaded_mainloop_start", pulse.loop);
    connectToServer();
}

void PulseOutputs::connectToServer()
{
    Connection &pulse = *m_connection;
    pulse.call<void>("pa_threaded_mainloop_lock", pulse.loop);
    if (pulse.context)
        pulse.call<void>("pa_context_unref", pulse.context);
    auto *api = pulse.call<pa_mainloop_api *>("pa_threaded_mainloop_get_api", pulse.loop);
    pulse.context = pulse.call<pa_context *>("pa_context_new", api, "Kest Karaoke outputs");
    pulse.call<void>("pa_context_set_state_callback", pulse.context, ContextCallback(PulseCallbacks::state),
                     static_cast<void *>(this));
    pulse.call<int>("pa_context_connect", pulse.context, static_cast<const char *>(nullptr), noAutospawn,
                    static_cast<void *>(nullptr));
    pulse.call<void>("pa_threaded_mainloop_unlock", pulse.loop);
}

/// A restarted server knows nothing of what was gone before.
void PulseOutputs::serverWent()
{
    {
        const std::lock_guard lock(m_mutex);
        m_present.clear();
        m_gone.clear();
    }
    if (m_hadServer)
        QMetaObject::invokeMethod(
            this, [this] { QTimer::singleShot(reconnectMs, this, &PulseOutputs::connectToServer); },
            Qt::QueuedConnection);
}

PulseOutputs::~PulseOutputs()
{
    Connection &pulse = *m_connection;
    if (!pulse.loop)
        return;
    pulse.call<void>("pa_threaded_mainloop_stop", pulse.loop);
    pulse.call<void>("pa_context_disconnect", pulse.context);
    pulse.call<void>("pa_context_unref", pulse.context);
    pulse.call<void>("pa_threaded_mainloop_free", pulse.loop);
}

bool PulseOutputs::isGone(const QByteArray &name) const
{
    const std::lock_guard lock(m_mutex);
    return m_gone.contains(name);
}

/// The server answers in order: its word on anything comes after its news of what went before.
void PulseOutputs::catchUp()
{
    constexpr int running = 0;
    Connection &pulse = *m_connection;
    if (!pulse.loop)
        return;
    pulse.call<void>("pa_threaded_mainloop_lock", pulse.loop);
    auto *question = pulse.call<pa_operation *>("pa_context_get_server_info", pulse.context,
                                                ServerCallback(PulseCallbacks::answered), static_cast<void *>(&pulse));
    while (question && pulse.call<int>("pa_operation_get_state", question) == running)
        pulse.call<void>("pa_threaded_mainloop_wait", pulse.loop);
    pulse.forget(question);
    pulse.call<void>("pa_threaded_mainloop_unlock", pulse.loop);
}

void PulseOutputs::appeared(quint32 index, const QByteArray &name)
{
    const std::lock_guard lock(m_mutex);
    m_present.insert(index, name);
    m_gone.removeAll(name);
}

void PulseOutputs::disappeared(quint32 index)
{
    {
        const std::lock_guard lock(m_mutex);
        const QByteArray name = m_present.take(index);
        if (name.isEmpty())
            return;
        m_gone.append(name);
    }
    Q_EMIT removed();
}

} // namespace kest::qtquick
