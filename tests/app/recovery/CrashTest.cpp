// The plug is pulled on a real process, at any moment. KEST_CRASHES says how often.
#include "CrashNight.h"
#include "base/Literals.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "playback/Seeking.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventRecoveryDocument.h"
#include "rotation/SingerRotation.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QJsonArray>
#include <QProcess>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

using namespace kest::qtquick;

namespace {

struct Crash : testing::Test
{
    QTemporaryDir folder;
    QString notes = folder.filePath("notes");
    QString songs = folder.filePath("songs");
    QProcess night;

    Crash()
    {
        QDir().mkpath(songs);
        for (int i = 0; i < 20; ++i) {
            QFile song(u"%1/Song %2.mp3"_s.arg(songs).arg(i));
            EXPECT_TRUE(song.open(QIODevice::WriteOnly) && song.write("sound") > 0);
        }
        night.setProcessChannelMode(QProcess::ForwardedChannels);
    }
    ~Crash() override
    {
        night.kill();
        night.waitForFinished();
    }

    void startNight(bool quiet = false)
    {
        night.start(QCoreApplication::applicationFilePath(), {"--night", notes, songs, quiet ? "quiet" : "busy"});
        ASSERT_TRUE(night.waitForStarted());
    }
    qint64 pullThePlug()
    {
        const qint64 now = QDateTime::currentMSecsSinceEpoch();
        EXPECT_FALSE(night.state() == QProcess::NotRunning) << "it ended by itself";
        night.kill();
        night.waitForFinished();
        return now;
    }
    std::unique_ptr<KestQtQuickOperatorState> nextStart()
    {
        auto state = std::make_unique<KestQtQuickOperatorState>();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !state->recovery->isPreparingRestore(); }));
        EXPECT_FALSE(state->recovery->recoveryProtected()) << state->recovery->recoveryStatus().toStdString();
        return state;
    }
    QList<QByteArrayList> notesTaken() const
    {
        QFile file(notes);
        QList<QByteArrayList> lines;
        if (file.open(QIODevice::ReadOnly)) {
            while (!file.atEnd())
                lines.append(file.readLine().trimmed().split('\t'));
        }
        return lines;
    }
};

/// How old the first change was that did not come back; 0 when everything did, -1 when what came back never was.
qint64 ageOfLoss(const QList<QByteArrayList> &notes, int column, const QByteArray &restored, qint64 crashedAt)
{
    for (qsizetype i = notes.size() - 1; i >= 0; --i) {
        if (notes[i].value(column) != restored)
            continue;
        while (++i < notes.size()) {
            if (notes[i].value(column) != restored)
                return std::max<qint64>(crashedAt - notes[i][0].toLongLong(), 0);
        }
        return 0;
    }
    return -1;
}

} // namespace

TEST_F(Crash, CostsAtMostTheLastTwoSeconds)
{
    const int crashes = std::max(qEnvironmentVariableIntValue("KEST_CRASHES"), 5);
    qint64 worstEdit = 0, worstPosition = 0;
    kest::test::takeNote(*nextStart(), notes); // a crash before the first save leaves the event as it was here
    for (int crash = 0; crash < crashes; ++crash) {
        const bool quiet = crash % 5 == 4;
        startNight(quiet);
        QTest::qWait(quiet ? QRandomGenerator::global()->bounded(7000, 10000)
                           : QRandomGenerator::global()->bounded(300, 3000));
        const qint64 crashedAt = pullThePlug();
        for (const QString &file : {eventRecoveryPaths().recoveryFile, eventRecoveryPaths().backupFile}) {
            QJsonObject whole;
            EXPECT_TRUE(!QFile::exists(file) || readRecoveryDocumentFile(file, whole)) << "crash " << crash;
        }
        const auto state = nextStart();
        const QList<QByteArrayList> taken = notesTaken();
        const auto position = QByteArray::number(state->seeking->playbackPositionMilliseconds(), 'f', 0);
        const qint64 edit = ageOfLoss(taken, 2, kest::test::eventText(*state).toUtf8(), crashedAt);
        const qint64 moved = ageOfLoss(taken, 1, position, crashedAt);
        EXPECT_TRUE(taken.isEmpty() || (edit >= 0 && edit <= 2000)) << edit << " ms, crash " << crash;
        EXPECT_TRUE(taken.isEmpty() || (moved >= 0 && moved <= 5000)) << moved << " ms, crash " << crash;
        worstEdit = std::max(worstEdit, edit);
        worstPosition = std::max(worstPosition, moved);
        QFile::remove(notes);
        kest::test::takeNote(*state, notes); // the next night goes on from here
    }
    std::printf("lost at most %lld ms of edits, %lld ms of the song\n", worstEdit, worstPosition);
}

TEST_F(Crash, ASecondProcessChangesNothing)
{
    startNight();
    ASSERT_TRUE(QTest::qWaitFor([&] { return QFile::exists(eventRecoveryPaths().recoveryFile); }, 30000));
    {
        KestQtQuickOperatorState second;
        const char *owned = "Another Kest process owns this event; close it before editing or saving";
        EXPECT_EQ(second.property("status").toString(), owned);
        second.session->confirmSessionReady();
        EXPECT_FALSE(second.rotation->addSinger("Intruder"));
        second.recovery->saveEventRecovery();
        second.recovery->discardEventRecovery();
        second.recovery->startNewEvent();
        EXPECT_EQ(second.property("status").toString(), owned);
        EXPECT_TRUE(QFile::exists(eventRecoveryPaths().recoveryFile));
    }
    const qint64 crashedAt = pullThePlug();
    const qint64 lost = ageOfLoss(notesTaken(), 2, kest::test::eventText(*nextStart()).toUtf8(), crashedAt);
    EXPECT_TRUE(lost >= 0 && lost <= 2000) << lost;
}

TEST_F(Crash, WithAFullDiskKeepsTheLastGoodSave)
{
    const EventRecoveryPaths paths = eventRecoveryPaths();
    auto state = nextStart();
    state->session->confirmSessionReady();
    ASSERT_TRUE(state->rotation->addSinger("Ann"));
    state->recovery->saveEventRecovery();
    ASSERT_EQ(state->recovery->recoveryStatus(), "Event recovery saved");

    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const auto oldHandler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{200, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_TRUE(state->rotation->addSinger("Bob"));
    state->recovery->saveEventRecovery();
    const QString status = state->recovery->recoveryStatus();
    QJsonObject saved;
    const bool readable = readRecoveryDocumentFile(paths.recoveryFile, saved);
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, oldHandler);

    EXPECT_TRUE(status.startsWith("Event recovery save failed: ")) << status.toStdString();
    EXPECT_TRUE(readable);
    EXPECT_EQ(saved["singers"].toArray().size(), 1);
    state->recovery->saveEventRecovery();
    EXPECT_EQ(state->recovery->recoveryStatus(), "Event recovery saved") << "there is room again";
}
