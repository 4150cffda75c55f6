#pragma once
#include <algorithm>
#include <chrono>
#include <vector>

/// What the benchmarks share: the time of a piece of work in milliseconds.
template <typename Work>
double milliseconds(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// The middle one of several runs.
template <typename Work>
double typicalMilliseconds(int runs, Work work)
{
    std::vector<double> times;
    for (int i = 0; i < runs; ++i)
        times.push_back(milliseconds(work));
    std::ranges::nth_element(times, times.begin() + runs / 2);
    return times[runs / 2];
}
