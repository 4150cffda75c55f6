// The library window, the media issues and the tag editor over a large collection, each up to the drawn frame. The
// baseline is a frame of the library window in which nothing has changed.
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "benchmarks/song_names.h"
#include "benchmarks/timing.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaPreflight.h"
#include "library/TagEditor.h"

#include <QDir>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QThread>

#include <cstdio>

using namespace kest::qtquick;

namespace {

double baseline = 0;

void print(const char *what, double time, double promised)
{
    std::printf("%-44s %8.1f ms  %6.1f x an idle frame  (promised: %g ms)\n", what, time, time / baseline, promised);
}

/// Runs the program until the condition holds; answers the longest turn of its event loop.
template <typename Condition>
double runUntil(Condition reached)
{
    double longest = 0;
    for (const QDeadlineTimer limit(4min); !reached(); QThread::sleep(1ms)) {
        if (limit.hasExpired())
            qFatal("the program did not get ready");
        const double before = threadTime();
        QCoreApplication::processEvents();
        longest = std::max(longest, threadTime() - before);
    }
    return longest;
}

template <typename Action>
double toFrame(QQuickWindow *window, Action action)
{
    const double before = threadTime();
    action();
    bool drawn = false;
    const auto watch = QObject::connect(window, &QQuickWindow::frameSwapped, [&] { drawn = true; });
    window->update();
    runUntil([&] { return drawn; });
    QObject::disconnect(watch);
    return threadTime() - before;
}

/// The time that 95 of 100 steps stay under.
template <typename Step>
double mostFrames(QQuickWindow *window, Step step)
{
    std::vector<double> times;
    for (int i = 0; i < 100; ++i)
        times.push_back(toFrame(window, [&] { step(i); }));
    std::ranges::sort(times);
    return times[94];
}

double scrolling(QQuickWindow *window, const char *listName)
{
    auto *list = window->findChild<QQuickItem *>(listName);
    runUntil([&] { return list->property("count").toInt() > 100; });
    return mostFrames(window, [&](int i) { list->setProperty("contentY", 60 * i); });
}

QQuickWindow *windowOf(KestQtQuickApp &program, const char *loaderName)
{
    const QObject *loader = program.operatorWindow()->findChild<QObject *>(loaderName);
    runUntil([&] { return loader->property("item").value<QObject *>() != nullptr; });
    auto *window = qobject_cast<QQuickWindow *>(loader->property("item").value<QObject *>());
    window->setProperty("preserveInitialSize", true);
    window->resize(1574, 972); // as it opens on 1920 x 1080
    return window;
}

void writeFile(const QString &path, const QByteArray &content)
{
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        qFatal("%s", qPrintable(file.errorString()));
}

/// One song in ten has its files; the others are the issues.
void makeCollection(const QDir &folder, const QDir &index, const std::vector<std::string> &names)
{
    folder.mkpath(u"."_s);
    QString tracks = u"ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n"_s;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const QString name = QString::fromStdString(names[i]);
        const QString stem = folder.filePath(name);
        tracks += u"%1\t%2.mp3\t\t%3\t%4\tSC\n"_s.arg(QString::number(i), stem, name.section(" - ", 0, 0),
                                                      name.section(" - ", 1));
        if (i % 10 == 0) {
            writeFile(stem + ".mp3", {});
            writeFile(stem + ".cdg", "\x09\x01");
        }
    }
    writeFile(index.filePath(u"tracks.tsv"_s), tracks.toUtf8());
    writeFile(index.filePath(u"manifest.json"_s), R"({"mediaRoot": "/"})");
}

double oneChange(KestQtQuickOperatorState &state)
{
    return typicalMilliseconds(101, [&] { Q_EMIT state.changed(); });
}

void measurePages(KestQtQuickOperatorState &state, QQuickWindow *library, const std::vector<std::string> &names)
{
    LibraryPages &pages = *state.libraryPages;
    pages.setLibraryPageSize(1000);
    const double opening = toFrame(library, [&] { pages.showLibraryDialog(); });
    baseline = mostFrames(library, [](int) {});
    print("opening the library", opening, 150);
    print("another page", mostFrames(library, [&](int i) { pages.goToLibraryPage(2 + i); }), 150);
    const auto type = [&](int i) {
        pages.searchLibraryPage(
            QString::fromStdString(names[i / 10 * 7919 % names.size()]).section(" - ", 1).left(1 + i % 10), true);
    };
    print("a search", mostFrames(library, type), 60);
    pages.searchLibraryPage({}, true);
    print("scrolling results", scrolling(library, "libraryResultsList"), 25);
}

void measureTagEditor(KestQtQuickOperatorState &state, const QDir &folder)
{
    TagEditor &editor = *state.tagEditor;
    double longest = 0;
    const double listing = milliseconds([&] {
        editor.loadFileEditorFolder(folder.path());
        longest = runUntil([&] { return editor.fileEditorFolder() == folder.path(); });
    });
    print("the tag editor lists a folder", listing, 3000);
    print("its longest turn meanwhile", longest, 50);
    editor.selectFileEditorFile(0);
    writeFile(editor.fileEditorTag().value(u"path"_s).toString(), QByteArray(10'000'000, 0));
    int saves = 0;
    const auto save = [&] {
        if (!editor.saveFileEditorTag(QString::number(++saves), {}, {}, {}, {}, {}, {}))
            qFatal("%s", qPrintable(editor.fileEditorStatus()));
    };
    print("saving 10 MB", typicalMilliseconds(5, save), 150);
}

} // namespace

int main(int argc, char **argv)
{
    const std::size_t songs = argc > 1 ? std::strtoul(argv[1], nullptr, 10) : 500'000;
    BenchmarkApplication application(argc, argv);
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();

    SongNames source;
    std::vector<std::string> names(songs);
    std::ranges::generate(names, [&] { return source.next(); });
    const QDir folder(application.home.filePath("songs"));
    makeCollection(folder, QDir(application.home.path()), names);
    if (kest_core_import_media_index(state.core.get(), application.home.path().toUtf8()) < 1)
        qFatal("%s", kest_core_last_error(state.core.get()));
    const double changeBefore = oneChange(state);

    QQuickWindow *library = windowOf(program, "libraryDialogLoader");
    QQmlComponent another(qmlEngine(library), "KestQtQuick", "LibraryDialog");
    const double making = milliseconds([&] { delete another.create(); });
    measurePages(state, library, names);
    print("making the window at start-up", making, 80);

    state.preflight->runMediaPreflight();
    runUntil([&] { return !state.preflight->mediaPreflightInProgress(); });
    state.preflight->showMediaPreflightIssues();
    print("scrolling issues", scrolling(windowOf(program, "mediaPreflightDialogLoader"), "preflightIssueList"), 25);

    state.tagEditor->showFileEditor();
    toFrame(windowOf(program, "fileEditorDialogLoader"), [] {});
    measureTagEditor(state, folder);

    state.mediaFolders->settings.mediaFolder = folder.path();
    QMetaObject::invokeMethod(library, "showToolsTab");
    print("scrolling a folder", scrolling(library, "folderBrowserList"), 25);
    print("what they add to one notification", oneChange(state) - changeBefore, 2);
}
