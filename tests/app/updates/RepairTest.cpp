#include "InterruptedUpdate.h"
#include "platform/ProcessLock.h"
#include "updates/KestUpdateController.h"
#include "updates/UpdateRepair.h"
#include "updates/UpdateTransaction.h"

#include <QScopeGuard>

using namespace kest::qtquick;
using namespace kest::test;
using Update = kest::test::InterruptedUpdate;

namespace {

using Harm = void (*)(Update &);

std::string errorOfInspection(const QString &folder)
{
    const QJsonObject report = inspectUpdateRepair(folder);
    EXPECT_EQ(report["dataVerified"].toBool(), report["error"].toString().isEmpty());
    return report["error"].toString().toStdString();
}

void replaceByLink(Update &update, const QString &path)
{
    const QString moved = update.root + "/moved";
    ASSERT_TRUE(QDir().rename(path, moved) && QFile::link(moved, path));
}

} // namespace

TEST(UpdateRepair, AnyRecordKeepsTheShowClosedAndSaysWhy)
{
    const struct
    {
        QByteArray record;
        const char *message;
    } cases[] = {
        {R"({"schemaVersion":1,"state":"restoring"})", "An update repair was interrupted."},
        {R"({"schemaVersion":1,"state":"data-restored"})", "The saved checkpoint has been restored."},
        {QByteArray(R"({"schemaVersion":1})").leftJustified(16384), "An update repair needs review"},
        {QByteArray(R"({"schemaVersion":1})").leftJustified(16385), "The update repair record cannot be read."},
        {R"({"schemaVersion":2,"state":"restoring"})", "The update repair record is invalid."},
        {"", "The update repair record is invalid."},
    };
    QTemporaryDir root;
    const QString path = root.filePath("update-data-repair.json");
    QString message;
    EXPECT_FALSE(readUpdateRepairRecord(root.path(), message));
    for (const auto &c : cases) {
        write(path, c.record);
        EXPECT_TRUE(readUpdateRepairRecord(root.path(), message));
        EXPECT_TRUE(message.startsWith(c.message)) << qPrintable(message);
    }
    ASSERT_TRUE(QFile::remove(path) && QFile::link(root.filePath("nowhere"), path));
    EXPECT_TRUE(readUpdateRepairRecord(root.path(), message));
    EXPECT_TRUE(message.contains("cannot be read"));
}

TEST(UpdateRepair, InspectsOnlyAFolderThatNobodyUses)
{
    Update update;
    update.save();
    ASSERT_TRUE(QFile::link(update.root, update.root + "/link"));
    for (const QString &folder : {QDir::current().relativeFilePath(update.root), update.root + "/missing",
                                  update.root + "/link", update.root + "/link/", update.snapshot + "/receipt.json"})
        EXPECT_EQ(errorOfInspection(folder), "Update repair root is invalid") << qPrintable(folder);
    {
        const ProcessLock show(update.root + "/event-recovery.json.lock");
        EXPECT_EQ(errorOfInspection(update.root), "Close the Kest process that owns this event before repair");
    }
    EXPECT_EQ(errorOfInspection(update.root + "/"), "");
    EXPECT_TRUE(ProcessLock(update.root + "/event-recovery.json.lock").held());
}

