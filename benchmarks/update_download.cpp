// What a download of 1 GiB over HTTPS costs the window, its last flush included. The baseline hashes and saves as many
// bytes without a network.

#include "benchmarks/turns.h"
#include "tests/support/HttpsServer.h"
#include "tests/support/UpdatePublisher.h"
#include "updates/KestUpdateController.h"

#include <QElapsedTimer>
#include <QSaveFile>
#include <QThread>

#include <cstdio>
#include <future>
#include <sys/resource.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

constexpr qint64 packageBytes = 1 << 30;
const QByteArray block(1 << 20, 'k');

double peakMegabytes()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_maxrss) / 1024;
}

/// Answers the package's hash.
QString savePackage(const QString &path)
{
    QCryptographicHash hash(QCryptographicHash::Sha256);
    QSaveFile file(path);
    for (bool open = file.open(QIODevice::WriteOnly); open && file.pos() < packageBytes && file.write(block) > 0;)
        hash.addData(block);
    file.commit();
    QFile::remove(path);
    return hash.result().toHex();
}

void sendPackage(QTcpSocket &socket)
{
    const auto more = [&socket, left = packageBytes]() mutable {
        for (; left > 0 &&
               static_cast<QSslSocket &>(socket).encryptedBytesToWrite() + socket.bytesToWrite() < block.size();)
            left -= socket.write(block);
    };
    QObject::connect(static_cast<QSslSocket *>(&socket), &QSslSocket::encryptedBytesWritten, &socket, more);
    socket.write("HTTP/1.1 200 OK\r\nContent-Length: " + QByteArray::number(packageBytes) + "\r\n\r\n");
}

/// Runs until its thread is told to quit.
void serve(const UpdatePublisher &publisher, const QString &sha256, std::promise<QString> &feed)
{
    HttpsServer server;
    const QJsonObject artifact{{"url", server.url("/kest.tar")}, {"sizeBytes", packageBytes}, {"sha256", sha256}};
    server.handle = [&](const HttpsServer::Request &request, QTcpSocket &socket) {
        if (request.path == "/feed")
            server.respond(socket, 200, publisher.text(publisher.sign(publisher.payload(artifact))));
        else
            sendPackage(socket);
    };
    feed.set_value(server.url("/feed"));
    QEventLoop().exec();
}

} // namespace

int main(int argc, char **argv)
{
    const QTemporaryDir home;
    leaveTheUserAlone(home);
    qputenv("HOME", home.path().toUtf8());
    qputenv("XDG_CONFIG_HOME", home.path().toUtf8());
    TimedApplication application(argc, argv);

    QElapsedTimer clock;
    clock.start();
    const QString sha256 = savePackage(home.filePath("baseline"));
    const auto baseline = double(clock.elapsed());

    const UpdatePublisher publisher;
    std::promise<QString> feed;
    const std::unique_ptr<QThread> server(QThread::create([&] { serve(publisher, sha256, feed); }));
    server->start();
    qputenv("KEST_UPDATE_MANIFEST_URL", feed.get_future().get().toUtf8());
    KestUpdateController updates(publisher.trustFile());
    const auto atRest = [&] { return !updates.busy(); };
    longestTurn([&] { updates.checkForUpdates(); }, atRest);

    const double memory = peakMegabytes();
    clock.restart();
    const Hold longest = longestTurn([&] { updates.downloadUpdate(); }, atRest);
    std::printf("%s\n%.2f of the baseline's %.0f ms\nlongest hold %.0f ms, %.0f ms of work (promised: under 50)\n"
                "memory added %.0f MB, the server's included (promised: under 50)\n",
                qPrintable(updates.status()), double(clock.elapsed()) / baseline, baseline, longest.whole, longest.work,
                peakMegabytes() - memory);
    server->quit();
    server->wait();
    return updates.downloadedPath().isEmpty() ? 1 : 0;
}
