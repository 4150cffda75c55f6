// What the controls cost on a machine without a graphics card: opening a window, changing the theme, standing open.
#include "base/Literals.h"
#include "benchmarks/program.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QTimer>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <memory>

namespace {
/// Milliseconds that all threads of the program have worked: other programs on the machine don't count.
double processorTime()
{
    return double(std::clock()) * 1000 / CLOCKS_PER_SEC;
}

std::unique_ptr<QObject> load(QQmlEngine &engine, const QString &file, const QVariantMap &given = {})
{
    QQmlComponent component(&engine, QUrl::fromLocalFile(QString::fromUtf8(KEST_SOURCES) + file));
    std::unique_ptr<QObject> object(component.createWithInitialProperties(given));
    if (!object)
        qFatal("%s", qPrintable(component.errorString()));
    return object;
}

struct Opened
{
    std::unique_ptr<QObject> window;
    double milliseconds;
};

Opened open(QQmlEngine &engine, const QString &file)
{
    const double before = processorTime();
    auto object = load(engine, "/benchmarks/controls/" + file);
    auto &window = *static_cast<QQuickWindow *>(object.get());
    window.show();
    waitForFrame(window);
    return {std::move(object), processorTime() - before};
}

double changeTheme(QObject &state, QObject &shown, const QString &theme)
{
    const double before = processorTime();
    state.setProperty("themePreset", theme);
    waitForFrame(static_cast<QQuickWindow &>(shown));
    return processorTime() - before;
}

/// In percent of one core, over three seconds.
double load()
{
    const double before = processorTime();
    stand(3000);
    return (processorTime() - before) / 30;
}

void measureOpening(QQmlEngine &engine, QObject &state)
{
    open(engine, u"Panes.qml"_s); // the running program knows its documents already
    for (const char *theme : {"default", "fifties", "graphite", "macAqua"}) {
        state.setProperty("themePreset", QString::fromLatin1(theme));
        double empty = 1e9, panes = 1e9;
        for (int turn = 0; turn < 4; ++turn) {
            empty = std::min(empty, open(engine, u"Empty.qml"_s).milliseconds);
            panes = std::min(panes, open(engine, u"Panes.qml"_s).milliseconds);
        }
        std::printf("open 14 panes, %-12s %6.1f ms, %.1f ms over an empty window\n", theme, panes, panes - empty);
    }
}

void measureChanging(QQmlEngine &engine, QObject &state)
{
    const auto empty = open(engine, u"Empty.qml"_s);
    const double bare = changeTheme(state, *empty.window, u"ocean"_s);
    const auto panes = open(engine, u"Panes.qml"_s);
    for (const char *theme : {"fifties", "graphite", "macAqua", "default"}) {
        double taken = 1e9;
        for (int turn = 0; turn < 4; ++turn) {
            changeTheme(state, *panes.window, u"ocean"_s);
            taken = std::min(taken, changeTheme(state, *panes.window, QString::fromLatin1(theme)));
        }
        std::printf("change to %-12s      %6.1f ms, %.1f ms over an empty window\n", theme, taken, taken - bare);
    }
}

void measureStanding(QQmlEngine &engine, QObject &state)
{
    for (const char *theme : {"default", "knightRider", "lcars"}) {
        state.setProperty("themePreset", QString::fromLatin1(theme));
        const auto show = open(engine, u"Show.qml"_s);
        stand(500);
        std::printf("standing open, %-12s %6.1f %% of one core\n", theme, load());
    }
}
} // namespace

int main(int argc, char **argv)
{
    BenchmarkApplication application(argc, argv);
    QQmlEngine engine;
    engine.addImportPath(u"qrc:/qt/qml"_s);
    QFile presets(u":/themes/presets.json"_s);
    if (!presets.open(QIODevice::ReadOnly))
        qFatal("no theme presets");
    QObject *state = load(engine, "/tests/qml/StubOperatorState.qml",
                          {{"presets", QJsonDocument::fromJson(presets.readAll()).object().toVariantMap()}})
                         .release();
    state->setParent(&engine);
    engine.rootContext()->setContextProperty(u"operatorState"_s, state);
    engine.rootContext()->setContextProperty(u"uiSmokeMode"_s, false);

    const auto wanted = [&](const char *part) { return argc < 2 || !std::strcmp(argv[1], part); };
    if (wanted("open"))
        measureOpening(engine, *state);
    if (wanted("change"))
        measureChanging(engine, *state);
    if (wanted("standing"))
        measureStanding(engine, *state);
}
