// Three playing streams with equalizer, tempo, key and every effect, against the bare tempo and key change.
// A block must not allocate, and silence after reverb must not take longer than music.
#include "kest_pcm.h"

#include <soundtouch/SoundTouch.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <vector>

static std::atomic<long> allocations = 0;

[[gnu::noinline]] void *operator new(std::size_t size)
{
    ++allocations;
    if (void *memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void *memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void *memory, std::size_t) noexcept
{
    std::free(memory);
}

namespace {

constexpr int rate = 48000;
constexpr int channels = 2;
constexpr int blockFrames = 1024;
constexpr int streams = 3;
constexpr double tempo = 1.1;
constexpr int key = 2;
using Block = std::vector<float>;

std::vector<Block> music(int seconds)
{
    std::vector<Block> blocks(std::size_t(rate) * seconds / blockFrames, Block(blockFrames * channels));
    double at = 0;
    for (Block &block : blocks) {
        for (std::size_t i = 0; i < block.size(); i += channels, at += 1.0 / rate) {
            block[i] = static_cast<float>(0.4 * std::sin(at * 2764) + 0.2 * std::sin(at * 700 * std::sin(at)));
            block[i + 1] = static_cast<float>(0.4 * std::sin(at * 4147) * std::sin(at * 9));
        }
    }
    return blocks;
}

template <class Work>
double seconds(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void play(kest::core::PcmProcessor (&chains)[streams], const std::vector<Block> &blocks)
{
    static Block out[streams];
    for (const Block &block : blocks) {
        for (int i = 0; i < streams; ++i)
            chains[i].process(block, out[i]);
    }
}

} // namespace

int main()
{
    constexpr int length = 60;
    const auto song = music(length);
    const std::vector<Block> silence(song.size(), Block(blockFrames * channels));

    soundtouch::SoundTouch bare[streams];
    for (auto &engine : bare) {
        engine.setSampleRate(rate);
        engine.setChannels(channels);
        engine.setTempo(tempo);
        engine.setPitchSemiTones(key);
    }
    Block out(16 * blockFrames * channels);
    const auto playBare = [&] {
        for (const Block &block : song) {
            for (auto &engine : bare) {
                engine.putSamples(block.data(), blockFrames);
                while (engine.receiveSamples(out.data(), 16 * blockFrames) != 0) {
                }
            }
        }
    };

    kest::core::PcmProcessor chains[streams];
    std::vector<double> gains(15);
    for (std::size_t i = 0; i < gains.size(); ++i)
        gains[i] = i % 2 ? 3 : -3;
    for (auto &chain : chains) {
        chain.configure(rate, channels);
        chain.setControls(tempo, key, gains);
        chain.setEffectParameters({0.2, 320, 0.4, 0.35, 0.2, 0.5, 0.5, 0.15, 0.8, 8, 18});
    }

    playBare();
    play(chains, song);
    const double baseline = seconds(playBare);
    const long before = allocations;
    const double full = seconds([&] { play(chains, song); });
    const long allocated = allocations - before;
    play(chains, silence); // by now the reverb rings far below hearing
    const double quiet = seconds([&] { play(chains, silence); });
    const double quietBare = quiet / full;

    std::printf("bare stretcher         %6.2f ms per second of sound\n", baseline / length * 1000);
    std::printf("whole chain            %6.2f ms, %.2f x bare\n", full / length * 1000, full / baseline);
    std::printf("silence after reverb   %6.2f ms, %.2f x music\n", quiet / length * 1000, quietBare);
    std::printf("allocations per block  %6.2f\n", double(allocated) / double(song.size() * streams));
    return allocated == 0 && quietBare < 1.25 ? 0 : 1;
}
