#include "platform/QtSoundConnection.h"

#include <QEvent>
#include <QList>
#include <QPointer>

#include <mutex>

namespace kest::qtquick {

namespace {

std::mutex mutex;
QList<QPointer<QObject>> connections;

/// An event filter would not do: a connection lives in the thread that first made a sound.
bool noteConnection(void **delivery)
{
    auto *receiver = static_cast<QObject *>(delivery[0]);
    const auto *event = static_cast<const QEvent *>(delivery[1]);
    if (event->type() == QEvent::MetaCall && qstrcmp(receiver->metaObject()->className(), "QPulseAudioEngine") == 0) {
        const std::lock_guard lock(mutex);
        if (!connections.contains(receiver))
            connections.append(receiver);
    }
    return false;
}

} // namespace

void watchQtSoundConnections()
{
    QInternal::registerCallback(QInternal::EventNotifyCallback, noteConnection);
}

void reconnectQtToSoundServer()
{
    const std::lock_guard lock(mutex);
    for (QObject *connection : std::as_const(connections)) {
        if (connection)
            QMetaObject::invokeMethod(connection, "onContextFailed", Qt::QueuedConnection);
    }
}

} // namespace kest::qtquick
