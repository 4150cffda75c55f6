// The operator's window over a large collection: a key press in the song search until its rows stand, with the index
// and without, and what the window notices of a new index and of the check of all files. The baseline is a search for
// nothing in a library of no songs: what the window itself costs. The window is shown, and painted by the processor.
#include "base/Literals.h"
#include "benchmarks/program.h"
#include "benchmarks/song_names.h"
#include "benchmarks/turns.h"
#include "library/FilenameCache.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"

#include <QDir>
#include <QFile>
#include <QTimer>

#include <algorithm>
#include <cstdio>

using namespace kest::qtquick;

namespace {

/// The indexer starts anew and its result is loaded, until all that follows a load is done.
Hold reload(KestQtQuickOperatorState &state, bool duringCheck)
{
    bool loaded = false;
    const auto begin = [&] {
        state.mediaFolders->rebuildActiveMediaFolders(false);
        state.mediaIndex->whenRebuilt([&](const QJsonObject &result) {
            if (result[u"state"] != QLatin1String("succeeded"))
                qFatal("%s", qPrintable(result[u"message"].toString()));
            QTimer::singleShot(0, &state, [&] { loaded = true; }); // after the check and the cache have begun
        });
    };
    return longestTurn(begin, [&] {
        if (duringCheck && !loaded && !state.preflight->mediaPreflightInProgress() &&
            !state.mediaIndex->mediaIndexing())
            state.preflight->runMediaPreflight();
        return loaded && !state.isBusy();
    });
}

struct Overlay
{
    QObject *item;
    QObject *list;

    double type(const QString &query) const
    {
        const double before = threadTime();
        QMetaObject::invokeMethod(item, "publishSearch", QVariant(query));
        QMetaObject::invokeMethod(list, "forceLayout");
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // rows that went
        return threadTime() - before;
    }
    double typing(const std::vector<std::string> &names) const
    {
        std::vector<double> times;
        for (std::size_t i = 0; i < 40; ++i) {
            const std::string &name = names[i * 7919 % names.size()];
            const QString words = QString::fromStdString(name).section(" - ", 1).left(16);
            for (int letters = 1; letters <= words.size(); ++letters)
                times.push_back(type(words.left(letters)));
        }
        std::ranges::sort(times);
        return times[times.size() * 95 / 100];
    }
};

void makeSongs(const QDir &folder, const std::vector<std::string> &names, std::size_t from, std::size_t to)
{
    for (std::size_t i = from; i < to; ++i) {
        const QString disc = QString::number(i / 1000);
        if (i % 1000 == 0)
            folder.mkpath(disc);
        QFile(folder.filePath(disc + '/' + QString::fromStdString(names[i]) + ".mp3")).open(QIODevice::WriteOnly);
    }
}

} // namespace

int main(int argc, char **argv)
{
    const std::size_t many = argc > 1 ? std::strtoul(argv[1], nullptr, 10) : 500'000;
    const int reloads = argc > 2 ? std::atoi(argv[2]) : 6;
    constexpr std::size_t usual = 100'000;
    TimedApplication application(argc, argv);

    SongNames source;
    std::vector<std::string> names(many);
    std::ranges::generate(names, [&] { return source.next(); });
    const QDir songs(application.home.filePath("songs"));
    makeSongs(songs, names, 0, usual);

    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    QObject *item = program.operatorWindow()->findChild<QObject *>("searchOverlay");
    const Overlay overlay{item, item->findChild<QObject *>("searchList")};
    QMetaObject::invokeMethod(item, "openWithText", QVariant(QString()));
    std::vector<double> nothing;
    for (int i = 0; i < 50; ++i)
        nothing.push_back(overlay.type(QString::number(i)));
    std::ranges::sort(nothing);
    const double window = nothing[nothing.size() * 95 / 100];

    const auto print = [&](const char *what, double time, double aim) {
        std::printf("%-52s %6.1f ms, %5.1f times the window's own %.1f ms (aim: under %.0f ms)\n", what, time,
                    time / window, window, aim);
        std::fflush(stdout);
    };
    const auto printFrame = [&](const char *what, const Hold &hold, double aim) {
        std::printf("%-52s %6.1f ms, with waits %6.1f ms (aim: under %.0f ms)\n", what, hold.work, hold.whole, aim);
        std::fflush(stdout);
    };
    stand(2000); // what the last measurement left to do
    state.mediaFolders->addMediaFolderSource(songs.path());
    reload(state, false);
    printFrame("100,000 songs: the longest frame of the file check",
               longestTurn([&] { state.preflight->runMediaPreflight(); }, [&] { return !state.isBusy(); }), 16);
    print("100,000 songs: 95 of 100 key presses, index", overlay.typing(names), 20);
    const FuzzyIndexHandle none;
    state.songSearch->useIndex(none);
    print("100,000 songs: 95 of 100 key presses, no index", overlay.typing(names), 20);

    overlay.type({});
    stand(2000);                                    // what the last measurement left to do
    makeSongs(songs, names, usual, many - reloads); // the indexer takes 500,000 at most
    reload(state, false);
    for (int i = 0; i < reloads; ++i) {
        const bool duringCheck = i % 2 == 1;
        QFile(songs.filePath(u"One More %1.mp3"_s.arg(i))).open(QIODevice::WriteOnly);
        printFrame(duringCheck ? "500,000 songs: the same during a file check"
                               : "500,000 songs: the longest frame of a reload",
                   reload(state, duringCheck), 50);
    }
    return 0;
}
