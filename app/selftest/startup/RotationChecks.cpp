// Who sings next, and what the previews promise. No player is attached yet.
#include "selftest/startup/UiSmokeChecks.h"

#include "playback/CurrentSong.h"
#include "playback/QueuedPreview.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "reports/HistoryPanel.h"
#include "rotation/QueueActivation.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/DemoEvent.h"

#include <QScopeGuard>

namespace kest::qtquick {

namespace {

class RotationScenes
{
public:
    explicit RotationScenes(KestQtQuickOperatorState &state) : show(state) {}

    SelfTestCheck run()
    {
        using Self = RotationScenes;
        for (const auto scene : {&Self::oneSongAfterAnother, &Self::previewOfTheSelectedSinger,
                                 &Self::previewBelowTheTop, &Self::awaySingerIsPassed, &Self::onlyAwaySingersAreLeft,
                                 &Self::loadedSongYields, &Self::stoppedSongStartsAgain, &Self::startPlaysThePreview,
                                 &Self::reorderedAfterASong, &Self::skippedOnce, &Self::everybodySkipped}) {
            prepareUiSmokeFixture(show);
            (this->*scene)();
        }
        return m_check;
    }

private:
    void oneSongAfterAnother()
    {
        const qsizetype before = queued();
        show.activation->activateQueueEntry(0);
        check("load-removes-queue-entry", !song.currentPath().isEmpty() && queued() == before - 1);
        transport.playPause();
        check("start-playback", is("playing"));
        transport.finishCurrentPlayback();
        check("finish-stops-playback", is("stopped"));
        transport.nextPerformance(); // which files the song before it
        check("finish-records-history", show.history->historyRows().size() == 1);
        check("next-performance-loads-song", !song.currentPath().isEmpty());
    }

    void previewOfTheSelectedSinger()
    {
        const QVariantMap top = queue.selectedSingerQueueRows().value(0).toMap();
        check("selected-preview-has-song", preview.selectedSingerHasQueuedSong());
        check("selected-preview-ready-for-top-singer", preview.selectedSingerReadyForPlayback());
        check("selected-preview-title-from-selected-singer", preview.selectedSingerPreviewTitle() == top["title"]);
        check("selected-preview-singer-from-selected-singer", preview.selectedSingerPreviewSinger() == top["singer"]);
        rotation.setSelectedSingerIndex(1);
        check("selected-later-singer-not-ready", waits(second));
    }

    void previewBelowTheTop()
    {
        {
            const auto kept = keepLoadedSongsQueued();
            show.activation->activateQueueEntry(2);
            rotation.setSelectedSingerIndex(1);
            const bool loadedIsUp =
                preview.selectedSingerReadyForPlayback() && preview.selectedSingerPreviewSinger() == second;
            rotation.setSelectedSingerIndex(0); // Start plays the loaded song, so the singer at the top waits
            check("retained-current-below-top-not-ready", loadedIsUp && waits(first));
        }
        rotation.addSinger("Empty Preview Smoke");
        check("selected-preview-empty-singer-no-song",
              !preview.selectedSingerHasQueuedSong() && !preview.selectedSingerReadyForPlayback() &&
                  preview.selectedSingerPreviewTitle().isEmpty() && preview.selectedSingerPreviewSinger().isEmpty());
    }

    void awaySingerIsPassed()
    {
        rotation.updateSingerState(0, "Away");
        check("away-preview-next-ready-singer", preview.queuedPreviewSinger() == second);
        show.activation->activateQueueEntry(2);
        check("activated-preview-matches-current", preview.queuedPreviewTitle() == song.currentTitle());
    }

    void onlyAwaySingersAreLeft()
    {
        transport.playQueueEntryNow(2);
        transport.finishCurrentPlayback();
        rotation.updateSingerState(0, "Away");
        const qsizetype before = queued();
        check("away-only-preview-empty", preview.queuedPreviewTitle().isEmpty());
        pressStart();
        check("away-only-primary-control-noop",
              is("stopped") && preview.queuedPreviewTitle().isEmpty() && queued() == before);
    }

    void loadedSongYields()
    {
        const auto kept = keepLoadedSongsQueued();
        const auto lastSong = [this](const char *key) {
            const QVariantList rows = queue.selectedSingerQueueRows();
            return rowField(rows, rows.size() - 1, key);
        };
        show.activation->activateQueueEntry(0);
        queue.moveQueueEntryToTop(lastSong("queueIndex").toInt());
        const QVariant path = lastSong("path");
        queue.moveQueueEntry(lastSong("queueIndex").toInt(), -1);
        pressStart();
        check("staged-song-yields-to-queue-head", song.currentPath() == path && is("playing"));
    }

    void stoppedSongStartsAgain()
    {
        const auto kept = keepLoadedSongsQueued();
        const auto atSkipPoint = [this] { return qRound64(show.seeking->playbackPositionMilliseconds()) == 3000; };
        transport.setKaraokeSkipSeconds(3);
        show.activation->activateQueueEntry(0);
        const QString path = song.currentPath(), title = song.currentTitle(), singer = song.currentSinger();
        rotation.setSelectedSingerIndex(1);
        transport.playPause();
        transport.stopPlayback();
        check("stop-retains-interrupted-song",
              is("stopped") && song.currentPath() == path && atSkipPoint() && preview.selectedSingerHasQueuedSong() &&
                  preview.selectedSingerReadyForPlayback() && preview.selectedSingerPreviewSinger() == singer &&
                  preview.selectedSingerPreviewTitle() == title);
        pressStart();
        check("stop-restart-resumes-retained-song", is("playing") && song.currentPath() == path);
        check("stop-restart-uses-karaoke-skip", atSkipPoint());
    }

