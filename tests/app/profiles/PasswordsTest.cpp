#include "profiles/ProfilePasswords.h"

#include <QCryptographicHash>

#include <gtest/gtest.h>

using namespace kest::qtquick;

namespace {

QJsonObject storeWith(const QJsonObject &record)
{
    return {{"profiles", QJsonObject{{"a", record}}}};
}

const QJsonObject profile{{"id", "a"}};

} // namespace

TEST(ProfilePasswords, SaltedHashFollowsItsRounds)
{
    const QByteArray salt = "0123456789abcdef";
    const auto sha256 = [](const QByteArray &bytes) {
        return QCryptographicHash::hash(bytes, QCryptographicHash::Sha256);
    };
    const QByteArray once = sha256(salt + "süß"), twice = sha256(once + salt + "süß");
    EXPECT_EQ(saltedPasswordHash("süß", salt, 1), QString::fromLatin1(once.toHex()));
    EXPECT_EQ(saltedPasswordHash("süß", salt, -5), QString::fromLatin1(once.toHex()));
    EXPECT_EQ(saltedPasswordHash("süß", salt, 2), QString::fromLatin1(twice.toHex()));
    EXPECT_EQ(saltedPasswordHash("süß", salt, 300'000), saltedPasswordHash("süß", salt, 250'000));
}

TEST(ProfilePasswords, OnlyTheRightPasswordOpens)
{
    const QJsonObject record = makePasswordRecord("secret"), same = makePasswordRecord("secret");
    EXPECT_NE(record["salt"], same["salt"]);
    QJsonObject shouting = record, unknown = record, empty = record;
    shouting["hash"] = record["hash"].toString().toUpper();
    unknown["algorithm"] = "rot13";
    empty["hash"] = "";
    const QJsonObject legacy = legacyPasswordRecord(legacyPasswordHash("secret").toUpper());
    const struct
    {
        const char *name;
        QJsonObject record;
        QString password;
        bool opens;
    } cases[] = {
        {"right", record, "secret", true},
        {"wrong", record, "Secret", false},
        {"empty", record, "", false},
        {"upper-case digits", shouting, "secret", true},
        {"unknown algorithm", unknown, "secret", false},
        {"no hash", empty, "", false},
        {"legacy", legacy, "secret", true},
        {"legacy, empty", legacy, "", false},
        {"no record", {}, "anything", true},
    };
    for (const auto &c : cases)
        EXPECT_EQ(verifyProfilePassword(storeWith(c.record), profile, c.password), c.opens) << c.name;
    EXPECT_TRUE(hasProfilePassword(storeWith(record), "a"));
    EXPECT_FALSE(hasProfilePassword(storeWith({}), "a"));
    EXPECT_TRUE(legacyPasswordRecord(QString(63, 'a')).isEmpty());
}
