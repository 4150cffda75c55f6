#include "library/Mp3Tags.h"

#include "base/Literals.h"
#include "base/StructuredText.h"
#include "platform/SafeFiles.h"

#include "kest_providers.h"
#include "kest_velt.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

namespace kest::qtquick {

namespace {

constexpr qint64 id3HeaderSize = 10;
constexpr qint64 chunkSize = 1 << 20;

bool isMpegFrameHeader(const QByteArray &head)
{
    if (head.size() < 4)
        return false;
    const auto format = quint8(head[1]);
    const auto rates = quint8(head[2]);
    return quint8(head[0]) == 0xFF && format >= 0xE0 && (format & 0x18) != 0x08 && (format & 0x06) != 0 &&
           (rates & 0x0C) != 0x0C && rates >= 0x10 && rates <= 0xEF;
}

/// MP4, RIFF and Ogg count from the first byte of the file: a tag in front of them ruins the sound.
bool isOtherContainer(const QByteArray &head)
{
    return head.mid(4, 4) == "ftyp" || head.startsWith("RIFF") || head.startsWith("OggS");
}

QByteArray editDocument(const TagFields &edits)
{
    QJsonObject object;
    for (const auto &[key, text] : edits.asKeyValueRange())
        object.insert(key, text);
    return convertedDocument(QJsonDocument(object).toJson(QJsonDocument::Compact), KEST_VELT_FORMAT_AUTO);
}

struct Id3Reply
{
    bool ok = false;
    QString error;
    QJsonObject document;
    QByteArray newTag;

    qint64 audioOffset() const { return document[u"audioOffset"].toInteger(); }
};

/// Reads the tag and no more of the file, which stands at its start.
Id3Reply runId3Edit(QFile &file, const std::optional<QByteArray> &edit)
{
    QByteArray tag = file.read(id3HeaderSize);
    const auto bytes = [&tag] { return reinterpret_cast<const uint8_t *>(tag.constData()); };
    if (const qint64 size = kest_velt_id3_tag_size(bytes(), uint64_t(tag.size())); size > tag.size())
        tag += file.read(size - tag.size());
    if (file.error() != QFile::NoError)
        return {.error = file.errorString()};

    Id3Reply reply;
    const auto keep = [](const char *json, uint64_t jsonLength, const uint8_t *newTag, uint64_t tagLength, void *user) {
        auto &answer = *static_cast<Id3Reply *>(user);
        answer.document = QJsonDocument::fromJson(QByteArray(json, qsizetype(jsonLength))).object();
        answer.newTag = QByteArray(reinterpret_cast<const char *>(newTag), qsizetype(tagLength));
    };
    kest_velt_id3_edit(bytes(), uint64_t(tag.size()), edit ? edit->constData() : nullptr,
                       edit ? uint64_t(edit->size()) : 0, keep, &reply);
    reply.ok = reply.document.value(u"ok").toBool();
    reply.error = reply.document.value(u"error").toString();
    return reply;
}

} // namespace

bool isEditableMp3File(const QString &path)
{
    if (QFileInfo(path).suffix().compare(u"mp3", Qt::CaseInsensitive) == 0)
        return true;
    QFile file(path);
    const QByteArray head = file.open(QIODevice::ReadOnly | QIODevice::Unbuffered) ? file.read(id3HeaderSize) : "";
    const bool isUtf16Text = head.startsWith("\xFF\xFE"); // its mark is a valid frame header too
    return head.startsWith("ID3") || (isMpegFrameHeader(head) && !isUtf16Text);
}

Mp3Tag readFileEditorTag(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {.error = file.errorString()};
    const Id3Reply reply = runId3Edit(file, std::nullopt);
    if (!reply.ok)
        return {.error = reply.error};

    Mp3Tag tag{.ok = true, .loaded = reply.document[u"loaded"].toBool(), .audioOffset = reply.audioOffset()};
    const QJsonObject fields = reply.document[u"fields"].toObject();
    for (auto field = fields.begin(); field != fields.end(); ++field)
        tag.fields.insert(field.key(), field->toString());
    if (reply.document[u"karaokeProviderPresent"].toBool()) {
        tag.karaokeProvider = reply.document[u"karaokeProvider"].toString();
        tag.karaokeProviderSource = u"metadata"_s;
    } else {
        const std::string name = QFileInfo(path).completeBaseName().toStdString();
        tag.karaokeProvider = QString::fromStdString(core::splitProviderToken(name).code);
        tag.karaokeProviderSource = tag.karaokeProvider.isEmpty() ? QString() : u"filename"_s;
    }
    return tag;
}

bool Mp3TagRewrite::prepare(const TagFields &edits)
{
    if (!m_source.open(QIODevice::ReadOnly))
        return fail(m_source.errorString());
    m_opened = fileStamp(m_source);
    if (!m_opened || isOtherContainer(m_source.peek(id3HeaderSize)))
        return false;
    const Id3Reply reply = runId3Edit(m_source, editDocument(edits));
    if (!reply.ok)
        return fail(reply.error);
    if (!m_source.seek(reply.audioOffset()))
        return fail(u"Could not seek to MP3 audio data"_s);
    if (!m_copy.open(QIODevice::WriteOnly) || !writeAll(m_copy, reply.newTag))
        return fail(m_copy.errorString());
    return copyAudio(reply.audioOffset());
}

bool Mp3TagRewrite::copyAudio(qint64 audioOffset)
{
    qint64 copied = 0;
    while (!m_source.atEnd()) {
        const QByteArray chunk = m_source.read(chunkSize);
        if (chunk.isEmpty() || m_source.error() != QFile::NoError)
            return fail(u"Could not read MP3 audio data"_s);
        if (!writeAll(m_copy, chunk))
            return fail(m_copy.errorString());
        copied += chunk.size();
    }
    m_copiedAll = copied == m_opened->size - audioOffset;
    return m_copy.flush() || fail(m_copy.errorString());
}

bool Mp3TagRewrite::commit()
{
    if (!m_copiedAll || fileStamp(m_source.fileName()) != m_opened)
        return fail(u"MP3 changed during metadata editing; replacement cancelled"_s);
    m_source.close();
    return m_copy.commit() || fail(m_copy.errorString());
}

bool Mp3TagRewrite::fail(const QString &error)
{
    m_error = error;
    return false;
}

bool writeFileEditorTag(const QString &path, const TagFields &edits, QString &error)
{
    Mp3TagRewrite rewrite(path);
    const bool written = rewrite.prepare(edits) && rewrite.commit();
    error = rewrite.error();
    return written;
}

} // namespace kest::qtquick
