#pragma once
// MP3 files with tags written byte by byte.
#include "SongFolder.h"
#include "TestFiles.h"

namespace kest::test {

inline QByteArray id3Size(qsizetype size, int bitsInByte)
{
    QByteArray bytes;
    for (int place = 3; place >= 0; --place)
        bytes.append(char(size >> (place * bitsInByte) & ((1 << bitsInByte) - 1)));
    return bytes;
}

inline QByteArray id3Frame(const char *id, const QByteArray &body, int version = 4)
{
    return id + id3Size(body.size(), version == 4 ? 7 : 8) + QByteArray(2, 0) + body;
}

inline QByteArray taggedMp3(const QByteArray &frames, int version = 4)
{
    return "ID3" + QByteArray(1, char(version)) + QByteArray(2, 0) + id3Size(frames.size(), 7) + frames + silentMp3();
}

} // namespace kest::test
