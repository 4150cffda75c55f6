#pragma once
// A song whose sound and picture change together: a short tone and new lyrics every second.
#include "base/Literals.h"

#include <QByteArray>
#include <QFile>
#include <QProcess>
#include <QString>
#include <QtEndian>

namespace kest::test {

inline QByteArray cdgPacket(char instruction, std::initializer_list<int> data)
{
    QByteArray packet(24, 0);
    packet[0] = 9;
    packet[1] = instruction;
    int at = 4;
    for (const int value : data)
        packet[at++] = char(value);
    return packet;
}

/// 300 packets a second; at every whole second fifty tiles take another colour.
inline QByteArray cdgSong(int seconds)
{
    QByteArray song = cdgPacket(30, {0, 0, 63, 63, 48, 0, 3, 0, 0, 63, 12, 48, 51, 15, 15, 51});
    song += cdgPacket(1, {0, 0});
    for (int second = 0; second < seconds; ++second) {
        const int color = 1 + second % 7;
        for (int tile = 0; tile < 50; ++tile)
            song +=
                cdgPacket(6, {0, color, 5 + tile / 25, 5 + tile % 25, 63, 63, 63, 63, 63, 63, 63, 63, 63, 63, 63, 63});
        song += QByteArray((300 * (second + 1) - int(song.size()) / 24) * 24, 0);
    }
    return song;
}

/// Writes PATH.mp3 and PATH.cdg.
inline bool makeKaraokeSong(const QString &path, int seconds)
{
    QFile cdg(path + u".cdg"_s);
    if (!cdg.open(QIODevice::WriteOnly) || cdg.write(cdgSong(seconds)) < 0)
        return false;
    return QProcess::execute(u"ffmpeg"_s,
                             {u"-loglevel"_s, u"error"_s, u"-y"_s, u"-f"_s, u"lavfi"_s, u"-i"_s,
                              u"aevalsrc='if(lt(mod(t,1),0.1),0.7*sin(2*PI*700*t),0)':s=44100:d=%1"_s.arg(seconds),
                              path + u".mp3"_s}) == 0;
}

/// A wave file of silence.
inline QByteArray waveSound(quint32 seconds)
{
    const quint32 bytes = 8000 * seconds;
    QByteArray sound =
        QByteArray::fromHex("524946460000000057415645666d74201000000001000100401f0000401f00000100080064617461"
                            "00000000");
    qToLittleEndian(bytes + 36, sound.data() + 4);
    qToLittleEndian(bytes, sound.data() + 40);
    return sound + QByteArray(bytes, char(0x80));
}

} // namespace kest::test
