#include "appearance/SkinArchive.h"

#include "base/Literals.h"
#include "platform/FolderContent.h"
#include "platform/SafeFiles.h"

#include <QtEndian>

#include <zlib.h>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumArchive = 32 << 20;
constexpr qint64 maximumFile = 8 << 20;
constexpr qint64 maximumUnpacked = 64 << 20; // entries may share their data, so the archive's size says nothing of it
constexpr int maximumEntries = 128;

constexpr qint64 endRecordSize = 22, centralHeaderSize = 46, localHeaderSize = 30;
constexpr int stored = 0, deflated = 8;

const QString tooLarge = u"Skin archive is too large"_s;

struct Entry
{
    QString name;
    int method;
    quint32 checksum;
    qint64 packedSize, size, localHeader;
};

/// Numbers are read only where `holds` has said yes.
struct Zip
{
    QByteArrayView bytes;

    bool holds(qint64 at, qint64 length) const { return at + length <= bytes.size(); }
    bool isMarked(qint64 at, QByteArrayView signature) const { return bytes.sliced(at).startsWith(signature); }
    qint64 u16(qint64 at) const { return qFromLittleEndian<quint16>(bytes.data() + at); }
    qint64 u32(qint64 at) const { return qFromLittleEndian<quint32>(bytes.data() + at); }
};

// Each step answers nothing, or why the archive is refused.

QString readDirectory(const Zip &zip, QList<Entry> &entries)
{
    const qint64 end =
        zip.holds(0, endRecordSize) ? zip.bytes.lastIndexOf("PK\5\6", zip.bytes.size() - endRecordSize) : -1;
    if (end < 0)
        return u"Skin archive is not a readable ZIP/WSZ file"_s;
    const qint64 count = zip.u16(end + 10);
    qint64 at = zip.u32(end + 16), unpacked = 0;
    if (count > maximumEntries || !zip.holds(at, zip.u32(end + 12)))
        return u"Skin archive directory is not supported"_s;
    while (entries.size() < count) {
        if (!zip.holds(at, centralHeaderSize) || !zip.isMarked(at, "PK\1\2"))
            return u"Skin archive directory is damaged"_s;
        const qint64 nameLength = zip.u16(at + 28);
        const qint64 length = centralHeaderSize + nameLength + zip.u16(at + 30) + zip.u16(at + 32);
        Entry entry{
            {}, int(zip.u16(at + 10)), quint32(zip.u32(at + 16)), zip.u32(at + 20), zip.u32(at + 24), zip.u32(at + 42)};
        const bool encrypted = zip.u16(at + 8) & 1;
        if (encrypted || entry.size > maximumFile || !zip.holds(at, length) ||
            !zip.holds(entry.localHeader, localHeaderSize))
            return u"Skin archive contains unsupported entries"_s;
        entry.name =
            QString::fromUtf8(zip.bytes.sliced(at + centralHeaderSize, nameLength)).replace(u'\\', u'/').toLower();
        entries.append(entry);
        unpacked += entry.size;
        at += length;
    }
    return unpacked > maximumUnpacked ? tooLarge : QString();
}

/// Empty unless it comes out at exactly that size.
QByteArray inflated(QByteArrayView packed, qint64 size)
{
    z_stream stream = {};
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK)
        return {};
    QByteArray data(size, Qt::Uninitialized);
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(packed.data()));
    stream.avail_in = uInt(packed.size());
    stream.next_out = reinterpret_cast<Bytef *>(data.data());
    stream.avail_out = uInt(size);
    const bool whole = inflate(&stream, Z_FINISH) == Z_STREAM_END && stream.avail_out == 0;
    inflateEnd(&stream);
    return whole ? data : QByteArray();
}

QString readEntry(const Zip &zip, const Entry &entry, SkinFiles &files)
{
    if (entry.name.endsWith(u'/') || entry.name.startsWith(u'/') || entry.name.contains(u"../"))
        return {};
    if (!zip.isMarked(entry.localHeader, "PK\3\4"))
        return u"Skin archive file headers are damaged"_s;
    const qint64 start =
        entry.localHeader + localHeaderSize + zip.u16(entry.localHeader + 26) + zip.u16(entry.localHeader + 28);
    if (!zip.holds(start, entry.packedSize))
        return u"Skin archive entry data is damaged"_s;
    if (entry.method != stored && entry.method != deflated)
        return {};
    const QByteArrayView packed = zip.bytes.sliced(start, entry.packedSize);
    const QByteArray data = entry.method == stored ? packed.toByteArray() : inflated(packed, entry.size);
    if (data.size() != entry.size ||
        crc32(0, reinterpret_cast<const Bytef *>(data.constData()), uInt(data.size())) != entry.checksum)
        return u"Skin archive failed integrity checks"_s;
    files.insert(entry.name.section(u'/', -1), data);
    return {};
}

} // namespace

SkinArchive unpackSkinArchive(QByteArrayView bytes)
{
    const Zip zip{bytes};
    QList<Entry> entries;
    if (const QString error = readDirectory(zip, entries); !error.isEmpty())
        return {{}, error};
    SkinFiles files;
    for (const Entry &entry : std::as_const(entries)) {
        if (const QString error = readEntry(zip, entry, files); !error.isEmpty())
            return {{}, error};
    }
    return {files};
}

SkinArchive readSkinArchive(const QString &path)
{
    const FileContent file = readWholeFile(QFileInfo(path).canonicalFilePath(), maximumArchive);
    if (file.state == FileContent::Read)
        return unpackSkinArchive(file.bytes);
    return {{}, file.state == FileContent::TooLarge ? tooLarge : u"Skin archive could not be opened"_s};
}

QByteArray readSkinFolderFile(const QString &folder, const QString &name)
{
    for (const auto &[file, isFolder] : readFolder(folder, fileNames({name}))) {
        if (!isFolder && file.size() <= maximumFile)
            return readWholeFile(file.canonicalFilePath(), maximumFile).bytes;
    }
    return {};
}

} // namespace kest::qtquick
