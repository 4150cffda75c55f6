#include "HttpsServer.h"
#include "TestFiles.h"
#include "UpdatePublisher.h"
#include "base/Version.h"
#include "platform/DataLocations.h"
#include "updates/KestUpdateController.h"
#include "updates/TestUpdate.h"

#include <QDirIterator>
#include <QSettings>
#include <QTest>

#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

using Answer = std::function<void(QTcpSocket &)>;

Answer answer(int status, const QByteArray &body = {}, const QByteArray &headers = {})
{
    return [=](QTcpSocket &socket) { HttpsServer::respond(socket, status, body, headers); };
}

Answer compressed(const QByteArray &body)
{
    return answer(200, qCompress(body).sliced(4), "Content-Encoding: deflate\r\n");
}

/// Announces the whole body, sends the first half, and then hangs up or waits.
Answer halfOf(const QByteArray &body, bool hangUp)
{
    return [=](QTcpSocket &socket) {
        socket.write("HTTP/1.1 200 OK\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" +
                     body.first(body.size() / 2));
        if (hangUp)
            socket.disconnectFromHost();
    };
}

/// A publisher's server, and a DJ with a home folder of her own.
struct UpdateFeed : testing::Test
{
    const QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    QTemporaryDir home;
    const QDir downloads{home.filePath("Downloads/Kest Updates")};
    kest::test::UpdatePublisher publisher;
    HttpsServer server;
    QByteArray package = QByteArray("a new Kest ").repeated(200'000);
    QJsonObject artifact = publisher.artifact(server.url("/kest.tar"), package);
    Answer manifest, download = answer(200, package);
    std::optional<KestUpdateController> updates;

    UpdateFeed()
    {
        qputenv("HOME", home.path().toUtf8());
        qputenv("XDG_CONFIG_HOME", home.filePath("config").toUtf8());
        qputenv("KEST_UPDATE_MANIFEST_URL", server.url("/feed").toUtf8());
        server.handle = [this](const HttpsServer::Request &request, QTcpSocket &socket) {
            (request.path == "/feed" ? manifest : download)(socket);
        };
        QSettings().remove("updates");
        updates.emplace(publisher.trustFile());
        publish();
    }
    ~UpdateFeed() override
    {
        for (const QString &name : QProcessEnvironment::systemEnvironment().keys()) {
            if (environment.contains(name))
                qputenv(qPrintable(name), environment.value(name).toLocal8Bit());
            else
                qunsetenv(qPrintable(name));
        }
    }

    QByteArray signedText(const QJsonObject &payload) const
    {
        return publisher.text(publisher.sign(payload, payload["channel"].toString()));
    }
    void publish(const QString &channel = "stable")
    {
        manifest = answer(200, signedText(publisher.payload(artifact, channel)));
    }
    void publishNumbers(const QByteArray &numbers)
    {
        artifact = publisher.artifact(server.url("/numbers.json"), numbers);
        artifact["packageType"] = testPackageType;
        download = answer(200, numbers);
        publish(updates->channel());
    }
    std::string settled()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !updates->busy(); }, 25000));
        return updates->status().toStdString();
    }
    std::string check()
    {
        updates->checkForUpdates();
        return settled();
    }
    std::string fetch()
    {
        updates->downloadUpdate();
        return settled();
    }
    QStringList downloaded() const { return downloads.entryList(QDir::Files | QDir::Hidden); }
};

constexpr const char *available = "Kest 1.999.0 is available";
constexpr const char *verified = "Verified update downloaded. Installation is not automatic yet.";

} // namespace