TEST(UpdateRepair, RecordsThatMakeNoSenseAreNotTrusted)
{
    const char *invalid = "The update transaction record is invalid; preserve it for repair";
    const char *unbound = "Update recovery data lacks a verified transaction binding";
    const char *limits = "Update snapshot component limits are invalid";
    // clang-format off
    const struct { Harm harm; const char *error; } cases[] = {
        {[](Update &u) { u.transaction["id"] = "{5F0C2A9E-7D41-4B6A-9C3E-1A2B3C4D5E6F}"; }, ""},
        {[](Update &u) { u.transaction["targetVersion"] = "1.02.3"; }, ""},
        {[](Update &u) { u.transaction["targetVersion"] = "2.0.0"; }, invalid},
        {[](Update &u) { u.transaction["targetVersion"] = "1.0.1\n"; }, invalid},
        {[](Update &u) { u.transaction["id"] = "00000000-0000-0000-0000-000000000000"; }, invalid},
        {[](Update &u) { u.transaction["id"] = "5f0c2a9e-7d41-4b6a-9c3e-1a2b3c4d5e6fxx"; }, invalid},
        {[](Update &u) { u.transaction["sha256"] = QString(64, 'A'); }, invalid},
        {[](Update &u) { u.transaction["state"] = "done"; }, invalid},
        {[](Update &u) { u.transaction["note"] = QString(8192, 'x'); },
         "The update transaction must be a regular unlinked bounded file; preserve it for repair"},
        {[](Update &u) { u.transaction["state"] = "startup-confirmed"; }, "No interrupted update is pending repair"},
        {[](Update &u) { u.transaction["previousDataPath"] = u.snapshot = u.root + "/elsewhere"; }, unbound},
        {[](Update &u) { u.transaction["previousDataPath"] = u.snapshot + "/../prepared-abc123"; }, unbound},
        {[](Update &u) { u.receipt["installedVersion"] = "1.0.121"; }, "Update data receipt identity is invalid"},
        {[](Update &u) {
             u.receipt["components"] = QJsonObject{{"../../update-transaction.json", u.eventEntry}};
             QDir().mkpath(u.snapshot + "/makes-up-the-number");
         }, "Update snapshot component is invalid"},
        {[](Update &u) { u.eventEntry["size"] = 1.5; }, limits},
        {[](Update &u) { u.eventEntry["size"] = "600000"; }, limits},
        {[](Update &u) { u.event.chop(1); }, "Update snapshot component is unavailable or changed"},
        {[](Update &u) { u.event.back() = '!'; }, "Update snapshot component hash differs"},
        {[](Update &u) { u.locations["schemaVersion"] = 2; }, "Update source locations schema is invalid"},
        {[](Update &u) { u.locations["sessionHistory"] = "/a/../b"; }, "Update source location is invalid"},
        {[](Update &u) { u.locations.remove("qtSettings"); }, "Update settings backend identity is invalid"},
    };
    // clang-format on
    for (const auto &c : cases) {
        Update update;
        c.harm(update);
        update.save();
        EXPECT_EQ(errorOfInspection(update.root), c.error) << "case " << &c - cases;
    }
}

TEST(UpdateRepair, FilesChangedAfterTheHandOffAreNotTrusted)
{
    // clang-format off
    const struct { Harm harm; const char *error; } cases[] = {
        {[](Update &u) { QFile::remove(u.root + "/update-transaction.json"); }, "No interrupted update is pending repair"},
        {[](Update &u) { replaceByLink(u, u.root + "/update-transaction.json"); },
         "The update transaction must be a regular unlinked bounded file; preserve it for repair"},
        {[](Update &u) { replaceByLink(u, u.root + "/update-data-snapshots"); },
         "Update recovery data lacks a verified transaction binding"},
        {[](Update &u) { replaceByLink(u, u.snapshot + "/receipt.json"); }, "Update recovery receipt is unavailable"},
        {[](Update &u) { write(u.snapshot + "/receipt.json", Update::text(u.receipt) + ' '); },
         "Update recovery receipt differs from the recorded transaction"},
        {[](Update &u) { write(u.snapshot + "/.hidden", ""); }, "Update snapshot contains unexpected files"},
        {[](Update &u) { replaceByLink(u, u.snapshot + "/event-recovery.json"); },
         "Update snapshot component is unavailable or changed"},
    };
    // clang-format on
    for (const auto &c : cases) {
        Update update;
        update.save();
        c.harm(update);
        EXPECT_EQ(errorOfInspection(update.root), c.error) << "case " << &c - cases;
    }
}

