#pragma once
#include <QLockFile>
#include <QString>

namespace kest::qtquick {

/// Only one process at a time may write the saved event. The lock of a process that died is taken over; one that is
/// merely old is not.
class EventLock
{
public:
    explicit EventLock(const QString &recoveryFile);

    bool held() const { return m_refusal.isEmpty(); }
    /// Why the event is not ours; empty while it is.
    QString refusal() const { return m_refusal; }

private:
    QLockFile m_file;
    QString m_refusal;
};

} // namespace kest::qtquick
