#include "playback/Mp3Frames.h"

#include <QtEndian>

#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <vector>

namespace kest::qtquick {

namespace {

constexpr qsizetype headerSize = 4;
/// Decoders look no further for the beginning of the sound either.
constexpr qsizetype longestPreface = 1 << 20;

struct Frame
{
    quint32 form = 0; ///< MPEG version, layer, sample rate, and one channel or two. 0: no frame.
    qsizetype length = 0;
    double seconds = 0;
};

/// Frames of one form that follow each other without a gap.
struct Run
{
    quint32 form = 0;
    qsizetype begin = 0;
    qsizetype end = 0;
    quint32 frames = 0;
    double seconds = 0;
};

/// A frame whose length is not in its header (free format) counts as none.
Frame frameAt(const QByteArray &file, qsizetype at)
{
    static constexpr std::array<std::array<int, 15>, 5> kilobits{{
        {0, 32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448}, // version 1, layer 1
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384},    // layer 2
        {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320},     // layer 3
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256},    // version 2, layer 1
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},         // layers 2 and 3
    }};
    static constexpr std::array rates{44100, 48000, 32000};
    if (at < 0 || at + headerSize > file.size())
        return {};
    const auto header = qFromBigEndian<quint32>(file.constData() + at);
    const quint32 version = header >> 19 & 3, layer = 4 - (header >> 17 & 3), bits = header >> 12 & 15,
                  rateIndex = header >> 10 & 3, padding = header >> 9 & 1;
    if (header >> 21 != 0x7ff || version == 1 || layer == 4 || bits == 0 || bits == 15 || rateIndex == 3)
        return {};
    const bool first = version == 3;
    const int rate = rates[rateIndex] / (first ? 1 : version == 2 ? 2 : 4);
    const int rateOfBits = kilobits[first ? layer - 1 : layer == 1 ? 3 : 4][bits] * 1000;
    const int samples = layer == 1 ? 384 : layer == 3 && !first ? 576 : 1152;
    const int slot = layer == 1 ? 4 : 1; // bytes
    const bool mono = (header >> 6 & 3) == 3;
    return {(header & 0xfffe0c00) | quint32(mono), (samples / 8 / slot * rateOfBits / rate + int(padding)) * slot,
            double(samples) / rate};
}

qsizetype endOfTag(const QByteArray &file)
{
    if (file.size() < 10 || !file.startsWith("ID3"))
        return 0;
    qsizetype size = 0;
    for (int i = 6; i < 10; ++i)
        size = size << 7 | (file[i] & 0x7f);
    return std::min(10 + size, file.size());
}

/// Noise looks like a header now and then, so a frame behind noise counts only with another one after it.
std::vector<Run> findRuns(const QByteArray &file, qsizetype from)
{
    std::vector<Run> runs;
    for (qsizetype at = from, expected = from; at < file.size();) {
        const Frame frame = frameAt(file, at);
        const qsizetype end = std::min(at + frame.length, file.size());
        if (frame.form && (at == expected || end == file.size() || frameAt(file, end).form)) {
            if (at != expected || runs.empty() || runs.back().form != frame.form)
                runs.push_back({.form = frame.form, .begin = at});
            Run &run = runs.back();
            at = expected = run.end = end;
            ++run.frames;
            run.seconds += frame.seconds;
        } else {
            if (runs.empty() && at - from > longestPreface)
                break;
            at = file.indexOf(char(0xff), at + 1);
            if (at < 0)
                break;
        }
    }
    return runs;
}

/// The first frame may say how long the song is.
void correctLength(QByteArray &file, quint32 frames)
{
    const auto header = qFromBigEndian<quint32>(file.constData());
    const bool first = (header >> 19 & 3) == 3, mono = (header >> 6 & 3) == 3;
    char *info = file.data() + headerSize + (first ? (mono ? 17 : 32) : (mono ? 9 : 17));
    if (info + 16 > file.constData() + file.size() || (std::memcmp(info, "Xing", 4) && std::memcmp(info, "Info", 4)))
        return;
    const auto flags = qFromBigEndian<quint32>(info + 4);
    info += 8;
    if (flags & 1) {
        qToBigEndian(frames, info);
        info += 4;
    }
    if (flags & 2)
        qToBigEndian(quint32(file.size()), info);
}

} // namespace

void keepOneMp3Form(QByteArray &file)
{
    const qsizetype soundBegins = endOfTag(file);
    const std::vector<Run> runs = findRuns(file, soundBegins);
    qsizetype sound = 0;
    std::map<quint32, double> seconds;
    for (const Run &run : runs) {
        sound += run.end - run.begin;
        seconds[run.form] += run.seconds;
    }
    if (runs.size() < 2 || sound < (file.size() - soundBegins) / 2) // one form throughout, or no MP3 at all
        return;
    const quint32 form = std::ranges::max_element(seconds, {}, &std::pair<const quint32, double>::second)->first;
    qsizetype kept = 0;
    quint32 frames = 0;
    for (const Run &run : runs) {
        if (run.form != form)
            continue;
        std::memmove(file.data() + kept, file.constData() + run.begin, size_t(run.end - run.begin));
        kept += run.end - run.begin;
        frames += run.frames;
    }
    file.truncate(kept);
    correctLength(file, frames);
}

} // namespace kest::qtquick