TEST_F(UpdateFeed, LeavesAProvedFileThatCannotBeRunAndInstallsNothing)
{
    const QString target = downloads.filePath("kest.tar");
    ASSERT_TRUE(downloads.mkpath("."));
    write(target, "an earlier download");
    QFile::setPermissions(target, QFile::permissions(target) | QFile::ExeOwner);
    QObject::connect(&*updates, &KestUpdateController::changed, [&] {
        if (updates->updateAvailable() && !updates->busy() && updates->downloadedPath().isEmpty())
            updates->downloadUpdate();
    });
    EXPECT_EQ(check(), verified);
    EXPECT_EQ(updates->downloadedPath(), target);
    EXPECT_EQ(updates->downloadProgress(), 1.0);
    EXPECT_TRUE(contentOf(target) == package);
    EXPECT_FALSE(QFileInfo(target).isExecutable());
    ASSERT_EQ(server.requests.size(), 2);
    EXPECT_EQ(server.requests[1].headers["user-agent"], "Kest/" + appVersion().toUtf8());

    EXPECT_FALSE(updates->installReady());
    updates->approveInstallAndRestart("1.999.0");
    EXPECT_EQ(updates->status(), "Native installation is not available in this build");
}

TEST_F(UpdateFeed, EvenASignedDiskImageIsNotInstalled)
{
    const QString seal = QByteArray(64, 's').toBase64();
    const char *noInstaller = "Native installation is not available";
    const struct
    {
        QString name, signature;
        bool ready;
        const char *reason;
    } cases[] = {{"Kest.DMG", seal, true, noInstaller},
                 {"Kest.dmg", seal.chopped(2), false, noInstaller},
                 {"Kest.zip", seal, false, "Native installation requires a signed DMG release"}};
    artifact["packageType"] = "sparkle-archive";
    for (const auto &c : cases) {
        artifact["fileName"] = c.name;
        artifact["archiveSignature"] = c.signature;
        publish();
        ASSERT_EQ(check(), available);
        EXPECT_FALSE(updates->installReady());
        ASSERT_EQ(fetch(), verified);
        EXPECT_EQ(updates->installReady(), c.ready) << qPrintable(c.name);
        updates->approveInstallAndRestart("1.999.0");
        EXPECT_TRUE(settled().starts_with(c.reason)) << settled();
    }
}

TEST_F(UpdateFeed, HostileManifestOffersNothing)
{
    HttpsServer elsewhere;
    const QByteArray good = signedText(publisher.payload(artifact));
    QJsonObject older = publisher.payload(artifact), moved = artifact;
    older["version"] = "1.0.9";
    moved["url"] = elsewhere.url("/kest.tar");
    const char *tooLarge = "Update check failed: the answer is larger than allowed";
    const std::pair<Answer, const char *> cases[] = {
        {answer(404), "The stable update feed is not available yet. Try again later."},
        {answer(401), "Update check failed: private access was denied"},
        {answer(500, good), "Update check failed: "},
        {answer(200, "<html>"), "Update manifest is invalid"},
        {answer(200, QByteArray(good).replace("1.999.0", "1.998.0")), "Update envelope does not match"},
        {answer(200, signedText(older)), "Kest is up to date"},
        {answer(200, signedText(publisher.payload(moved))), "Update manifest has no valid artifact"},
        {answer(302, {}, "Location: " + elsewhere.url("/feed").toUtf8() + "\r\n"), "Update check failed: "},
        {answer(200, good.leftJustified(maximumManifestBytes + 1)), tooLarge},
        {compressed(good.leftJustified(8 << 20)), tooLarge},
        {compressed(good.leftJustified(100 << 20)), "Update check failed: "},
        {halfOf(good + good, true), "Update check failed: "},
    };
    for (const auto &c : cases) {
        manifest = answer(200, good.leftJustified(maximumManifestBytes));
        ASSERT_EQ(check(), available);
        manifest = c.first;
        EXPECT_TRUE(check().starts_with(c.second)) << "case " << &c - cases << ": " << settled();
        EXPECT_FALSE(updates->updateAvailable());
        updates->downloadUpdate();
        EXPECT_FALSE(updates->busy());
    }
    EXPECT_EQ(elsewhere.connections, 0);
    EXPECT_FALSE(downloads.exists());
}

