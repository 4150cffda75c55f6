#pragma once
#include "remote/RemoteReply.h"

#include "kest_core.h"

#include <functional>
#include <variant>

namespace kest::qtquick {

/// A command as it came: one line, or "KEST-DATA", a length, a line feed and so many bytes.
struct LocalControlMessage
{
    QByteArray body;
    bool framed = false;
};

/// Gathers the bytes of one command.
class LocalControlFrame
{
public:
    inline static const qsizetype maxRequestBytes = kest_remote_size_limit_64k();

    struct Incomplete
    {};
    /// Nothing yet, the command, or why it is refused.
    using Result = std::variant<Incomplete, LocalControlMessage, QString>;
    Result readLocalControlRequest(const QByteArray &received);

private:
    QByteArray m_buffer;
    qsizetype m_lineEnd = -1;
};

using LocalControlHandler = std::function<JsonReply(const QJsonObject &command)>;
/// Decodes JSON or GCF, asks the handler, and encodes its reply in the form in which the command came.
QByteArray answerLocalControlMessage(const LocalControlMessage &message, const LocalControlHandler &handler);
QByteArray localControlReplyLine(const QJsonObject &reply);

} // namespace kest::qtquick
