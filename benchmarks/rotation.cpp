// What a rotation of 100 singers costs the GUI thread while a song plays and their waiting times change every second.
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "desk/SessionIdentity.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/PublishedState.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"
#include "shell/KestQtQuickLayoutModel.h"

#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QTimer>

#include <algorithm>
#include <array>
#include <cstdio>
#include <memory>

using namespace kest::qtquick;

namespace {

void fill(KestQtQuickOperatorState &state)
{
    kest_core *core = state.core.get();
    state.session->confirmSessionReady();
    for (int i = 0; i < 100; ++i) {
        const QByteArray name = "Singer " + QByteArray::number(i);
        const int song = kest_core_add_song(core, "/songs/" + name + ".mp3", name, "Artist", "mp3");
        kest_core_enqueue(core, song, kest_core_add_singer(core, name));
    }
    state.nextPerformance->advanceRotation();
    state.transport->startSong();
    state.published->refreshPublishedState();
}

/// Milliseconds of work in the median second, with the given document in the window. The first seconds still make rows.
double measure(QQmlEngine &engine, const QByteArray &document)
{
    QQmlComponent component(&engine);
    component.setData("import QtQuick\nimport KestQtQuick\nWindow { width: 1000; height: 1000; visible: true\n" +
                          document + "}",
                      QUrl());
    const std::unique_ptr<QObject> window(component.create());
    if (!window)
        qFatal("%s", qPrintable(component.errorString()));
    stand(1500);
    std::array<double, 9> seconds;
    for (double &second : seconds) {
        const double before = threadTime();
        stand(1000);
        second = threadTime() - before;
    }
    std::ranges::sort(seconds);
    return seconds[seconds.size() / 2];
}

} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);

    KestQtQuickOperatorState state;
    KestQtQuickLayoutModel layout;
    QQmlEngine engine;
    engine.addImportPath(u"qrc:/qt/qml"_s);
    engine.rootContext()->setContextProperty(u"operatorState"_s, &state);
    engine.rootContext()->setContextProperty(u"layout"_s, &layout);
    engine.rootContext()->setContextProperty(u"uiSmokeMode"_s, false);
    fill(state);

    double position = 0;
    QTimer player;
    QObject::connect(&player, &QTimer::timeout,
                     [&] { state.seeking->updatePlaybackProgress(position += 100, 3600000); });

    std::printf("no panel, no song         %6.2f ms a second\n", measure(engine, ""));
    player.start(100);
    const double empty = measure(engine, "");
    std::printf("no panel                  %6.2f ms a second\n", empty);
    const struct
    {
        const char *name, *document;
    } panels[] = {{"singers", "SingersPanel { anchors.fill: parent }"},
                  {"singers, 300 px high", "SingersPanel { width: 500; height: 300 }"},
                  {"queue", "QueuePanel { anchors.fill: parent }"},
                  {"history", "CompactUtilityPanel { anchors.fill: parent; selectedPanel: 'history' }"}};
    for (const auto &panel : panels)
        std::printf("%-25s %+6.2f ms a second\n", panel.name, measure(engine, panel.document) - empty);
}