TEST_F(UpdateFeed, TalksOnlyToAServerThatProvesItself)
{
    for (const QString &url :
         {server.url("/feed").replace("https", "http"), server.url("/feed").replace("//", "//a:b@")}) {
        qputenv("KEST_UPDATE_MANIFEST_URL", url.toUtf8());
        EXPECT_EQ(check(), "Update feed must use HTTPS without embedded credentials");
    }
    qputenv("KEST_UPDATE_MANIFEST_URL", server.url("/feed").toUtf8());
    const QSslConfiguration trusting = QSslConfiguration::defaultConfiguration();
    QSslConfiguration usual = trusting;
    usual.setCaCertificates(QSslConfiguration::systemCaCertificates());
    QSslConfiguration::setDefaultConfiguration(usual);
    EXPECT_TRUE(check().starts_with("Update check failed: ")) << settled();
    QSslConfiguration::setDefaultConfiguration(trusting);
    EXPECT_EQ(server.connections, 1);
    EXPECT_TRUE(server.requests.isEmpty());
}

TEST_F(UpdateFeed, EarlierGoodFileSurvivesEveryBadDownload)
{
    ASSERT_EQ(check(), available);
    ASSERT_EQ(fetch(), verified);
    HttpsServer elsewhere;
    const char *tooLarge = "Update download failed: the answer is larger than allowed";
    const std::pair<Answer, const char *> cases[] = {
        {answer(200, package.chopped(1) + "!"), "Update download failed verification"},
        {answer(200, package.chopped(1)), "Update download failed verification"},
        {answer(200, package + "!"), tooLarge},
        {compressed(package + package), tooLarge},
        {halfOf(package, true), "Update download failed: "},
        {answer(401, "no"), "Update download failed: private access was denied"},
        {answer(302, {}, "Location: " + elsewhere.url("/kest.tar").toUtf8() + "\r\n"), "Update download failed: "},
        {compressed(package), verified},
    };
    for (const auto &c : cases) {
        download = c.first;
        EXPECT_TRUE(fetch().starts_with(c.second)) << "case " << &c - cases << ": " << settled();
        EXPECT_EQ(downloaded(), QStringList{"kest.tar"});
        EXPECT_TRUE(contentOf(downloads.filePath("kest.tar")) == package);
    }
    EXPECT_EQ(elsewhere.connections, 0);
}

TEST_F(UpdateFeed, SwitchingTheChannelDropsTheDownloadUnderWay)
{
    download = halfOf(package, false);
    ASSERT_EQ(check(), available);
    QObject::connect(&*updates, &KestUpdateController::changed, [&] {
        if (updates->downloadProgress() > 0)
            updates->setChannel(" Private ");
    });
    server.handle = [&](const HttpsServer::Request &, QTcpSocket &socket) {
        download(socket);
        QTimer::singleShot(300, &socket, [&socket] { socket.write("more"); }); // Qt reports progress only now and then.
    };
    EXPECT_EQ(fetch(), "Ready to check the private channel");
    EXPECT_FALSE(updates->updateAvailable());
    EXPECT_EQ(downloaded(), QStringList());
    EXPECT_EQ(KestUpdateController().channel(), "private");
}

TEST_F(UpdateFeed, SaysWhenTheDownloadHasNoPlace)
{
    ASSERT_EQ(check(), available);
    write(home.filePath("Downloads"), "no folder");
    EXPECT_EQ(fetch(), "Could not create the update download folder");
    ASSERT_TRUE(QFile::rename(home.filePath("Downloads"), home.filePath("precious")) && downloads.mkpath("."));
    ASSERT_TRUE(QFile::link(home.filePath("precious"), downloads.filePath("kest.tar")));
    EXPECT_EQ(fetch(), "Could not open the update download");
    EXPECT_EQ(contentOf(home.filePath("precious")), "no folder");
}

