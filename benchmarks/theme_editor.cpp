// The theme editor, the typography window and a dropped skin, on a night with 100 singers and 500,000 songs while a
// song plays. The processor paints the windows; the baseline is the operator's window painted whole, with nothing
// changed. Times are by the clock, less the time in which others had the processor.
//   bench_theme_editor [THEME]   only the sliders, under that theme, each by name
#include "appearance/Appearance.h"
#include "benchmarks/busy_night.h"
#include "benchmarks/every_window.h"
#include "playback/Transport.h"
#include "selftest/SelfTestSupport.h"
#include "sound/AudioRoutes.h"
#include "sound/KestQtQuickAudioProcessor.h"

#include <QBuffer>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>

#include <random>

using namespace kest::qtquick;

namespace {

QList<QQuickItem *> itemsNamed(QQuickItem &item, const QString &prefix)
{
    QList<QQuickItem *> found;
    if (item.objectName().startsWith(prefix))
        found.append(&item);
    for (QQuickItem *child : item.childItems())
        found += itemsNamed(*child, prefix);
    return found;
}

double scrolling(QQuickWindow &window, QObject &view)
{
    const int room = view.property("contentHeight").toInt() - view.property("height").toInt();
    if (room < 100)
        qFatal("there is nothing to scroll");
    return percentile(95, 100, [&](int step) {
        return untilDrawn(window, [&] { view.setProperty("contentY", 40 * (step + 1) % room); });
    });
}

/// In an engine that knows the controls, as the program's does by then, but not this window.
double typographyAtStart(QObject &operatorWindow)
{
    QQmlEngine engine;
    for (const char *name : {"operatorState", "layout", "uiSmokeMode"})
        engine.rootContext()->setContextProperty(name, qmlContext(&operatorWindow)->contextProperty(name));
    const auto make = [&](const char *document) {
        const double before = ownClock();
        QQmlComponent component(&engine, "KestQtQuick", document);
        const std::unique_ptr<QObject> made(component.create());
        if (!made)
            qFatal("%s", qPrintable(component.errorString()));
        return ownClock() - before;
    };
    const QQmlComponent controls(&engine, "KestQtQuick", "SettingsDialog");
    make("OperatorDialogWindow");
    return make("TypographyPreviewDialog");
}

double scrollingFonts(QQuickWindow &operatorWindow)
{
    operatorWindow.setProperty("typographyPreviewVisible", true);
    auto &preview = *static_cast<QQuickWindow *>(windowTitled("Kest Typography Preview"));
    stand(300);
    const double time = scrolling(preview, *itemsNamed(*preview.contentItem(), "installedFonts").first());
    preview.close();
    return time;
}

class Drawer
{
public:
    explicit Drawer(RunningProgram &program) : m_state(program.operatorState()), m_window(program.window()) {}

    /// The time to its first frame; it has slid out when this returns.
    double open()
    {
        const double before = ownClock();
        m_window.setProperty("themeEditorVisible", true);
        do
            waitForFrame(m_window);
        while (!item() || !item()->isVisible());
        const double time = ownClock() - before;
        stand(500);
        return time;
    }
    void close()
    {
        m_window.setProperty("themeEditorVisible", false);
        stand(500);
    }
    double scroll()
    {
        return scrolling(m_window, *qvariant_cast<QObject *>(named("themeEditorScroller")->property("contentItem")));
    }

    /// Of each slider, from the key to the picture; the slowest first.
    std::vector<std::pair<double, QString>> steps()
    {
        std::vector<std::pair<double, QString>> times;
        for (QQuickItem *slider : itemsNamed(*item(), "themeSlider_"))
            times.emplace_back(step(*slider), slider->objectName().section(u'_', 1));
        std::ranges::sort(times, std::greater());
        return times;
    }
    double step(QQuickItem &slider)
    {
        const QQuickItem &row = *slider.parentItem()->parentItem();
        const bool atTop = row.property("value") == row.property("to");
        slider.forceActiveFocus(Qt::TabFocusReason);
        waitForFrame(m_window);
        return percentile(50, 6, [&](int turn) {
            const QVariant before = row.property("value");
            const double time = untilDrawn(
                m_window, [&] { QTest::keyClick(&m_window, turn % 2 == atTop ? Qt::Key_Right : Qt::Key_Left); });
            if (row.property("value") == before)
                qFatal("%s did not move", qPrintable(slider.objectName()));
            return time;
        });
    }
    /// Forty steps that arrive while one is painted.
    double burst()
    {
        m_state.appearance->setChromeShading(0);
        named("themeSlider_Shading")->forceActiveFocus(Qt::TabFocusReason);
        waitForFrame(m_window);
        const double time = untilDrawn(m_window, [&] {
            for (int i = 0; i < 40; ++i) {
                QKeyEvent press(QEvent::KeyPress, Qt::Key_Right, {}), release(QEvent::KeyRelease, Qt::Key_Right, {});
                QCoreApplication::sendEvent(&m_window, &press);
                QCoreApplication::sendEvent(&m_window, &release);
            }
        });
        if (m_state.appearance->chromeShading() < 0.395)
            qFatal("steps were lost");
        return time;
    }

    QQuickItem *named(const QString &name) const { return itemsNamed(*item(), name).first(); }

private:
    QQuickItem *item() const
    {
        return qvariant_cast<QQuickItem *>(m_window.findChild<QObject *>("themeEditorDrawerLoader")->property("item"));
    }

