#include "profiles/ProfileSecurityStore.h"

#include "operator/KestQtQuickOperatorState.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfilePasswords.h"
#include "reports/SessionHistory.h"
#include "settings/Settings.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QMessageAuthenticationCode>
#include <QSettings>
#include <QTest>

#include <gtest/gtest.h>

#include <csignal>
#include <memory>

#include <sys/resource.h>

using namespace kest::qtquick;

namespace {

/// No file can grow while it lives.
struct FullDisk
{
    rlimit before = {};

    FullDisk()
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit nothing{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &nothing);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
};

struct SecurityStoreTest : testing::Test
{
    const QString path = profileSecurityStorePath({});
    std::unique_ptr<KestQtQuickOperatorState> state;

    void restart()
    {
        state.reset();
        state = std::make_unique<KestQtQuickOperatorState>();
    }
    void stop() { state.reset(); }
    QByteArray file() const
    {
        QFile stored(path);
        return stored.open(QIODevice::ReadOnly) ? stored.readAll() : QByteArray();
    }
    void write(const QByteArray &bytes) const
    {
        QFile stored(path);
        ASSERT_TRUE(stored.open(QIODevice::WriteOnly));
        stored.write(bytes);
    }
    QStringList profiles() const
    {
        QStringList names;
        const QJsonArray stored = state->profiles->settings.djProfiles;
        for (const QJsonValue &profile : stored)
            names.append(profile["name"].toString());
        return names;
    }
    bool opens(const QString &password) const
    {
        const DjProfiles &djs = *state->profiles;
        return verifyProfilePassword(djs.security.document, djs.settings.djProfiles[0].toObject(), password);
    }
    /// Two profiles of an earlier version, which kept the hash in the list.
    void storeLegacyProfiles()
    {
        const QJsonArray profiles{QJsonObject{{"id", "a"},
                                              {"name", "Ann"},
                                              {"settings", QJsonObject()},
                                              {"venues", QJsonArray{QJsonObject{{"sharedRepositoryId", "bar"}}}},
                                              {"passwordHash", legacyPasswordHash("secret")}},
                                  QJsonObject{{"id", "b"}, {"name", "Bo"}, {"settings", QJsonObject()}}};
        QSettings().setValue("profiles/items", QJsonDocument(profiles).toJson(QJsonDocument::Compact));
        QSettings().setValue("profiles/sharedVenueRepositories", QByteArray(R"({"bar":{"singers":[]}})"));
    }
};

} // namespace

TEST_F(SecurityStoreTest, HashesOfEarlierVersionsMoveInAndLeaveTheList)
{
    storeLegacyProfiles();
    restart();
    EXPECT_EQ(profiles(), (QStringList{"Ann", "Bo"}));
    EXPECT_TRUE(opens("secret"));
    stop();
    EXPECT_FALSE(QSettings().value("profiles/items").toByteArray().contains("passwordHash"));
    EXPECT_FALSE(file().contains(legacyPasswordHash("secret").toLatin1()));
    EXPECT_EQ(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());
    restart();
    EXPECT_TRUE(opens("secret"));
    EXPECT_FALSE(opens("other"));
}

TEST_F(SecurityStoreTest, HashesStayInTheListUntilTheyAreSafe)
{
    restart();
    stop();
    storeLegacyProfiles();
    const auto listHoldsHash = [this] {
        return state->profiles->settings.djProfiles[0].toObject().contains("passwordHash");
    };
    {
        const FullDisk full;
        restart();
        EXPECT_TRUE(opens("secret"));
        EXPECT_FALSE(state->settings->saveAndSync());
        EXPECT_TRUE(listHoldsHash());
    }
    EXPECT_TRUE(state->settings->saveAndSync());
    EXPECT_FALSE(listHoldsHash());
    restart();
    EXPECT_TRUE(opens("secret"));
}

TEST_F(SecurityStoreTest, FullDiskIsNoSavedProfile)
{
    restart();
    const auto failed = [this] { return state->property("status") == "Could not save profiles"; };
    for (const char *password : {"", "secret"}) {
        const FullDisk full;
        state->profiles->createDJProfile("Ann", password);
        EXPECT_TRUE(QTest::qWaitFor(failed, 20000)) << password;
    }
}

