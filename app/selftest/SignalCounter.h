#pragma once
#include "base/OperatorSignals.h"

namespace kest::qtquick {

/// Counts signals as long as it lives.
class SignalCounter
{
public:
    SignalCounter(OperatorSignals &show, void (OperatorSignals::*signal)())
        : m_connection(QObject::connect(&show, signal, &show, [this] { ++m_count; }))
    {}
    ~SignalCounter() { QObject::disconnect(m_connection); }
    SignalCounter(const SignalCounter &) = delete;

    int count() const { return m_count; }

private:
    int m_count = 0;
    QMetaObject::Connection m_connection;
};

} // namespace kest::qtquick
