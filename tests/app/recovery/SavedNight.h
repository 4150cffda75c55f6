#pragma once
#include "AppTest.h"
#include "TestFiles.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "recovery/EventRecovery.h"
#include "recovery/RecoveryArchives.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"

#include <QDir>
#include <QFile>
#include <QTest>

namespace kest::test {

using namespace kest::qtquick;

/// A night whose event is saved, and whatever other nights have left on disk.
struct Night : testing::Test
{
    QTemporaryDir songs;
    EventRecoveryPaths paths = eventRecoveryPaths();
    std::unique_ptr<KestQtQuickOperatorState> state;

    Night()
    {
        QDir(paths.archivesFolder).removeRecursively();
        QDir(paths.sessionHistoryFolder).removeRecursively();
        begin();
        state->recovery->settings.automaticallyLoadLastSession = true;
    }
    /// The program starts; what it wants to bring back is back.
    void begin()
    {
        start();
        awaitRestore();
    }
    void awaitRestore()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !state->recovery->isPreparingRestore(); }));
    }
    void start()
    {
        state = std::make_unique<KestQtQuickOperatorState>();
        state->session->confirmSessionReady();
        state->rotation->settings.singerRotationInsertMode = "alwaysLast";
    }
    /// The program dies: what it would still write at its end is not written.
    void crash()
    {
        QByteArray files[2];
        const QString names[] = {paths.recoveryFile, paths.backupFile};
        for (int i = 0; i < 2; ++i)
            files[i] = contentOf(names[i]);
        state.reset();
        for (int i = 0; i < 2; ++i)
            write(names[i], files[i]);
    }

    static void write(const QString &path, const QByteArray &bytes)
    {
        QFile file(path);
        QDir().mkpath(QFileInfo(path).path());
        if (bytes.isEmpty())
            file.remove();
        else if (file.open(QIODevice::WriteOnly))
            file.write(bytes);
    }
    /// An event of an earlier night with one singer.
    static QByteArray saved(const char *singer, const char *more = "")
    {
        return uR"({"schemaVersion":2,"singers":[{"id":7,"name":"%1"}]%2})"_s.arg(singer, more).toUtf8();
    }

    int song(const QString &title)
    {
        const QString path = songs.filePath(title + ".mp3");
        write(path, "sound");
        write(songs.filePath(title + ".cdg"), "lyrics");
        return kest_core_add_song_with_metadata(state->core.get(), path.toUtf8(), title.toUtf8(), "Artist", "mp3",
                                                "SC");
    }
    int sing(const QString &name, const QStringList &titles)
    {
        EXPECT_TRUE(state->rotation->addSinger(name)) << status();
        const int singer = state->rotation->selectedSingerId();
        QList<int> ids;
        for (const QString &title : titles)
            ids.append(song(title));
        state->queueing->queueSongIdsForSinger({ids, singer}, false);
        return singer;
    }
    std::string singers() const
    {
        QStringList names;
        for (int i = 0; i < kest_core_singer_count(state->core.get()); ++i)
            names.append(coreText(kest_core_singer_name(state->core.get(), i)));
        return names.join(u' ').toStdString();
    }
    /// All that the window shows of singers, queue and history, but for the ids, which a restore gives anew, and what
    /// the loaded song tells.
    std::string rows() const
    {
        std::string rows;
        for (const char *list : {"singerRows", "queueRows", "historyRows"}) {
            for (const QVariant &shown : state->property(list).toList()) {
                QJsonObject row = QJsonObject::fromVariantMap(shown.toMap());
                for (const char *key : {"id", "actionQueueId", "songId", "badge", "songLength", "timingNote"})
                    row.remove(QLatin1String(key));
                rows += QJsonDocument(row).toJson(QJsonDocument::Compact).toStdString() + '\n';
            }
        }
        return rows;
    }
    std::string status() const { return state->property("status").toString().toStdString(); }
    QString recoveryLight() const
    {
        for (const QVariant &row : state->property("tonightBarRows").toList()) {
            if (row.toMap()["id"] == "recovery")
                return row.toMap()["state"].toString();
        }
        return {};
    }

    /// The singers of every archived event.
    std::string archived() const
    {
        RecoveryArchiveListing listing;
        listRecoveryArchives(listing, paths.archivesFolder, false);
        QStringList names;
        for (const QVariant &row : listing.rows)
            names.append(row.toMap()["preview"].toString());
        names.sort();
        return names.join(u' ').toStdString();
    }
    bool saveNow()
    {
        state->recovery->saveEventRecovery();
        return state->recovery->flushRecoveryWriter(true);
    }
};

} // namespace kest::test
