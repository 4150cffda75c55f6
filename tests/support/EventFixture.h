#pragma once
// A running event with a small library, as a DJ would have it after the first minutes.
#include "base/EventReader.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "profiles/DjProfiles.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"

#include <gtest/gtest.h>

namespace kest::test {

struct Event : testing::Test
{
    qtquick::KestQtQuickOperatorState state;
    kest_core *core = state.core.get();

    Event()
    {
        // A restore puts another event in its place.
        QObject::connect(&state, &qtquick::OperatorSignals::changed, [this] { core = state.core.get(); });
        state.profiles->completeStartupProfileSelection();
        state.session->confirmSessionReady();
        state.windows->setSafetyMode(false);
        state.rotation->settings.singerRotationInsertMode = "alwaysLast";
    }

    /// Adds a singer at the end of the rotation; the answer is the singer's id.
    int sing(const QString &name)
    {
        EXPECT_TRUE(state.rotation->addSinger(name)) << state.property("status").toString().toStdString();
        return state.rotation->selectedSingerId();
    }
    int song(const QString &title)
    {
        const QString path = u"/songs/%1.mp3"_s.arg(title);
        const int known = kest_core_song_id_for_path(core, path.toUtf8());
        return known > 0 ? known : kest_core_add_song(core, path.toUtf8(), title.toUtf8(), "Artist", "mp3");
    }
    void queue(int singerId, const QStringList &titles)
    {
        QList<int> ids;
        for (const QString &title : titles)
            ids.append(song(title));
        state.queueing->queueSongIdsForSinger({ids, singerId}, false);
    }
    /// The room hears the loaded song for so long.
    void hear(int seconds)
    {
        for (int second = 0; second < seconds; ++second)
            state.seeking->updatePlaybackProgress(state.seeking->playbackPositionMilliseconds() + 1000, 240000);
    }

    QStringList singers() const
    {
        QStringList names;
        for (int i = 0; i < kest_core_singer_count(core); ++i)
            names.append(qtquick::coreText(kest_core_singer_name(core, i)));
        return names;
    }
    QStringList queued(int singerId = 0) const
    {
        QStringList titles;
        for (int i = 0; i < kest_core_queue_count(core); ++i) {
            if (singerId == 0 || kest_core_queue_singer_id(core, i) == singerId)
                titles.append(qtquick::coreText(kest_core_queue_title(core, i)));
        }
        return titles;
    }
    QStringList sung() const
    {
        QStringList titles;
        for (int i = 0; i < kest_core_history_count(core); ++i)
            titles.append(qtquick::coreText(kest_core_history_title(core, i)));
        return titles;
    }
    QString loaded() const { return qtquick::coreText(kest_core_current_title(core)); }
    QString status() const { return state.property("status").toString(); }
};

} // namespace kest::test
