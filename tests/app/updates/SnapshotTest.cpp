#include "EventFixture.h"
#include "InterruptedUpdate.h"
#include "base/Version.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "updates/RetainedSettings.h"
#include "updates/UpdateDataSnapshot.h"
#include "updates/UpdatePreparation.h"
#include "updates/UpdateRepair.h"

#include <QDataStream>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;
using Update = kest::test::InterruptedUpdate;

TEST(UpdateSnapshot, HoldsTonightsEventAndPassesTheRepairInspection)
{
    QString snapshot, error;
    {
        KestQtQuickOperatorState state;
        state.session->confirmSessionReady();
        ASSERT_TRUE(state.rotation->addSinger("Last Minute"));
        ASSERT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }, 20000));
        QFile::remove(portableSettingsFilePath()); // Nothing in it has changed, and yet it must be written.
        ASSERT_TRUE(prepareUpdateDataSnapshot(state, snapshot, &error)) << qPrintable(error);
    }
    EXPECT_TRUE(readWholeFile(snapshot + "/event-recovery.json", 1 << 20).bytes.contains("Last Minute"));
    for (const QFileInfo &entry : QDir(snapshot).entryInfoList())
        EXPECT_FALSE(entry.permissions() & (QFile::ReadGroup | QFile::ReadOther)) << qPrintable(entry.fileName());

    const QString root = QDir(isolatedDataRoot()).canonicalPath(), record = root + "/update-transaction.json";
    QJsonObject transaction = Update().transaction;
    transaction["installedVersion"] = appVersion();
    transaction["previousDataPath"] = snapshot;
    transaction["previousDataReceiptSha256"] =
        Update::entry(readWholeFile(snapshot + "/receipt.json", 1 << 20).bytes).value("sha256");
    write(record, Update::text(transaction));
    const QJsonObject report = inspectUpdateRepair(root);
    QFile::remove(record);
    EXPECT_TRUE(report["dataVerified"].toBool()) << Update::text(report).constData();
    EXPECT_TRUE(validateRetainedSourceLocations(snapshot,
                                                {{"eventRecovery", root + "/event-recovery.json"},
                                                 {"portableSettings", portableSettingsFilePath()},
                                                 {"profileSecurity", profileSecurityStorePath(root)}},
                                                QSettings(), &error))
        << qPrintable(error);
}

TEST(UpdateSnapshot, RefusalLeavesNoFolder)
{
    const QTemporaryDir folder;
    const QString root = QDir(folder.path()).canonicalPath();
    ASSERT_TRUE(QFile::link(root, root + "/link"));
    const SnapshotComponents one{{"a", "1"}};
    const struct
    {
        QString root, version;
        SnapshotComponents components;
        const char *error;
    } cases[] = {
        {root, "1.01.0", one, "Invalid update snapshot identity or file count"},
        {root, "1.0.0", {}, "Invalid update snapshot identity or file count"},
        {root, "1.0.0", {{"../a", "1"}}, "Invalid update snapshot filename"},
        {root, "1.0.0", {{"a\n", "1"}}, "Invalid update snapshot filename"},
        {root, "1.0.0", {{"receipt.json", "1"}}, "Invalid update snapshot filename"},
        {root, "1.0.0", {{"a", "1"}, {"b", QByteArray(64 << 20, 'b')}}, "Update snapshot exceeds 64 MiB"},
        {root + "/", "1.0.0", one, "Update snapshot root must be an absolute clean directory"},
        {root + "/link", "1.0.0", one, "Update snapshot root contains an unavailable or linked directory"},
    };
    const QDir store(root + "/update-data-snapshots");
    QString error;
    for (const auto &c : cases) {
        EXPECT_EQ(createUpdateDataSnapshot(c.root, c.version, c.components, &error), "");
        EXPECT_EQ(error.toStdString(), c.error);
        EXPECT_FALSE(store.exists());
    }
    for (int i = 0; i < 31; ++i)
        ASSERT_TRUE(store.mkpath(u".%1"_s.arg(i)));
    EXPECT_TRUE(verifyUpdateDataSnapshot(createUpdateDataSnapshot(root, "1.0.0", one), "1.0.0"));
    EXPECT_EQ(createUpdateDataSnapshot(root, "1.0.0", one, &error), "");
    EXPECT_EQ(error, "Update snapshot retention limit reached; preserve existing recovery data");
}

TEST(RetainedSettings, KeepTheEmptyListThatAnEarlierRunLeft)
{
    const QTemporaryDir folder;
    write(folder.filePath("kest.ini"), "[filler]\ntracks=@Invalid()\nnames=a, b\nmode=off\n");
    QSettings store(folder.filePath("kest.ini"), QSettings::IniFormat);
    QVariantMap entries;
    ASSERT_TRUE(readRetainedSettings(exportRetainedSettings(store).value_or(QByteArray()), &entries));
    EXPECT_EQ(entries,
              (QVariantMap{
                  {"filler/tracks", QStringList()}, {"filler/names", QStringList{"a", "b"}}, {"filler/mode", "off"}}));
}

TEST(RetainedSettings, DamagedExportGivesNothing)
{
    const auto exported = [](qint32 count, const QList<std::pair<QString, QVariant>> &entries) {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        stream.setVersion(QDataStream::Qt_6_0);
        stream << qint32(1) << count;
        for (const auto &[key, value] : entries)
            stream << key << value;
        return bytes;
    };
    const std::pair<QByteArray, const char *> cases[] = {
        {exported(-1, {}), "Retained settings schema or count is invalid"},
        {exported(10001, {}), "Retained settings schema or count is invalid"},
        {exported(2, {{"a", 1}}), "Retained settings entry is invalid"},
        {exported(2, {{"a", 1}, {"a", 2}}), "Retained settings entry is invalid"},
        {exported(1, {{"a", QVariant()}}), "Retained settings entry is invalid"},
        {exported(1, {{"a", 1}}) + '!', "Retained settings contain trailing data"},
    };
    for (const auto &[bytes, reason] : cases) {
        QVariantMap entries{{"stale", 1}};
        QString error;
        EXPECT_FALSE(readRetainedSettings(bytes, &entries, &error));
        EXPECT_EQ(error.toStdString(), reason);
        EXPECT_TRUE(entries.isEmpty());
    }
}
