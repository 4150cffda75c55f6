#include "updates/UpdateTransfer.h"

#include "base/Literals.h"

#include <QNetworkReply>

namespace kest::qtquick {

namespace {

/// What may wait in memory, and so the most that one turn of the event loop has to hash and write.
constexpr qint64 pieceBytes = 512 << 10;

} // namespace

UpdateTransfer::UpdateTransfer(QNetworkReply *reply, Receiver receiver)
    : m_reply(reply)
    , m_receiver(std::move(receiver))
{
    reply->setReadBufferSize(pieceBytes);
    QObject::connect(reply, &QIODevice::readyRead, &m_listener, [this] {
        if (QString error; !drain(error))
            finish(error);
    });
    QObject::connect(reply, &QNetworkReply::finished, &m_listener, [this] {
        QString error;
        if (m_reply->error() == QNetworkReply::NoError && drain(error) && m_reply->error() == QNetworkReply::NoError)
            finish({});
        else
            finish(error.isEmpty() ? m_reply->errorString() : error);
    });
    if (const auto progressed = m_receiver.progressed) {
        QObject::connect(reply, &QNetworkReply::downloadProgress, &m_listener, [progressed](qint64 got, qint64 total) {
            progressed(total > 0 ? double(got) / double(total) : 0.0);
        });
    }
}

UpdateTransfer::~UpdateTransfer()
{
    m_reply->disconnect(&m_listener); // An aborted reply finishes within the call.
    m_reply->abort();
    m_reply->deleteLater();
}

/// Never `readAll`: Qt unpacks a compressed answer as it is read, whatever the size of the read buffer.
bool UpdateTransfer::drain(QString &error)
{
    while (m_reply->bytesAvailable() > 0) {
        const QByteArray piece = m_reply->read(std::min(m_reply->bytesAvailable(), pieceBytes));
        if (piece.isEmpty())
            break;
        m_received += piece.size();
        if (m_received > m_receiver.limit) {
            error = u"the answer is larger than allowed"_s;
            return false;
        }
        if (!m_receiver.take(piece, error))
            return false;
    }
    return true;
}

void UpdateTransfer::finish(const QString &error)
{
    m_reply->disconnect(&m_listener);
    const auto finished = std::move(m_receiver.finished);
    finished({m_reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(), error});
}

} // namespace kest::qtquick
