#pragma once
#include <QTcpServer>

namespace kest::test {

/// Tests run side by side, so none may listen on the service's usual port.
inline int freePort()
{
    QTcpServer probe;
    probe.listen(QHostAddress::LocalHost);
    return probe.serverPort();
}

} // namespace kest::test
