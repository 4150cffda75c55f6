#include "remote/RemoteHttpRequest.h"

#include "base/Literals.h"

#include <QJsonDocument>
#include <QUrlQuery>

namespace kest::qtquick {

namespace {

constexpr QByteArrayView headerEnd = "\r\n\r\n";

/// The first one counts. Negative when it is no length.
qint64 contentLength(const QByteArray &header)
{
    constexpr QByteArrayView name = "content-length:";
    for (const QByteArray &raw : header.split('\n')) {
        const QByteArray line = raw.trimmed().toLower();
        if (!line.startsWith(name))
            continue;
        bool isNumber = false;
        const qint64 length = line.sliced(name.size()).trimmed().toLongLong(&isNumber);
        return isNumber ? length : -1;
    }
    return 0;
}

} // namespace

RemoteRequestFrame::Result RemoteRequestFrame::frameRemoteRequest(const QByteArray &received)
{
    const qsizetype unsearched = std::max<qsizetype>(0, m_buffer.size() - (headerEnd.size() - 1));
    m_buffer += received;
    if (m_buffer.size() > maxRequestBytes)
        return remoteTransportError(413, "Request too large");
    if (m_total < 0) {
        const qsizetype end = m_buffer.indexOf(headerEnd, unsearched);
        if (end < 0)
            return Incomplete();
        const qint64 length = contentLength(m_buffer.first(end));
        if (length < 0)
            return remoteTransportError(400, "Invalid content length");
        if (length > maxBodyBytes)
            return remoteTransportError(413, "Request body too large");
        m_total = end + headerEnd.size() + length;
    }
    if (m_total > maxRequestBytes)
        return remoteTransportError(413, "Request too large");
    if (m_buffer.size() < m_total)
        return Incomplete();
    return m_buffer.first(m_total);
}

QString RemoteHttpRequest::queryValue(const QString &name) const
{
    return QUrlQuery(url).queryItemValue(name, QUrl::FullyDecoded);
}

std::optional<QJsonObject> RemoteHttpRequest::payload() const
{
    const QJsonDocument document = QJsonDocument::fromJson(body);
    return document.isObject() ? std::optional(document.object()) : std::nullopt;
}

std::variant<RemoteHttpRequest, RemoteHttpReply> parseRemoteRequest(const QByteArray &bytes)
{
    const qsizetype end = bytes.indexOf(headerEnd);
    if (end < 0)
        return remoteTransportError(400, "Malformed request");
    QByteArrayList lines = bytes.first(end).split('\n');
    const QByteArrayList words = lines.takeFirst().trimmed().split(' ');
    if (words.size() < 2)
        return remoteTransportError(400, "Malformed request line");
    if (words[1].size() > kest_remote_limit_2048())
        return remoteTransportError(414, "Request path too long");

    RemoteHttpRequest request;
    request.url = QUrl(u"http://localhost"_s + QString::fromUtf8(words[1]));
    if (!request.url.isValid())
        return remoteTransportError(400, "Invalid request path");
    request.method = words[0].toUpper();
    for (const QByteArray &raw : std::as_const(lines)) {
        const QByteArray line = raw.trimmed();
        if (const qsizetype colon = line.indexOf(':'); colon > 0)
            request.headers.insert(line.first(colon).trimmed().toLower(), line.sliced(colon + 1).trimmed());
    }
    request.path = request.url.path(QUrl::FullyDecoded);
    if (request.path.isEmpty())
        request.path = u"/"_s;
    request.body = bytes.sliced(end + headerEnd.size());
    return request;
}

} // namespace kest::qtquick