TEST_F(UpdateFeed, TokenReachesThePrivateFeedAndNothingElse)
{
    updates->setChannel("private");
    updates->setSessionAccessToken("  ");
    EXPECT_EQ(check(), "Private channel access token required");
    updates->setSessionAccessToken(" open-sesame ");
    publish("private");
    ASSERT_EQ(check(), available);
    ASSERT_EQ(fetch(), verified);
    updates->setChannel("stable");
    publish();
    ASSERT_EQ(check(), available);
    ASSERT_EQ(fetch(), verified);

    QByteArrayList sent;
    for (const HttpsServer::Request &request : std::as_const(server.requests))
        sent.append(request.headers.value("authorization"));
    EXPECT_EQ(sent, (QByteArrayList{"Bearer open-sesame", "Bearer open-sesame", "", ""}));
    QDirIterator stored(QFileInfo(isolatedDataRoot()).path(), QDir::Files, QDirIterator::Subdirectories);
    ASSERT_TRUE(stored.hasNext());
    while (stored.hasNext())
        EXPECT_FALSE(contentOf(stored.next()).contains("open-sesame")) << qPrintable(stored.filePath());
}

TEST_F(UpdateFeed, TokenFileIsASmallRegularFileOrALinkToOne)
{
    write(home.filePath("small"), QByteArray("token").leftJustified(64 << 10, '\n'));
    write(home.filePath("large"), QByteArray("token").leftJustified((64 << 10) + 1, '\n'));
    ASSERT_TRUE(QFile::link("small", home.filePath("link")));
    ASSERT_EQ(mkfifo(qPrintable(home.filePath("pipe")), 0600), 0);
    for (const auto &[name, usable] :
         {std::pair{"small", true}, {"link", true}, {"large", false}, {"pipe", false}, {"missing", false}}) {
        qputenv("KEST_UPDATE_ACCESS_TOKEN_FILE", home.filePath(name).toUtf8());
        EXPECT_EQ(updates->accessConfigured(), usable) << name;
    }
}

TEST_F(UpdateFeed, NumbersAreInstalledWithAReceiptUnlessTheTestIsByHand)
{
    const QString installed = home.filePath("test/installed/update-test-numbers.json");
    qputenv("KEST_UPDATE_TEST_ROOT", home.filePath("test").toUtf8());
    qputenv("KEST_UPDATE_TEST_READY_ONLY", "1");
    qputenv("KEST_UPDATE_ACCESS_TOKEN", "token");
    updates.emplace(publisher.trustFile());
    EXPECT_EQ(updates->channel(), "private");
    publishNumbers("[1, -1000000]");
    ASSERT_EQ(check(), available);
    EXPECT_EQ(fetch(), "Mock update ready. Installation and restart are disabled.");
    EXPECT_EQ(updates->downloadedPath(), home.filePath("test/downloads/Kest Updates/numbers.json"));
    EXPECT_TRUE(updates->installationBlockReason().startsWith("This mock update"));
    EXPECT_FALSE(QFile::exists(installed));

    qunsetenv("KEST_UPDATE_TEST_READY_ONLY");
    EXPECT_EQ(fetch(), "Update system test passed. Numeric canary installed.");
    EXPECT_EQ(updates->downloadedPath(), installed);
    const auto receipt = QJsonDocument::fromJson(contentOf(home.filePath("test/receipts/update-test-numbers.json")));
    EXPECT_EQ(receipt["numberCount"], 2);
    EXPECT_EQ(receipt["sha256"], artifact.value("sha256"));

    const std::pair<QByteArray, std::string> refused[] = {
        {"{}", "Test payload must be a JSON array"},
        {"[0" + QByteArray(",0").repeated(256) + "]", "Test payload must contain 1 to 256 numbers"},
        {R"([1, "2"])", "Test payload values must be integers"},
        {"[2.5]", "Test payload values must be bounded integers"},
        {"[-1000001]", "Test payload values must be bounded integers"},
        {QByteArray("[1]").leftJustified(65537), "Test payload exceeds 64 KiB"},
    };
    for (const auto &[numbers, reason] : refused) {
        publishNumbers(numbers);
        ASSERT_EQ(check(), available);
        EXPECT_EQ(fetch(), "Verified test update was not installed: " + reason);
    }
    EXPECT_EQ(contentOf(installed), "[1, -1000000]");
}