TEST_F(SecurityStoreTest, FullDiskIsNoSavedOwnerPassword)
{
    restart();
    SessionHistory &history = *state->sessionHistory;
    EXPECT_TRUE(history.unlockAuditAdmin({}));
    const FullDisk full;
    EXPECT_TRUE(history.setAuditAdminPassword("key", "key"));
    EXPECT_TRUE(
        QTest::qWaitFor([this] { return state->property("status") == "Could not save owner password"; }, 20000));
}

TEST_F(SecurityStoreTest, LinkIsNeitherReadNorFollowed)
{
    const QString target = path + ".target";
    ASSERT_TRUE(ProfileSecurityStore().open(target, {{"a", makePasswordRecord("secret")}}));
    const QFile stored(target);
    const qint64 size = stored.size();
    ASSERT_TRUE(QFile::link(target, path));
    ProfileSecurityStore store;
    EXPECT_FALSE(store.open(path, {}));
    EXPECT_TRUE(store.isLocked());
    EXPECT_TRUE(store.document["profiles"].toObject().isEmpty());
    EXPECT_TRUE(QFileInfo(path).isSymLink());
    EXPECT_EQ(stored.size(), size);
}

/// Whatever happened to the passwords, the show goes on: only the profile that had one stays shut until they are back.
TEST_F(SecurityStoreTest, LostPasswordsShutNobodyElseOut)
{
    storeLegacyProfiles();
    restart();
    stop();
    const QByteArray original = file();
    for (const bool isDamaged : {true, false}) {
        isDamaged ? write("damaged") : (void)QFile::remove(path);
        restart();
        SCOPED_TRACE(isDamaged);
        EXPECT_EQ(profiles(), (QStringList{"Ann", "Bo"}));
        EXPECT_EQ(
            state->property("profileSecurityStatus"),
            u"Profile security store is %1. Kest cannot load profiles until profile-security.kest is restored."_s.arg(
                isDamaged ? u"unreadable" : u"missing"));
        EXPECT_FALSE(state->profiles->loadDJProfile(1, ""));
        EXPECT_FALSE(state->profiles->loadDJProfile(1, "secret"));
        EXPECT_TRUE(state->profiles->loadDJProfile(2, ""));
        EXPECT_TRUE(state->profiles->loadDJProfile(0, ""));
        state->profiles->completeStartupProfileSelection();
        EXPECT_FALSE(state->profiles->startupProfileSelectionRequired());
        state->profiles->createDJProfile("Cy", "new");
        EXPECT_EQ(profiles().contains("Cy"), !isDamaged) << "no password that could not be kept";
        stop();
        EXPECT_EQ(file() == "damaged", isDamaged);
    }
    restart();
    EXPECT_FALSE(state->profiles->loadDJProfile(1, "")) << "nor once there is a new store";
    write(original); // while the program runs, and saves its settings once more
    stop();
    EXPECT_EQ(file(), original);
    restart();
    EXPECT_EQ(state->profiles->profileSecurityStatus(), "");
    EXPECT_FALSE(state->profiles->loadDJProfile(1, ""));
    EXPECT_TRUE(state->profiles->loadDJProfile(1, "secret"));
    write("damaged");
    stop();
    EXPECT_EQ(file(), original) << "every save of the settings makes it whole again";
}

/// Settings of another version do not say who had a password, so nobody gets in until the store does.
TEST_F(SecurityStoreTest, EverythingOpensAgainWithTheOldStore)
{
    storeLegacyProfiles();
    restart();
    stop();
    const QByteArray original = file();
    for (const bool isDamaged : {true, false}) {
        SCOPED_TRACE(isDamaged);
        QSettings().remove("profiles/protectedIds");
        isDamaged ? write("damaged") : (void)QFile::remove(path);
        for (int start = 0; start < 2; ++start) {
            restart();
            EXPECT_FALSE(state->profiles->loadDJProfile(2, "")) << start;
            stop();
        }
        write(original);
        restart();
        EXPECT_TRUE(state->profiles->loadDJProfile(2, ""));
        EXPECT_FALSE(state->profiles->loadDJProfile(1, ""));
        EXPECT_TRUE(state->profiles->loadDJProfile(1, "secret"));
        stop();
    }
}

