#pragma once
#include "remote/RemoteReply.h"

#include "kest_core.h"

#include <QHash>
#include <QUrl>

#include <optional>
#include <variant>

namespace kest::qtquick {

/// Gathers the bytes of one request. It goes on where it stopped, so bytes that come one by one cost no more than
/// others.
class RemoteRequestFrame
{
public:
    inline static const qsizetype maxRequestBytes = kest_remote_size_limit_128k();
    inline static const qsizetype maxBodyBytes = kest_remote_size_limit_64k();

    struct Incomplete
    {};
    /// Nothing yet, the whole request without what follows it, or the refusal.
    using Result = std::variant<Incomplete, QByteArray, RemoteHttpReply>;
    Result frameRemoteRequest(const QByteArray &received);

private:
    QByteArray m_buffer;
    qsizetype m_total = -1; ///< Known once the header has ended.
};

struct RemoteHttpRequest
{
    QByteArray method;                     ///< In capitals.
    QHash<QByteArray, QByteArray> headers; ///< By their names in small letters.
    QUrl url;
    QString path; ///< Decoded.
    QByteArray body;

    /// Decoded; a plus stays a plus.
    QString queryValue(const QString &name) const;
    /// Nothing when the body is no JSON object.
    std::optional<QJsonObject> payload() const;
};

/// The request, or the refusal.
std::variant<RemoteHttpRequest, RemoteHttpReply> parseRemoteRequest(const QByteArray &bytes);

} // namespace kest::qtquick
