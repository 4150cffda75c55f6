#include "recording/TakeFile.h"

#include "base/Literals.h"
#include "platform/SafeFiles.h"

#include <QDataStream>
#include <QDir>
#include <QFileInfo>
#include <QtEndian>

#include <FLAC/stream_encoder.h>

#include <vector>

namespace kest::qtquick {

namespace {

class FlacTake : public TakeFile
{
public:
    bool open(const QString &path, int channels, int sampleRate) override
    {
        m_channels = std::size_t(channels);
        m_encoder.reset(FLAC__stream_encoder_new());
        FLAC__StreamEncoder *encoder = m_encoder.get();
        if (!encoder)
            return fail(u"Could not create FLAC encoder"_s);
        FLAC__stream_encoder_set_channels(encoder, uint32_t(channels));
        FLAC__stream_encoder_set_bits_per_sample(encoder, 16);
        FLAC__stream_encoder_set_sample_rate(encoder, uint32_t(sampleRate));
        FLAC__stream_encoder_set_compression_level(encoder, 8);
        FLAC__stream_encoder_set_verify(encoder, true);
        // The library's own file is buffered: many seconds of a quiet take would wait there.
        const FLAC__StreamEncoderInitStatus status =
            create(path) ? FLAC__stream_encoder_init_stream(encoder, onWrite, onSeek, onTell, nullptr, this)
                         : FLAC__STREAM_ENCODER_INIT_STATUS_ENCODER_ERROR;
        if (status == FLAC__STREAM_ENCODER_INIT_STATUS_OK)
            return true;
        m_encoder.reset();
        if (m_file.isOpen())
            m_file.remove();
        return fail(
            u"Could not open FLAC recording file: %1"_s.arg(reason(FLAC__StreamEncoderInitStatusString[status])));
    }

    bool write(std::span<const qint16> samples) override
    {
        m_wide.assign(samples.begin(), samples.end());
        const auto frames = uint32_t(samples.size() / m_channels);
        return FLAC__stream_encoder_process_interleaved(m_encoder.get(), m_wide.data(), frames) ||
               fail(u"Could not write FLAC recording frames: %1"_s.arg(state()));
    }

    void finish() override
    {
        if (!FLAC__stream_encoder_finish(m_encoder.get()))
            fail(u"Could not finalize FLAC recording: %1"_s.arg(state()));
        m_encoder.reset();
        m_file.close();
    }

private:
    /// What the system said comes first: a long message is cut off at its end.
    QString reason(const char *name) const
    {
        const QString text = QString::fromLatin1(name);
        return m_diskError.isEmpty() ? text : u"%1 (%2)"_s.arg(m_diskError, text);
    }
    QString state() const
    {
        return reason(FLAC__StreamEncoderStateString[FLAC__stream_encoder_get_state(m_encoder.get())]);
    }

    static FLAC__StreamEncoderWriteStatus onWrite(const FLAC__StreamEncoder *, const FLAC__byte *bytes, size_t size,
                                                  uint32_t frames, uint32_t, void *take)
    {
        return static_cast<FlacTake *>(take)->store({bytes, qsizetype(size)}, frames)
                   ? FLAC__STREAM_ENCODER_WRITE_STATUS_OK
                   : FLAC__STREAM_ENCODER_WRITE_STATUS_FATAL_ERROR;
    }
    static FLAC__StreamEncoderSeekStatus onSeek(const FLAC__StreamEncoder *, FLAC__uint64 offset, void *take)
    {
        return static_cast<FlacTake *>(take)->m_file.seek(qint64(offset)) ? FLAC__STREAM_ENCODER_SEEK_STATUS_OK
                                                                          : FLAC__STREAM_ENCODER_SEEK_STATUS_ERROR;
    }
    static FLAC__StreamEncoderTellStatus onTell(const FLAC__StreamEncoder *, FLAC__uint64 *offset, void *take)
    {
        *offset = FLAC__uint64(static_cast<FlacTake *>(take)->m_file.pos());
        return FLAC__STREAM_ENCODER_TELL_STATUS_OK;
    }

    std::size_t m_channels = 1;
    std::vector<FLAC__int32> m_wide;
    std::unique_ptr<FLAC__StreamEncoder, void (*)(FLAC__StreamEncoder *)> m_encoder{nullptr,
                                                                                    FLAC__stream_encoder_delete};
};

class WavTake : public TakeFile
{
public:
    bool open(const QString &path, int channels, int sampleRate) override
    {
        m_channels = quint16(std::clamp(channels, 1, 65535));
        m_sampleRate = quint32(sampleRate);
        return (create(path) && store(header(0, 0), 0)) ||
               fail(u"Could not open recording file: %1"_s.arg(m_diskError));
    }

    bool write(std::span<const qint16> samples) override
    {
        m_bytes.resize(qsizetype(samples.size_bytes()));
        qToLittleEndian<qint16>(samples.data(), qsizetype(samples.size()), m_bytes.data());
        return store(m_bytes, qint64(samples.size() / m_channels)) || writeFailed();
    }

    void finish() override
    {
        const qint64 data = framesStored() * m_channels * 2;
        if (!m_file.seek(0) || !store(header(data + 36, data), 0))
            writeFailed();
        m_file.close();
    }

private:
    bool writeFailed() { return fail(u"Could not write recording file: %1"_s.arg(m_diskError)); }

    QByteArray header(qint64 riffSize, qint64 dataSize) const
    {
        const auto field = [](qint64 size) { return quint32(std::min<qint64>(size, UINT32_MAX)); };
        QByteArray bytes;
        QDataStream out(&bytes, QIODevice::WriteOnly);
        out.setByteOrder(QDataStream::LittleEndian);
        out.writeRawData("RIFF", 4);
        out << field(riffSize);
        out.writeRawData("WAVEfmt ", 8);
        out << quint32(16) << quint16(1) << m_channels << m_sampleRate << quint32(m_sampleRate * m_channels * 2)
            << quint16(m_channels * 2) << quint16(16);
        out.writeRawData("data", 4);
        out << field(dataSize);
        return bytes;
    }

    quint16 m_channels = 1;
    quint32 m_sampleRate = 0;
    QByteArray m_bytes;
};

} // namespace

std::unique_ptr<TakeFile> TakeFile::flac()
{
    return std::make_unique<FlacTake>();
}

std::unique_ptr<TakeFile> TakeFile::wav()
{
    return std::make_unique<WavTake>();
}

bool TakeFile::create(const QString &path)
{
    QDir().mkpath(QFileInfo(path).absolutePath());
    QFile::remove(path);
    m_file.setFileName(path);
    if (!m_file.open(QIODevice::WriteOnly | QIODevice::NewOnly | QIODevice::Unbuffered))
        m_diskError = m_file.errorString();
    return m_file.isOpen();
}

bool TakeFile::store(QByteArrayView bytes, qint64 frames)
{
    const qint64 end = m_file.pos();
    if (!writeAll(m_file, bytes)) {
        m_diskError = m_file.errorString();
        if (frames > 0)
            m_file.resize(end);
        return false;
    }
    m_framesStored += frames;
    return true;
}

bool TakeFile::fail(const QString &why)
{
    if (m_error.isEmpty())
        m_error = why;
    return false;
}

} // namespace kest::qtquick
