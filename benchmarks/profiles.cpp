// What profiles cost the window at their fullest: 50 DJs with 10 venues of 300 performances each. The baseline turns
// their list into the text that the settings keep.

#include "base/Literals.h"
#include "operator/KestQtQuickOperatorState.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "settings/Settings.h"

#include <QJsonDocument>

#include <cstdio>

#include "benchmarks/program.h"
#include "benchmarks/timing.h" // Its "milliseconds" would be in the way of Qt's headers.

using namespace kest::qtquick;

namespace {

QJsonObject busySession()
{
    QJsonArray singers, history;
    for (int id = 1; id <= 30; ++id)
        singers.append(QJsonObject{{"id", id}, {"name", u"Singer %1"_s.arg(id)}});
    for (int i = 0; i < 300; ++i)
        history.append(QJsonObject{{"singerId", 1 + i % 30},
                                   {"singer", u"Singer %1"_s.arg(1 + i % 30)},
                                   {"path", u"/songs/An artist - Title %1.mp3"_s.arg(i)},
                                   {"title", u"Title %1"_s.arg(i)},
                                   {"artist", "An artist"},
                                   {"playedAt", 1.7e9 + 200 * i}});
    return {{"singers", singers}, {"history", history}};
}

QJsonArray fullList(const QJsonObject &settings)
{
    QJsonArray profiles;
    for (int dj = 0; dj < 50; ++dj) {
        QJsonArray venues;
        for (int place = 0; place < 10; ++place)
            venues.append(
                QJsonObject{{"id", QString::number(place)}, {"settings", settings}, {"repository", busySession()}});
        profiles.append(QJsonObject{
            {"id", QString::number(dj)}, {"settings", settings}, {"venues", venues}, {"defaultVenueId", "3"}});
    }
    return profiles;
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    KestQtQuickOperatorState state;
    state.profiles->completeStartupProfileSelection();
    state.profiles->settings.djProfiles = fullList(state.settings->currentDJProfileSettings());
    state.settings->saveAndSync();

    const double baseline = typicalMilliseconds(
        3, [&] { QJsonDocument(state.profiles->settings.djProfiles).toJson(QJsonDocument::Compact); });
    std::printf("the list as text       %7.2f ms\n", baseline);
    const auto report = [&](const char *name, auto work) {
        const double time = typicalMilliseconds(7, work);
        state.settings->saveAndSync();
        std::printf("%-22s %7.2f ms, %.3f times that\n", name, time, time / baseline);
    };
    int dj = 0;
    report("profile with its venue", [&] { state.profiles->loadDJProfile(++dj, {}); });
    report("venue saved", [&] { state.venues->saveDJVenue(dj, 3, {}, {}); });
    report("rows after a change", [&] {
        Q_EMIT state.changed();
        state.property("djProfileRows");
        state.property("activeDJVenueRows");
    });
    return state.venues->activeDJVenueName().isEmpty() ? 1 : 0;
}