TEST(UpdateRepair, DataOfAnotherInstallationIsIntactButNotOurs)
{
    const QDir settings = QFileInfo(qEnvironmentVariable("KEST_PORTABLE_SETTINGS_PATH")).dir();
    QJsonObject otherStore = Update::backend();
    otherStore["fileName"] = "/etc/other.conf";
    const struct
    {
        const char *key;
        QJsonValue value;
        const char *error;
    } cases[] = {
        {"note", "harmless", ""},
        {"eventRecovery", settings.filePath("event-recovery.json"),
         "Retained eventRecovery location does not match the current repair destination"},
        {"profileSecurity", settings.filePath("other.kest"),
         "Retained profileSecurity location does not match the current repair destination"},
        {"recoveryArchives", settings.filePath("recovery-archives"),
         "Retained history location does not belong to this event"},
        {"qtSettings", otherStore, "Retained settings backend does not match this Kest configuration"},
    };
    for (const auto &c : cases) {
        Update update;
        update.locations["portableSettings"] = settings.filePath("kest.json");
        update.locations["profileSecurity"] = settings.filePath("profile-security.kest");
        update.locations[c.key] = c.value;
        update.save();
        const QJsonObject report = inspectUpdateRepair(update.root);
        EXPECT_TRUE(report["dataVerified"].toBool()) << c.key;
        EXPECT_EQ(report["destinationsVerified"].toBool(), !*c.error) << c.key;
        EXPECT_EQ(report["destinationsError"].toString().toStdString(), c.error);
    }
}

TEST(UpdateTransaction, OnlyTheExpectedBuildConfirmsIt)
{
    Update update;
    EXPECT_TRUE(confirmUpdateTransaction(update.root, "1.0.123"));
    EXPECT_FALSE(QFile::exists(updateTransactionFilePath(update.root)));
    update.save();
    QString error;
    EXPECT_FALSE(confirmUpdateTransaction(update.root, "1.0.122", &error));
    EXPECT_TRUE(error.startsWith("Update to 1.0.123 has not completed; running 1.0.122.")) << qPrintable(error);
    EXPECT_EQ(readUpdateTransaction(update.root), update.transaction);

    EXPECT_TRUE(confirmUpdateTransaction(update.root, "1.0.123", &error));
    QJsonObject confirmed = readUpdateTransaction(update.root);
    EXPECT_TRUE(confirmed.take("updatedAt").toString().endsWith('Z'));
    update.transaction["state"] = "startup-confirmed";
    EXPECT_EQ(confirmed, update.transaction);

    write(updateTransactionFilePath(update.root), "{");
    EXPECT_FALSE(confirmUpdateTransaction(update.root, "1.0.123"));
    EXPECT_EQ(QFileInfo(updateTransactionFilePath(update.root)).size(), 1);
}

TEST(UpdateTransaction, ControllerTellsWhatBecameOfTheLastUpdate)
{
    const auto restore =
        qScopeGuard([root = qgetenv("KEST_UI_SMOKE_DATA_ROOT")] { qputenv("KEST_UI_SMOKE_DATA_ROOT", root); });
    const struct
    {
        const char *state, *target, *atStart, *confirmed;
    } cases[] = {
        {"handoff-pending", KEST_VERSION, "awaits healthy startup confirmation", "started successfully"},
        {"handoff-pending", "1.999.0", "update to 1.999.0 did not complete", "update to 1.999.0 did not complete"},
        {"cancelled", KEST_VERSION, "Update checks are off", "Update checks are off"},
        {"done", KEST_VERSION, "record is invalid", "record is invalid"},
    };
    for (const auto &c : cases) {
        Update update;
        update.transaction["state"] = c.state;
        update.transaction["targetVersion"] = c.target;
        update.save();
        qputenv("KEST_UI_SMOKE_DATA_ROOT", update.root.toUtf8());
        KestUpdateController updates;
        EXPECT_TRUE(updates.status().contains(c.atStart)) << qPrintable(updates.status());
        updates.confirmHealthyStartup();
        EXPECT_TRUE(updates.status().contains(c.confirmed)) << qPrintable(updates.status());
    }
}
