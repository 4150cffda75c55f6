#pragma once
#include <QObject>

#include <functional>

class QNetworkReply;

namespace kest::qtquick {

/// One answer of the update feed, handed on piece by piece and never beyond its limit, which counts unpacked bytes.
/// Destroying it ends the request without another call; `progressed` and `finished` may do that.
class UpdateTransfer
{
public:
    struct Outcome
    {
        int httpStatus = 0;
        QString error; ///< Empty when the whole answer was taken.
    };
    struct Receiver
    {
        qint64 limit = 0;
        std::function<bool(const QByteArray &piece, QString &error)> take;
        std::function<void(double fraction)> progressed;
        std::function<void(const Outcome &outcome)> finished;
    };

    /// Takes the reply over.
    UpdateTransfer(QNetworkReply *reply, Receiver receiver);
    ~UpdateTransfer();

private:
    bool drain(QString &error);
    void finish(const QString &error);

    QNetworkReply *const m_reply;
    Receiver m_receiver;
    qint64 m_received = 0;
    QObject m_listener;
};

} // namespace kest::qtquick
