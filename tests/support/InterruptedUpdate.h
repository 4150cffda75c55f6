#pragma once
// An event folder as the hand-off to an update leaves it: a pending transaction, bound to a snapshot of the data.
#include "TestFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QJsonDocument>
#include <QJsonObject>
#include <QSettings>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace kest::test {

struct InterruptedUpdate
{
    QTemporaryDir folder;
    QString root = QDir(folder.path()).canonicalPath();
    QString snapshot = root + "/update-data-snapshots/prepared-abc123";

    // Each of these is written as it stands when save() is called; what binds them is added there.
    QJsonObject locations{{"schemaVersion", 1},
                          {"eventRecovery", root + "/event-recovery.json"},
                          {"portableSettings", root + "/kest.json"},
                          {"profileSecurity", root + "/profile-security.kest"},
                          {"sessionHistory", root + "/session-history"},
                          {"recoveryArchives", root + "/recovery-archives"},
                          {"qtSettings", backend()}};
    QByteArray event = QByteArray(600000, 'e');
    QJsonObject eventEntry = entry(event);
    QJsonObject receipt{{"schemaVersion", 1}, {"installedVersion", "1.0.122"}};
    QJsonObject transaction{{"schemaVersion", 1},
                            {"state", "handoff-pending"},
                            {"installedVersion", "1.0.122"},
                            {"targetVersion", "1.0.123"},
                            {"id", "5f0c2a9e-7d41-4b6a-9c3e-1a2b3c4d5e6f"},
                            {"sha256", QString(64, 'a')},
                            {"previousDataPath", snapshot}};

    void save()
    {
        QJsonObject components = receipt.value("components").toObject();
        components["event-recovery.json"] = eventEntry;
        components["source-locations.json"] = entry(text(locations));
        receipt["components"] = components;
        transaction["previousDataReceiptSha256"] = entry(text(receipt)).value("sha256");
        ASSERT_TRUE(QDir().mkpath(snapshot));
        write(snapshot + "/event-recovery.json", event);
        write(snapshot + "/source-locations.json", text(locations));
        write(snapshot + "/receipt.json", text(receipt));
        write(root + "/update-transaction.json", text(transaction));
    }

    static QJsonObject backend()
    {
        const QSettings store;
        return {{"organization", store.organizationName()},
                {"application", store.applicationName()},
                {"format", int(store.format())},
                {"scope", int(store.scope())},
                {"fileName", store.fileName()}};
    }
    static QJsonObject entry(const QByteArray &bytes)
    {
        return {{"size", bytes.size()},
                {"sha256", QString(QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex())}};
    }
    static QByteArray text(const QJsonObject &object) { return QJsonDocument(object).toJson(QJsonDocument::Compact); }
};

} // namespace kest::test
