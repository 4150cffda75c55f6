// What diagnostics cost the window with 500,000 songs: the table after every edit, and the refresh every ten seconds.
// The baseline is the rest of what follows an edit.

#include "diagnostics/Diagnostics.h"
#include "benchmarks/program.h"
#include "library/MediaIndexing.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/PublishedState.h"

#include <cstdio>

#include "benchmarks/timing.h" // Its "milliseconds" would be in the way of Qt's headers.

using namespace kest::qtquick;

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    KestQtQuickOperatorState state;
    for (int i = 0; i < 500'000; ++i)
        kest_core_add_song(state.core.get(), u"/songs/%1.mp3"_s.arg(i).toUtf8(), "Title", "Artist", "mp3");
    state.mediaIndex->readSongCount();

    const double edit = typicalMilliseconds(101, [&] { state.published->refreshPublishedState(); });
    const double table = typicalMilliseconds(101, [&] { state.diagnostics->rebuildRows(); });
    std::printf("the table     %6.3f ms, %.2f of a whole edit (promised: under 1 ms)\n", table, table / edit);

    std::vector<double> refreshes;
    while (refreshes.size() < 21) {
        while (state.isBusy())
            application.processEvents(QEventLoop::WaitForMoreEvents);
        refreshes.push_back(milliseconds([&] { state.diagnostics->requestHardwareDiagnostics(); }));
    }
    std::ranges::sort(refreshes);
    std::printf("the refresh   %6.3f ms, at worst %.3f ms (promised: under 5 ms)\n", refreshes[10], refreshes.back());
}
