#include "remote/RemoteReply.h"

#include "base/Literals.h"

#include <QJsonDocument>

namespace kest::qtquick {

namespace {

QJsonObject messageJson(const QString &status, const QString &message)
{
    return {{u"status"_s, status}, {u"message"_s, message}};
}

QByteArray remoteErrorBody(const char *message)
{
    return R"({"status":"error","message":")"_ba + message + "\"}";
}

} // namespace

QJsonObject remoteErrorJson(const QString &message)
{
    return messageJson(u"error"_s, message);
}

QJsonObject remoteBusyJson(const QString &message)
{
    return messageJson(u"busy"_s, message);
}

JsonReply commandOkJson(const QString &message)
{
    return {200, messageJson(u"ok"_s, message)};
}

JsonReply commandErrorJson(const QString &message, int status)
{
    return {status, remoteErrorJson(message)};
}

QByteArray compactJson(const QJsonObject &object)
{
    return QJsonDocument(object).toJson(QJsonDocument::Compact);
}

RemoteHttpReply remoteJsonReply(const JsonReply &reply)
{
    return {reply.status, "application/json; charset=utf-8", compactJson(reply.body)};
}

RemoteHttpReply remoteTransportError(int status, const char *message)
{
    return {status, "application/json", remoteErrorBody(message)};
}

QByteArray remoteReasonPhrase(int status)
{
    static const QHash<int, QByteArray> phrases{
        {201, "Created"},
        {202, "Accepted"},
        {400, "Bad Request"},
        {401, "Unauthorized"},
        {403, "Forbidden"},
        {404, "Not Found"},
        {409, "Conflict"},
        {413, "Payload Too Large"},
        {414, "URI Too Long"},
        {415, "Unsupported Media Type"},
        {422, "Unprocessable Content"},
        {429, "Too Many Requests"},
        {500, "Internal Server Error"},
        {503, "Service Unavailable"},
    };
    return phrases.value(status, "OK");
}

QByteArray buildRemoteHttpResponse(const RemoteHttpReply &reply)
{
    return "HTTP/1.1 " + QByteArray::number(reply.status) + ' ' + remoteReasonPhrase(reply.status) +
           "\r\nContent-Type: " + reply.contentType + "\r\nContent-Length: " + QByteArray::number(reply.body.size()) +
           "\r\nConnection: close\r\nCache-Control: no-store\r\nX-Content-Type-Options: nosniff\r\n\r\n" + reply.body;
}

} // namespace kest::qtquick