    void startPlaysThePreview()
    {
        show.activation->activateQueueEntry(0);
        transport.stopPlayback();
        check("stopped-selected-preview-ready", is("stopped") && preview.selectedSingerReadyForPlayback() &&
                                                    !preview.selectedSingerPreviewTitle().isEmpty());
        pressStart();
        check("stopped-selected-preview-play-starts-visible-song",
              is("playing") && song.currentSinger() == preview.selectedSingerPreviewSinger() &&
                  song.currentTitle() == preview.selectedSingerPreviewTitle());
    }

    void reorderedAfterASong()
    {
        transport.playQueueEntryNow(2);
        transport.finishCurrentPlayback();
        const QVariantMap row = queue.queueRows().value(1).toMap();
        queue.moveQueueEntry(row["queueIndex"].toInt(), -1);
        pressStart();
        check("finish-restart-resolves-reordered-queue",
              is("playing") && song.currentPath() == row["path"] && song.currentSinger() == first);
        transport.playPause();
        transport.playPause();
        check("pause-resume-retains-performance", song.currentPath() == row["path"] && is("playing"));
    }

    void skippedOnce()
    {
        rotation.updateSingerState(0, "Skipped");
        const qsizetype songs = queue.selectedSingerQueueRows().size();
        transport.nextPerformance();
        const QVariantMap last = rotation.singerRows().value(rotation.singerRows().size() - 1).toMap();
        check("skipped-singer-rotates-after-ready", song.currentSinger() == second && last["name"] == first &&
                                                        last["state"] == "Ready" &&
                                                        queue.selectedSingerQueueRows().size() == songs);
        transport.nextPerformance();
        const auto isAway = [](const QVariant &row) { return row.toMap()["state"] == "Away"; };
        check("away-flag-survives-rotation",
              song.currentSinger() == first && std::ranges::any_of(rotation.singerRows(), isAway));
    }

    void everybodySkipped()
    {
        rotation.updateSingerState(0, "Skipped");
        rotation.updateSingerState(1, "Skipped");
        transport.nextPerformance();
        check("all-skipped-keeps-queue", song.currentPath().isEmpty() && queued() == 4);
        transport.nextPerformance();
        check("all-skipped-second-rotation-loads-ready", song.currentSinger() == first);
    }

    void check(const char *name, bool passed) { recordCheck(m_check, passed, name); }
    bool is(const char *status) const { return transport.playbackStatus() == status; }
    qsizetype queued() const { return queue.queueRows().size(); }

    bool waits(const QString &singer) const
    {
        return preview.selectedSingerHasQueuedSong() && !preview.selectedSingerReadyForPlayback() &&
               preview.selectedSingerPreviewSinger() == singer;
    }

    void pressStart()
    {
        transport.setStartStopProtection("none");
        transport.activatePrimaryPlaybackControl();
    }

    QScopeGuard<std::function<void()>> keepLoadedSongsQueued()
    {
        const bool before = queue.queueRemovesLoadedSongs();
        queue.setQueueRemovesLoadedSongs(false);
        return QScopeGuard<std::function<void()>>([this, before] { queue.setQueueRemovesLoadedSongs(before); });
    }

    KestQtQuickOperatorState &show;
    Transport &transport = *show.transport;
    CurrentSong &song = *show.currentSong;
    QueuedPreview &preview = *show.queuedPreview;
    SingerRotation &rotation = *show.rotation;
    SongQueue &queue = *show.queue;
    const QString first = mediaSmokeDemoSingerNames()[0];
    const QString second = mediaSmokeDemoSingerNames()[1];
    SelfTestCheck m_check;
};

bool landsAt(SingerRotation &rotation, const QString &mode, const QString &name, int row)
{
    rotation.setSingerRotationInsertMode(mode);
    rotation.addSinger(name);
    return rotation.singerRotationInsertMode() == mode && rotation.singerRows().size() == 4 &&
           rowField(rotation.singerRows(), row, "name") == name;
}

} // namespace

Verdict checkPlaybackRotation(KestQtQuickOperatorState &show)
{
    const SelfTestCheck check = RotationScenes(show).run();
    return {check.passed, check.failures.join(u',')};
}

Verdict checkInsertModes(KestQtQuickOperatorState &show)
{
    prepareUiSmokeFixture(show);
    const bool half = landsAt(*show.rotation, "half", "Midpoint Singer", 2);
    prepareUiSmokeFixture(show);
    show.transport->nextPerformance();
    const bool fair = landsAt(*show.rotation, "fair", "Fair Singer", 2);
    prepareUiSmokeFixture(show);
    const bool last = landsAt(*show.rotation, "alwaysLast", "Last Singer", 3);
    return {half && fair && last};
}

} // namespace kest::qtquick
