#pragma once
// A real HTTPS server on the loopback address. Its certificate is made for the run, and only this process trusts it.
#include <QFile>
#include <QHash>
#include <QProcess>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>
#include <QTemporaryDir>
#include <QUrl>

#include <functional>

namespace kest::test {

class HttpsServer
{
public:
    struct Request
    {
        QByteArray method;
        QByteArray path;
        QHash<QByteArray, QByteArray> headers; ///< By their names in lower case.
        QByteArray body;
    };

    /// Answers each whole request on its socket, as it likes: with `respond`, in pieces, or never.
    std::function<void(const Request &, QTcpSocket &)> handle = [](const Request &, QTcpSocket &socket) {
        respond(socket, 200);
    };
    QList<Request> requests;
    int connections = 0; ///< Also those that never finished their handshake.

    HttpsServer()
    {
        m_server.setSslConfiguration(identity());
        QObject::connect(&m_server, &QSslServer::startedEncryptionHandshake, [this] { ++connections; });
        QObject::connect(&m_server, &QTcpServer::pendingConnectionAvailable, [this] {
            QTcpSocket *socket = m_server.nextPendingConnection();
            QObject::connect(socket, &QIODevice::readyRead, socket, [this, socket] { take(*socket); });
            take(*socket);
        });
        if (!m_server.listen(QHostAddress::LocalHost))
            qFatal("The test server cannot listen");
    }

    QString url(const QString &path = QStringLiteral("/")) const
    {
        return QStringLiteral("https://127.0.0.1:%1").arg(m_server.serverPort()) + path;
    }

    /// Each of the further headers ends in CR LF.
    static void respond(QTcpSocket &socket, int status, const QByteArray &body = {}, const QByteArray &headers = {})
    {
        socket.write("HTTP/1.1 " + QByteArray::number(status) + " Answer\r\nConnection: close\r\nContent-Length: " +
                     QByteArray::number(body.size()) + "\r\n" + headers + "\r\n" + body);
        socket.disconnectFromHost();
    }

private:
    /// Leaves a request in the socket until all of it is there.
    void take(QTcpSocket &socket)
    {
        const QByteArray arrived = socket.peek(socket.bytesAvailable());
        const qsizetype headEnd = arrived.indexOf("\r\n\r\n");
        if (headEnd < 0)
            return;
        const QByteArrayList lines = arrived.first(headEnd).split('\n'), start = lines.first().split(' ');
        Request request{start.value(0), start.value(1), {}, arrived.sliced(headEnd + 4)};
        for (const QByteArray &line : lines.sliced(1)) {
            const qsizetype colon = line.indexOf(':');
            request.headers[line.left(colon).toLower()] = line.mid(colon + 1).trimmed();
        }
        if (request.body.size() < request.headers.value("content-length").toLongLong())
            return;
        socket.skip(arrived.size());
        requests.append(request);
        handle(request, socket);
    }

    static const QSslConfiguration &identity()
    {
        static const QSslConfiguration made = [] {
            const QTemporaryDir folder;
            QProcess openssl;
            openssl.setWorkingDirectory(folder.path());
            openssl.startCommand(QStringLiteral(
                "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=127.0.0.1 "
                "-addext subjectAltName=IP:127.0.0.1 -keyout key.pem -out certificate.pem"));
            QFile key(folder.filePath(QStringLiteral("key.pem")));
            QFile certificate(folder.filePath(QStringLiteral("certificate.pem")));
            if (!openssl.waitForFinished() || !key.open(QIODevice::ReadOnly) || !certificate.open(QIODevice::ReadOnly))
                qFatal("openssl made no certificate: %s", openssl.readAllStandardError().constData());

            QSslConfiguration client = QSslConfiguration::defaultConfiguration(), server = client;
            server.setLocalCertificate(QSslCertificate(&certificate));
            server.setPrivateKey(QSslKey(&key, QSsl::Ec));
            server.setPeerVerifyMode(QSslSocket::VerifyNone);
            client.addCaCertificate(server.localCertificate());
            QSslConfiguration::setDefaultConfiguration(client);
            return server;
        }();
        return made;
    }

    QSslServer m_server;
};

} // namespace kest::test
