#pragma once
// A night with 100 singers and 500,000 songs, ready for its first song, and the memory that the program takes.
#include "benchmarks/turns.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "operator/PublishedState.h"
#include "tests/support/KaraokeFile.h"
#include "tests/support/SoundServer.h"

#include <kest_core.h>

#include <cstdio>
#include <malloc.h>

/// Every singer has queued the one song that has files. The sound server must run before the program does.
inline void prepareBusyNight(RunningProgram &program, const QTemporaryDir &home, int songSeconds)
{
    auto &state = program.operatorState();
    kest_core *core = state.core.get();
    if (!kest::test::makeKaraokeSong(home.filePath("song"), songSeconds))
        qFatal("no song could be made");
    const int song = kest_core_add_song(core, home.filePath("song.mp3").toUtf8(), "Song", "Band", "mp3");
    for (int i = 1; i < 500'000; ++i)
        kest_core_add_song(core, "/songs/" + QByteArray::number(i) + ".mp3", "Title", "Artist", "mp3");
    for (int i = 0; i < 100; ++i)
        kest_core_enqueue(core, song, kest_core_add_singer(core, "Singer " + QByteArray::number(i)));
    state.session->confirmSessionReady();
    state.windows->setSafetyMode(false);
    state.published->refreshPublishedState();
    program.window().setGeometry(0, 0, 1920, 1080);
    longestTurn([] {}, [&] { return !state.isBusy(); });
}

/// "VmRSS" is the resident memory, "VmHWM" its peak.
inline double megabytes(const std::string &kind)
{
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word && word != kind + ':';) {
    }
    double kilobytes = 0;
    status >> kilobytes;
    return kilobytes / 1000;
}

/// Gives back what is free, and has the peak start from what is left.
inline double settledMegabytes()
{
    malloc_trim(0);
    std::ofstream("/proc/self/clear_refs") << "5";
    return megabytes("VmRSS");
}
