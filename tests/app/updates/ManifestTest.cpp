#include "UpdatePublisher.h"
#include "updates/UpdateManifest.h"

#include <gtest/gtest.h>

using namespace kest::qtquick;
using kest::test::UpdatePublisher;

namespace {

struct UpdateManifest : testing::Test
{
    UpdatePublisher publisher;
    const QJsonObject artifact = publisher.artifact("https://Feed.example:443/a/Kest%201.tar", "package");
    const QJsonObject payload = publisher.payload(artifact);
    std::optional<UpdateOffer> offer;

    /// The refusal; empty when there is an offer.
    std::string read(const QJsonObject &envelope)
    {
        QString error;
        const UpdateQuery query{"stable", QUrl("https://feed.example/kest-update.json"), "1.0.123", "linux"};
        offer = readUpdateManifest(publisher.text(envelope), publisher.keys(), query, &error);
        EXPECT_EQ(offer.has_value(), error.isEmpty());
        return error.toStdString();
    }
};

QJsonObject with(QJsonObject object, const char *key, const QJsonValue &value)
{
    object[key] = value;
    return object;
}

} // namespace

TEST_F(UpdateManifest, IsBelievedOnlyAsItsOwnChannelsKeySignedIt)
{
    const QJsonObject good = publisher.sign(payload), signature = good["signature"].toObject();
    const QJsonObject other = with(payload, "version", "1.999.1");
    const char *badForm = "Update signature or trusted key is invalid";
    const char *forged = "Update signature verification failed";
    const char *differs = "Update envelope does not match its signed payload";
    const std::pair<QJsonObject, const char *> cases[] = {
        {good, ""},
        {with(good, "schemaVersion", 1), "A signed update manifest is required"},
        {payload, badForm},
        {with(good, "signature", with(signature, "keyId", "somebody")), badForm},
        {with(good, "signature", with(signature, "algorithm", "Ed25519")), badForm},
        {with(good, "signature", with(signature, "value", signature["value"].toString() + "==")), badForm},
        {with(good, "signedPayload", good["signedPayload"].toString() + "\n"), badForm},
        {with(good, "signedPayload", "QR"), badForm}, // "A", with unused bits set
        {publisher.sign(with(payload, "notes", QString(256 << 10, 'n'))), badForm},
        {with(publisher.sign(other), "signature", signature), forged},
        {UpdatePublisher().sign(payload), forged},
        {with(publisher.sign(with(payload, "schemaVersion", 3)), "schemaVersion", 2),
         "Signed update payload is invalid"},
        {with(good, "version", "1.999.1"), differs},
        {with(good, "url", "https://feed.example/other"), differs},
        {publisher.sign(payload, "private"), "Signing key is not authorized for this channel"},
        {publisher.sign(with(payload, "channel", "private"), "private"),
         "Signed manifest has an invalid product, channel, or version"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(read(c.first), c.second) << "case " << &c - cases;
}

TEST_F(UpdateManifest, MustNameAReachableReleaseOfThisProduct)
{
    const char *identity = "Signed manifest has an invalid product, channel, or version";
    const char *path = "Update metadata expired or requires a different upgrade path";
    const std::tuple<const char *, QJsonValue, const char *> cases[] = {
        {"version", "1.10.7", ""},
        {"product", "Kest", identity},
        {"version", "1.2", identity},
        {"version", "1.02.3", identity},
        {"version", "2.0.0", identity},
        {"version", "1.2.3\n", identity},
        {"version", "1.99999999999.0", identity},
        {"minimumCompatibleVersion", "1.0.123", ""},
        {"minimumCompatibleVersion", "1.0.124", path},
        {"minimumCompatibleVersion", "1.99999999999.0", path},
        {"expiresAt", QDateTime::currentDateTimeUtc().toString(Qt::ISODate), path},
        {"expiresAt", "tomorrow", path},
    };
    for (const auto &[key, value, refusal] : cases)
        EXPECT_EQ(read(publisher.sign(with(payload, key, value))), refusal) << qPrintable(value.toString());
}

TEST_F(UpdateManifest, ArtifactIsOfBoundedSizeAndOnTheFeedsOwnServer)
{
    const char *size = "Update artifact size is invalid";
    const char *unusable = "Update manifest has no valid artifact for this computer";
    const std::tuple<const char *, QJsonValue, const char *> cases[] = {
        {"sizeBytes", qint64(2147483648), ""},
        {"sizeBytes", qint64(2147483649), size},
        {"sizeBytes", 0, size},
        {"sizeBytes", 1.5, size},
        {"sizeBytes", "7", size},
        {"platform", "windows", size},
        {"url", "http://feed.example:443/a", unusable},
        {"url", "https://feed.example.net/a", unusable},
        {"url", "https://feed.example:444/a", unusable},
        {"url", "https://me@feed.example/a", unusable},
        {"sha256", QString(64, 'a') + "\n", unusable},
    };
    for (const auto &[key, value, refusal] : cases) {
        EXPECT_EQ(read(publisher.sign(publisher.payload(with(artifact, key, value)))), refusal)
            << key << " " << qPrintable(value.toVariant().toString());
    }
}

TEST_F(UpdateManifest, OffersTheFirstArtifactThatFitsUnderANameThatIsNoPath)
{
    const QJsonObject ours =
        with(with(artifact, "platform", "Linux"), "architecture", updateArchitectureName().toUpper());
    const QJsonArray artifacts{with(ours, "platform", "windows"), with(ours, "architecture", "vax"),
                               with(with(ours, "fileName", "../../.profile"), "sha256", QString(64, 'F')), artifact};
    ASSERT_EQ(read(publisher.sign(with(payload, "artifacts", artifacts))), "");
    EXPECT_EQ(offer->fileName, ".profile");
    EXPECT_EQ(offer->sha256, QString(64, 'f'));

    QJsonObject flat = with(payload, "artifacts", QJsonArray());
    for (const QString &key : artifact.keys())
        flat[key] = artifact[key];
    ASSERT_EQ(read(publisher.sign(flat)), "");
    EXPECT_EQ(offer->fileName, "Kest 1.tar");
}
