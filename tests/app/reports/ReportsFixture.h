#pragma once
#include "EventFixture.h"
#include "recovery/EventRecovery.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

namespace kest::test {

/// A night without earlier ones, and a folder for its reports.
struct Reports : Event
{
    QTemporaryDir folder;

    Reports()
    {
        QDir(qtquick::eventRecoveryPaths().archivesFolder).removeRecursively();
        QDir(qtquick::eventRecoveryPaths().sessionHistoryFolder).removeRecursively();
    }

    void performed(const QString &singer, const QString &artist, const QString &title, double playedAt)
    {
        const QString path = u"/songs/%1.mp3"_s.arg(kest_core_history_count(state.core.get()));
        kest_core_restore_history_entry_with_song(state.core.get(), path.toUtf8(), title.toUtf8(), artist.toUtf8(), 1,
                                                  singer.toUtf8(), playedAt);
        state.refreshPublishedState();
    }
    void settle()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return state.mediaWorkInFlight == 0; }, 60000));
    }

    QString at(const QString &name) const { return folder.filePath(name); }
    QStringList files() const
    {
        return QDir(folder.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden);
    }
    std::string read(const QString &name) const
    {
        QFile file(at(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll().toStdString() : "(no file)";
    }
    QString put(const QString &name, const QByteArray &bytes) const
    {
        QFile file(at(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size());
        return file.fileName();
    }
    std::string said() const { return status().toStdString(); }
};

} // namespace kest::test
