#include "remote/LocalControlFrame.h"

#include "base/Literals.h"
#include "base/StructuredText.h"

#include <QJsonDocument>

namespace kest::qtquick {

namespace {

const QByteArray frameMark = "KEST-DATA ";
constexpr qsizetype longestLengthText = 10;

/// 0 for anything but plain digits.
qint64 frameLength(const QByteArray &text)
{
    const bool digits = std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
    return digits && text.size() <= longestLengthText ? text.toLongLong() : 0;
}

QJsonDocument decode(const QByteArray &body)
{
    const QByteArray json = body.trimmed().startsWith("GCF") ? convertedDocument(body, KEST_VELT_FORMAT_JSON) : body;
    return json.size() <= LocalControlFrame::maxRequestBytes ? QJsonDocument::fromJson(json) : QJsonDocument();
}

std::optional<uint32_t> responseFormat(const QJsonObject &command)
{
    const QString name = command[u"responseFormat"].toString(u"auto"_s);
    if (name == u"json")
        return KEST_VELT_FORMAT_JSON;
    if (name == u"gcf")
        return KEST_VELT_FORMAT_GCF;
    if (name == u"auto")
        return KEST_VELT_FORMAT_AUTO;
    return std::nullopt;
}

QJsonObject withStatusCode(JsonReply reply)
{
    reply.body[u"statusCode"] = reply.status;
    return reply.body;
}

} // namespace

LocalControlFrame::Result LocalControlFrame::readLocalControlRequest(const QByteArray &received)
{
    const qsizetype unsearched = m_buffer.size();
    m_buffer += received;
    if (m_buffer.size() > maxRequestBytes)
        return u"Command too large"_s;
    if (m_lineEnd < 0)
        m_lineEnd = m_buffer.indexOf('\n', unsearched);
    if (m_lineEnd < 0)
        return Incomplete();
    const QByteArray header = m_buffer.first(m_lineEnd);
    if (!header.startsWith(frameMark))
        return LocalControlMessage{header.trimmed(), false};

    const qint64 length = frameLength(header.sliced(frameMark.size()));
    const qint64 total = m_lineEnd + 1 + length;
    if (length < 1 || total > maxRequestBytes)
        return u"Invalid structured frame length"_s;
    if (m_buffer.size() < total)
        return Incomplete();
    if (m_buffer.size() > total)
        return u"One command per connection is required"_s;
    return LocalControlMessage{m_buffer.last(length), true};
}

QByteArray answerLocalControlMessage(const LocalControlMessage &message, const LocalControlHandler &handler)
{
    const QJsonDocument command = decode(message.body);
    const std::optional<uint32_t> format = responseFormat(message.framed ? command.object() : QJsonObject());
    const QJsonObject reply =
        withStatusCode(!command.isObject() ? commandErrorJson(u"Command must be a JSON object"_s, 400)
                       : !format           ? commandErrorJson(u"responseFormat must be json, gcf or auto"_s, 400)
                                           : handler(command.object()));
    if (!message.framed)
        return localControlReplyLine(reply);
    QByteArray payload = convertedDocument(compactJson(reply), format.value_or(KEST_VELT_FORMAT_AUTO));
    if (payload.isEmpty())
        payload = compactJson(withStatusCode(commandErrorJson(u"Cannot encode structured response"_s, 500)));
    return frameMark + QByteArray::number(payload.size()) + '\n' + payload;
}

QByteArray localControlReplyLine(const QJsonObject &reply)
{
    return compactJson(reply) + '\n';
}

} // namespace kest::qtquick