    KestQtQuickOperatorState &m_state;
    QQuickWindow &m_window;
};

void measureSliders(Drawer &drawer, Appearance &look, const QString &theme, std::size_t slowest)
{
    look.setSkinPreset(theme);
    stand(400);
    const auto times = drawer.steps();
    for (std::size_t i = 0; i < std::min(slowest, times.size()); ++i)
        print(u"a step under %1: %2"_s.arg(theme, times[i].second), times[i].first, 100);
}

void measureFinestTextures(Drawer &drawer, Appearance &look)
{
    look.setSkinPreset("knightRiderSteel"); // its frame is a band around the whole window
    look.setThemeEffectValue("textureOverlay", "scale", 0.25);
    std::pair<double, QString> slowest;
    for (const QVariant &option : look.chromeTextureOptions()) {
        look.setChromeTexture(option.toMap().value("id").toString());
        slowest = std::max(slowest, {drawer.step(*drawer.named("themeSlider_Texture contrast")), look.chromeTexture()});
    }
    print(u"a step at texture scale 0.25: %1"_s.arg(slowest.second), slowest.first, 100);
}

/// Eight files of 8 MiB in an archive of nearly 32 MiB; five are bitmaps of four million pixels.
QString makeWorstSkin(const QDir &folder)
{
    constexpr qsizetype largest = 8 << 20;
    std::mt19937 random(1);
    const auto write = [&](const QString &name, const QByteArray &bytes) {
        QFile file(folder.filePath(name));
        if (!file.open(QIODevice::WriteOnly) || file.write(bytes.first(largest)) != largest)
            qFatal("%s", qPrintable(file.errorString()));
    };
    QByteArray noise(largest, 0);
    std::ranges::generate(noise, [&] { return char(random() % 20); });
    QImage picture(reinterpret_cast<uchar *>(noise.data()), 2000, 2000, QImage::Format_Grayscale8);
    QBuffer bitmap;
    picture.save(&bitmap, "BMP");
    const QStringList bitmaps{"main.bmp", "pledit.bmp", "eqmain.bmp", "cbuttons.bmp", "titlebar.bmp", "other.bmp"};
    const QStringList texts{"pledit.txt", "viscolor.txt"};
    for (const QString &name : bitmaps)
        write(name, bitmap.data() + noise);
    for (const QString &name : texts)
        write(name, QByteArray("1,2,3\n").repeated(largest / 5));
    QProcess zip;
    zip.setWorkingDirectory(folder.path());
    zip.start("zip", QStringList{"-q", "worst.wsz"} + bitmaps + texts);
    zip.waitForFinished(-1);
    return folder.filePath("worst.wsz");
}

void measureSkin(RunningProgram &program, const QString &skin)
{
    auto &state = program.operatorState();
    const double before = settledMegabytes();
    const double time =
        untilDrawn(program.window(), [&] { state.appearance->importClassicWinampSkin(QUrl::fromLocalFile(skin)); });
    if (state.appearance->skinPreset() != "custom")
        qFatal("%s", qPrintable(state.property("status").toString()));
    print(u"the worst skin, %1 MiB"_s.arg(QFileInfo(skin).size() >> 20), time, 1000);
    std::printf("%-52s %7.0f MB (aim: under 150 MB)\n", "its memory", megabytes("VmHWM") - before);
}

quint64 gapsInTheSound(KestQtQuickOperatorState &state)
{
    return state.sound->karaoke().bufferSnapshot().value("idleTransitions").toULongLong();
}

} // namespace

int main(int argc, char **argv)
{
    TimedApplication application(argc, argv);
    SoundServer::instance();
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    Appearance &look = *state.appearance;
    QQuickWindow &window = program.window();
    prepareBusyNight(program, application.home, 600);
    const QString skin = argc > 1 ? QString() : makeWorstSkin(application.home.path());
    state.transport->playQueueEntryNow(0);
    stand(2000);
    window.requestActivate();
    Drawer drawer(program);
    if (argc > 1) {
        drawer.open();
        measureSliders(drawer, look, argv[1], 99);
        return 0;
    }

    std::printf("%-52s %7.1f ms\n", "the whole window, unchanged", percentile(50, 10, [&](int turn) {
                    return untilDrawn(window, [&] { window.contentItem()->setX(turn % 2 ? 0 : 1); });
                }));
    print("the typography window's share of the start", typographyAtStart(window), 50);
    const double withoutDrawer = notification(state);
    print("the drawer's first frame", drawer.open(), 400);
    drawer.close();
    print("the closed drawer's share of one notification", notification(state) - withoutDrawer, 1);
    print("the drawer's first frame, later on",
          percentile(50, 5,
                     [&](int) {
                         drawer.close();
                         return drawer.open();
                     }),
          100);
    print("scrolling the drawer, 95 of 100", drawer.scroll(), 25);

    const quint64 gaps = gapsInTheSound(state);
    for (const char *theme : {"default", "fifties", "lcars", "knightRiderSteel"})
        measureSliders(drawer, look, theme, 2);
    measureFinestTextures(drawer, look);
    print("forty steps at once", drawer.burst(), 100);
    std::printf("%-52s %7llu    (aim: none)\n", "gaps in the sound meanwhile", gapsInTheSound(state) - gaps);
    print("scrolling the fonts, 95 of 100", scrollingFonts(window), 25);
    measureSkin(program, skin);

    std::printf("with every window loaded:\n");
    loadEveryWindow(program);
    window.requestActivate();
    measureSliders(drawer, look, "fifties", 2);
}
