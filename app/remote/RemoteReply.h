#pragma once
#include <QByteArray>
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// What a route or a command answers, before it is written in the form of its channel.
struct JsonReply
{
    int status = 200;
    QJsonObject body;
};

QJsonObject remoteErrorJson(const QString &message);
/// A refusal for now: the same request may succeed later.
QJsonObject remoteBusyJson(const QString &message);
JsonReply commandOkJson(const QString &message);
JsonReply commandErrorJson(const QString &message, int status);

QByteArray compactJson(const QJsonObject &object);

struct RemoteHttpReply
{
    int status = 200;
    QByteArray contentType;
    QByteArray body;
};

RemoteHttpReply remoteJsonReply(const JsonReply &reply);
/// For bytes that never became a request. The message is one of the program's own and is not escaped.
RemoteHttpReply remoteTransportError(int status, const char *message);
QByteArray remoteReasonPhrase(int status);
QByteArray buildRemoteHttpResponse(const RemoteHttpReply &reply);

} // namespace kest::qtquick
