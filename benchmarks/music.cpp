// What the largest playlist costs the GUI thread with the Music window open, against a playlist of twenty tracks.
#include "benchmarks/program.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "timing.h"

#include <QFile>
#include <QThread>

#include <cstdio>

using namespace kest::qtquick;

namespace {

struct Costs
{
    double merge = 0, drag = 0, changed = 0;
};

/// The longest that the GUI thread is held up while the background works.
double longestStall(const Features &features)
{
    double longest = 0;
    while (features.mediaWorkInFlight > 0) {
        longest = std::max(longest, milliseconds([] { QCoreApplication::processEvents(); }));
        QThread::msleep(1);
    }
    return longest;
}

/// Half of the tracks are in the playlist already when their folder is added.
Costs measure(KestQtQuickOperatorState &state, int tracks)
{
    const QTemporaryDir folder;
    MusicPlaylists &playlists = *state.playlists;
    playlists.createFillerPlaylist(QString::number(tracks));
    for (int i = 0; i < tracks; ++i) {
        QFile track(folder.filePath(u"An Artist - A Title of the Usual Length %1.mp3"_s.arg(i)));
        if (!track.open(QIODevice::WriteOnly))
            qFatal("no room for tracks");
        if (i % 2 == 0)
            playlists.settings.fillerTracks.append(track.fileName());
    }
    playlists.followSettings();
    longestStall(state);

    Costs costs;
    playlists.addFillerFolder(folder.path());
    costs.merge = longestStall(state);
    if (playlists.fillerTrackCount() != tracks)
        qFatal("the folder was not added");
    costs.drag = typicalMilliseconds(21, [&] {
        playlists.moveFillerTrackBefore(2, tracks / 2);
        QCoreApplication::processEvents();
    });
    costs.changed = typicalMilliseconds(101, [&] { Q_EMIT state.changed(); });
    return costs;
}

void report(const char *what, double large, double small, int limit)
{
    std::printf("%-28s %8.2f ms (limit %d), %.2f x twenty tracks\n", what, large, limit, large / small);
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);

    RunningProgram program;
    program.operatorState().music->showFillerDialog();
    measure(program.operatorState(), 40); // draws everything once
    const Costs small = measure(program.operatorState(), 20);
    const Costs large = measure(program.operatorState(), 10'000);
    report("folder of 10,000 merged", large.merge, small.merge, 50);
    report("drag over 5,000 rows", large.drag, small.drag, 50);
    report("one notification", large.changed, small.changed, 5);
}