TEST_F(SecurityStoreTest, ShutProfileOfTheLastRunLeavesItsSettings)
{
    restart();
    state->profiles->createDJProfile("Ann", "secret");
    state->setProperty("jogSeconds", 17);
    stop();
    write("damaged");
    restart();
    EXPECT_EQ(state->profiles->selectedDJProfileId(), "default");
    EXPECT_TRUE(state->profiles->loadDJProfile(0, "")); // what Return does in the chooser
    EXPECT_EQ(state->property("jogSeconds"), 17);
}

TEST_F(SecurityStoreTest, ProfilesThatAnEarlierVersionPutAwayReturn)
{
    storeLegacyProfiles();
    {
        QSettings store;
        for (const QString key : {"profiles/items", "profiles/sharedVenueRepositories"}) {
            store.setValue(key + "BeforeLock", store.value(key));
            store.remove(key);
        }
        store.setValue("profiles/protectedIdsBeforeLock", QStringList{"a", "b"});
    }
    restart();
    EXPECT_EQ(profiles(), (QStringList{"Ann", "Bo"}));
    EXPECT_TRUE(state->venues->settings.sharedVenueRepositories.contains("bar"));
    EXPECT_TRUE(state->profiles->loadDJProfile(1, "secret"));
    EXPECT_FALSE(state->profiles->loadDJProfile(2, ""));
    state->profiles->settings.djProfiles = {};
    restart();
    EXPECT_TRUE(profiles().isEmpty()) << "deleted profiles must not come back";
}

// Whatever byte flips, the store either opens with everything in it or stays shut, and is not written.
TEST_F(SecurityStoreTest, FlippedByteLosesNothing)
{
    ProfileSecurityStore store;
    ASSERT_TRUE(store.open(path, {{"a", makePasswordRecord("secret")}}));
    const QByteArray original = file();
    int locked = 0;
    for (qsizetype at = 0; at < original.size(); ++at) {
        QByteArray damaged = original;
        damaged[at] = char(damaged[at] ^ 1);
        write(damaged);
        ProfileSecurityStore reopened;
        if (reopened.open(path, {})) {
            EXPECT_EQ(reopened.document, store.document) << at;
            continue;
        }
        ++locked;
        EXPECT_FALSE(reopened.save());
        ASSERT_EQ(file(), damaged) << at;
    }
    EXPECT_GT(locked, original.size() * 9 / 10);
}

TEST_F(SecurityStoreTest, EarlierSealsAreRenewed)
{
    const QByteArray document = R"({"profiles":{"a":{"hash":"x"}},"schema":"kest-profile-security-v1","version":2})";
    const struct
    {
        const char *schema;
        MakerIdentity identity;
        QByteArray machine;
    } seals[] = {{"kest-profile-security-envelope-v1", MakerIdentity::Earlier, thisMachine()},
                 {"kest-profile-security-envelope-v2", MakerIdentity::Current, {}}};
    for (const auto &seal : seals) {
        const QByteArray key = deriveProfileSecurityKey(seal.identity, seal.machine);
        const QByteArray ciphertext = applyProfileSecurityKeystream(document, key);
        const QByteArray mac = QMessageAuthenticationCode::hash(ciphertext, key, QCryptographicHash::Sha256);
        write(QJsonDocument(QJsonObject{{"schema", seal.schema},
                                        {"cipher", "xor-sha256-v1"},
                                        {"payload", QString::fromLatin1(ciphertext.toBase64())},
                                        {"mac", QString::fromLatin1(mac.toHex())}})
                  .toJson());
        ProfileSecurityStore store;
        ASSERT_TRUE(store.open(path, {})) << seal.schema;
        EXPECT_FALSE(store.document["profiles"].toObject().isEmpty());
        const QByteArray present = deriveProfileSecurityKey(MakerIdentity::Current, thisMachine());
        EXPECT_TRUE(file().contains(applyProfileSecurityKeystream(document, present).toBase64())) << seal.schema;
    }
}
