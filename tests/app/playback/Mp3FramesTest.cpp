// What of a file reaches the player, with frames made by hand.
#include "playback/Mp3Frames.h"

#include <QtEndian>

#include <gtest/gtest.h>

#include <random>

using kest::qtquick::keepOneMp3Form;

namespace {

struct Form
{
    QByteArray header;
    int length;

    QByteArray frames(int count, char filling = 0) const
    {
        return (header + QByteArray(length - header.size(), filling)).repeated(count);
    }
};
const Form stereo{"\xff\xfb\x90\x40", 417}; // 44.1 kHz
const Form mono{"\xff\xfb\x90\xc0", 417};
const Form slowMono{"\xff\xf3\x80\xc0", 208};   // 22.05 kHz
const Form slowStereo{"\xff\xfb\x98\x40", 576}; // 32 kHz

QByteArray noise(int size)
{
    std::mt19937 dice(1);
    QByteArray bytes(size, 0);
    std::ranges::generate(bytes, [&] { return char(dice()); });
    return bytes;
}

} // namespace

TEST(Mp3Frames, OnlyTheFormOfMostOfTheSongReachesThePlayer)
{
    const QByteArray tag = QByteArray("ID3\4\0\0\0\0\4\0", 10) + QByteArray(512, 'x'),
                     end = "TAG" + QByteArray(125, ' ');
    const struct
    {
        const char *what;
        QByteArray file, played;
    } cases[] = {
        {"one form", tag + stereo.frames(9) + end, tag + stereo.frames(9) + end},
        {"a second, shorter part", tag + stereo.frames(9) + slowMono.frames(5) + end, stereo.frames(9)},
        {"a shorter part first", slowStereo.frames(5) + stereo.frames(9, 1), stereo.frames(9, 1)},
        {"one odd frame in the middle", stereo.frames(4) + mono.frames(1) + stereo.frames(5, 1),
         stereo.frames(4) + stereo.frames(5, 1)},
        {"one odd frame first", mono.frames(1) + stereo.frames(9), stereo.frames(9)},
        {"one odd frame last", stereo.frames(9) + mono.frames(1), stereo.frames(9)},
        {"every second frame odd", (stereo.frames(1) + mono.frames(1)).repeated(4) + stereo.frames(1),
         stereo.frames(5)},
        {"a damaged stretch", stereo.frames(6) + QByteArray(4096, 'x') + stereo.frames(5, 1),
         stereo.frames(6) + stereo.frames(5, 1)},
        {"a frame that was cut off", stereo.frames(6) + slowMono.frames(3) + stereo.frames(4).chopped(100),
         stereo.frames(10).chopped(100)},
        {"no MP3", noise(3 << 20), noise(3 << 20)},
        {"hardly anything", "\xff", "\xff"},
    };
    for (const auto &c : cases) {
        QByteArray file = c.file;
        keepOneMp3Form(file);
        EXPECT_TRUE(file == c.played) << c.what << ": " << file.size() << " bytes instead of " << c.played.size();
    }
}

TEST(Mp3Frames, SongThatWasCutSaysHowLongItIsNow)
{
    QByteArray first = stereo.frames(1);
    first.replace(36, 16, QByteArray("Info\0\0\0\3\0\0\0\x63\0\0\0\x63", 16));
    QByteArray file = first + stereo.frames(6) + mono.frames(5);
    keepOneMp3Form(file);
    ASSERT_EQ(file.size(), 7 * stereo.length);
    EXPECT_EQ(qFromBigEndian<quint32>(file.constData() + 44), 7);
    EXPECT_EQ(qFromBigEndian<quint32>(file.constData() + 48), 7 * stereo.length);
}
