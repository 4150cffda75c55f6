// What a save costs the window while a DJ keeps 10,000 Music tracks. The baseline writes the same tracks into the
// program's settings file right away.

#include "settings/Settings.h"
#include "appearance/Appearance.h"
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "music/MusicPlaylists.h"
#include "operator/KestQtQuickOperatorState.h"
#include "playback/Seeking.h"
#include "profiles/DjProfiles.h"

#include <QSettings>

#include <cstdio>

#include "benchmarks/timing.h" // Its "milliseconds" would be in the way of Qt's headers.

using namespace kest::qtquick;

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);

    KestQtQuickOperatorState state;
    QStringList &tracks = state.playlists->settings.fillerTracks;
    for (int i = 0; i < 10'000; ++i)
        tracks.append(u"/application.home/dj/Music/An artist/An album/%1 - A title.mp3"_s.arg(i));
    state.settings->saveAndSync();

    int value = 0;
    const double baseline = typicalMilliseconds(21, [&] {
        QSettings store;
        store.setValue("filler/tracks", tracks);
        store.setValue("baseline", ++value);
        store.sync();
    });
    std::printf("written at once      %6.2f ms\n", baseline);
    const auto report = [&](const char *name, auto change) {
        const double time = typicalMilliseconds(21, [&] {
            change();
            state.settings->saveSettings();
        });
        state.settings->saveAndSync();
        std::printf("%-20s %6.2f ms, %.3f times that\n", name, time, time / baseline);
    };
    report("nothing changed", [] {});
    report("one number changed", [&] { state.seeking->settings.jogSeconds = 5 + ++value % 9; });
    report("one track added", [&] { tracks.append(u"/another.mp3"_s); });
    state.profiles->completeStartupProfileSelection();
    state.profiles->settings.djProfiles = {QJsonObject{{"id", "dj"}, {"settings", QJsonObject()}}};
    state.profiles->settings.selectedDJProfileId = u"dj"_s;
    report("theme into profile", [&] { state.appearance->setChromeThickness(1 + ++value % 4); });
}
