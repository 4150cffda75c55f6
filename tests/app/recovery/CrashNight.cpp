#include "CrashNight.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "rotation/NextPerformance.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QRandomGenerator>
#include <QTest>

using namespace kest::qtquick;

namespace kest::test {

QString eventText(const KestQtQuickOperatorState &state)
{
    kest_core *core = state.core.get();
    QStringList text;
    for (int i = 0; i < kest_core_singer_count(core); ++i)
        text << coreText(kest_core_singer_name(core, i)) << state.rotation->singerState(kest_core_singer_id(core, i));
    text << u"/"_s;
    for (int i = 0; i < kest_core_queue_count(core); ++i)
        text << coreText(kest_core_queue_singer_name(core, i)) << coreText(kest_core_queue_title(core, i));
    text << u"/"_s << QString::number(kest_core_history_count(core)) << u"/"_s
         << coreText(kest_core_current_title(core));
    return text.join(u',');
}

void takeNote(const KestQtQuickOperatorState &state, const QString &notes)
{
    static QString last;
    const QString now = u"%1\t%2"_s.arg(state.seeking->playbackPositionMilliseconds(), 0, 'f', 0).arg(eventText(state));
    QFile file(notes);
    if ((now == last && file.exists()) || !file.open(QIODevice::Append))
        return;
    last = now;
    file.write(u"%1\t%2\n"_s.arg(QDateTime::currentMSecsSinceEpoch()).arg(now).toUtf8());
}

namespace {

void changeSomething(KestQtQuickOperatorState &state, const QFileInfoList &songs)
{
    kest_core *core = state.core.get();
    QRandomGenerator &random = *QRandomGenerator::global();
    const int singers = kest_core_singer_count(core);
    const int index = singers > 0 ? random.bounded(singers) : 0;
    switch (random.bounded(singers < 3 ? 1 : 8)) {
    case 0:
        state.rotation->addSinger(u"Singer %1"_s.arg(random.bounded(1000)));
        break;
    case 1:
        if (singers > 12)
            state.removedSingers->deleteSinger(index);
        break;
    case 2:
        state.rotation->updateSingerState(index, random.bounded(2) ? u"Away"_s : u"Ready"_s);
        break;
    case 3:
        state.rotation->moveSingerBefore(index, random.bounded(singers));
        break;
    case 4:
        state.nextPerformance->advanceRotation();
        state.refreshPublishedState();
        break;
    default: {
        const QFileInfo &song = songs[random.bounded(int(songs.size()))];
        const int id = kest_core_add_song(core, song.filePath().toUtf8(), song.baseName().toUtf8(), "Artist", "mp3");
        state.queueing->queueSongIdsForSinger({{id}, kest_core_singer_id(core, index)}, false);
    }
    }
}

} // namespace

int runNightUntilKilled(const QString &notes, const QString &songs, bool quiet)
{
    KestQtQuickOperatorState state;
    state.session->confirmSessionReady();
    state.windows->setSafetyMode(false);
    while (state.recovery->isPreparingRestore())
        QTest::qWait(1);
    const QFileInfoList files = QDir(songs).entryInfoList(QDir::Files);
    QElapsedTimer sincePosition;
    sincePosition.start();
    while (true) {
        if (quiet ? state.currentSong->currentPath().isEmpty() : QRandomGenerator::global()->bounded(4) == 0)
            changeSomething(state, files);
        if (!state.currentSong->currentPath().isEmpty())
            state.seeking->updatePlaybackProgress(
                state.seeking->playbackPositionMilliseconds() + double(sincePosition.restart()), 3600000);
        takeNote(state, notes);
        QTest::qWait(QRandomGenerator::global()->bounded(40));
    }
}

} // namespace kest::test
