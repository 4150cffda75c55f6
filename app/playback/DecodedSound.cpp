#include "playback/DecodedSound.h"

#include "playback/SoundPackets.h"

#include <QFile>
#include <QtEndian>

#include <algorithm>
#include <cstring>
#include <span>
#include <vector>

namespace kest::qtquick {

namespace {

constexpr int bytesPerSample = sizeof(float);

struct Form
{
    int rate = 0;
    int channels = 0;
    quint64 speakers = 0;

    qsizetype bytesPerFrame() const { return qsizetype(channels) * bytesPerSample; }
};

/// Never less than an ordinary song has: its first seconds may be somebody's voice from a telephone.
Form formFor(const AVFrame &first)
{
    AVChannelLayout layout{};
    av_channel_layout_default(&layout, std::clamp(first.ch_layout.nb_channels, 2, 8));
    return {std::clamp(first.sample_rate, 44100, 192000), layout.nb_channels, layout.u.mask};
}

/// As a 64-bit wave, because an evening's mix is longer than the usual one can say.
QByteArray waveHeader(const Form &form, qint64 frames)
{
    QByteArray header;
    const auto add = [&header](auto number) {
        number = qToLittleEndian(number);
        header.append(reinterpret_cast<const char *>(&number), sizeof number);
    };
    const quint64 bytes = quint64(frames * form.bytesPerFrame());
    header += "RF64\xff\xff\xff\xffWAVEds64";
    add(quint32(28));
    add(bytes + 96);
    add(bytes);
    add(quint64(frames));
    add(quint32(0));
    header += "fmt ";
    add(quint32(40));
    add(quint16(0xfffe));
    add(quint16(form.channels));
    add(quint32(form.rate));
    add(quint32(form.rate * form.bytesPerFrame()));
    add(quint16(form.bytesPerFrame()));
    add(quint16(8 * bytesPerSample));
    add(quint16(22));
    add(quint16(8 * bytesPerSample));
    add(quint32(form.speakers));
    header += QByteArray::fromHex("0300000000001000800000aa00389b71"); // floating point
    header += "data\xff\xff\xff\xff";
    return header;
}

} // namespace

class DecodedSound::Decoder
{
public:
    Decoder(QIODevice &file, const QByteArray &name, const std::atomic_bool &abandoned)
        : m_packets(file, name, abandoned)
    {
        if (!m_packets.open())
            return;
        const double seconds = m_packets.countSeconds();
        m_codec = m_packets.makeDecoder();
        if (!m_codec || !readFrame())
            return;
        m_hasFrame = true;
        m_form = formFor(*m_frame);
        m_length = std::max<qint64>(qint64(seconds * m_form.rate), 1);
        m_header = waveHeader(m_form, m_length);
    }

    qint64 size() const { return m_length > 0 ? m_header.size() + m_length * m_form.bytesPerFrame() : 0; }
    /// -1 when the sound has ended well before its length.
    qint64 read(qint64 at, char *to, qint64 most);

private:
    std::span<const float> soundFrom(qint64 frame);
    void moveTo(qint64 frame);
    bool decodeBlock();
    bool readFrame();
    void convertFrame();
    void flushConverter();
    qint64 blockEnds() const { return m_blockBegins + qint64(m_block.size()) / m_form.channels; }

    SoundPackets m_packets;
    CodecPointer m_codec;
    FramePointer m_frame{av_frame_alloc()};
    bool m_hasFrame = false; ///< It waits for its time.

    ResamplerPointer m_converter;
    AVSampleFormat m_convertedFormat = AV_SAMPLE_FMT_NONE;
    int m_convertedRate = 0;
    AVChannelLayout m_convertedLayout{};

    Form m_form;
    qint64 m_length = 0; ///< Of the whole sound, in frames of that form, as all that follow.
    QByteArray m_header;
    std::vector<float> m_block;
    qint64 m_blockBegins = 0;
    qint64 m_sought = 0; ///< The next frame says where the decoder went on.
};

qint64 DecodedSound::Decoder::read(qint64 at, char *to, qint64 most)
{
    most = std::min(most, size() - at);
    if (most <= 0)
        return 0;
    if (at < m_header.size()) {
        most = std::min(most, m_header.size() - at);
        std::memcpy(to, m_header.constData() + at, size_t(most));
        return most;
    }
    const qint64 bytes = m_form.bytesPerFrame(), sound = at - m_header.size();
    const auto samples = std::as_bytes(soundFrom(sound / bytes));
    if (samples.empty()) { // containers are a little off
        if (m_length - sound / bytes > m_form.rate)
            return -1;
        std::memset(to, 0, size_t(most));
        return most;
    }
    const auto rest = samples.subspan(size_t(sound % bytes));
    most = std::min(most, qint64(rest.size()));
    std::memcpy(to, rest.data(), size_t(most));
    return most;
}

std::span<const float> DecodedSound::Decoder::soundFrom(qint64 frame)
{
    if (frame < m_blockBegins || frame > blockEnds() + m_form.rate || (frame >= blockEnds() && m_packets.hasFailed()))
        moveTo(frame);
    while (frame >= blockEnds()) {
        if (!decodeBlock())
            return {};
    }
    return std::span(m_block).subspan(size_t((frame - m_blockBegins) * m_form.channels));
}

void DecodedSound::Decoder::moveTo(qint64 frame)
{
    constexpr double leadIn = 0.5; // decoders need some of what comes before
    m_packets.moveTo(double(frame) / m_form.rate - leadIn);
    if (CodecPointer fresh = m_packets.makeDecoder()) // the old one may expect the form of another part
        m_codec = std::move(fresh);
    m_converter.reset();
    m_block.clear();
    m_hasFrame = false;
    m_sought = m_blockBegins = frame;
}

bool DecodedSound::Decoder::decodeBlock()
{
    const qint64 tolerance = m_form.rate / 10; // some containers keep time badly
    m_blockBegins = blockEnds();
    m_block.clear();
    while (m_block.empty()) {
        if (!m_hasFrame && !readFrame()) {
            flushConverter();
            return !m_block.empty();
        }
        m_hasFrame = true;
        qint64 begins = m_blockBegins;
        if (m_frame->pts != AV_NOPTS_VALUE)
            begins = av_rescale(m_frame->pts, m_form.rate, AV_TIME_BASE);
        const bool isFirst = m_sought >= 0; // it sets the time for all that follow
        if (isFirst)
            m_blockBegins = std::min(begins, std::exchange(m_sought, -1));
        const qint64 missing = begins - m_blockBegins;
        if (missing > (isFirst ? 0 : tolerance)) {
            const qint64 silent = missing < 2 * m_form.rate ? missing : m_form.rate;
            m_block.assign(size_t(silent * m_form.channels), 0);
            return true;
        }
        m_hasFrame = false;
        if (missing >= -tolerance)
            convertFrame();
    }
    return true;
}

bool DecodedSound::Decoder::readFrame()
{
    for (;;) {
        if (avcodec_receive_frame(m_codec.get(), m_frame.get()) >= 0) {
            // A damaged header may name any rate, and conversion from an absurd one takes all memory or for ever.
            if (m_frame->nb_samples > 0 && m_frame->sample_rate >= 4000 && m_frame->sample_rate <= 768000 &&
                m_frame->ch_layout.nb_channels > 0)
                return true;
        } else if (const AVPacket *packet = m_packets.next()) {
            avcodec_send_packet(m_codec.get(), packet);               // a damaged one is left out
        } else if (avcodec_send_packet(m_codec.get(), nullptr) < 0) { // the decoder has given its last already
            return false;
        }
    }
}

void DecodedSound::Decoder::convertFrame()
{
    const AVFrame &frame = *m_frame;
    if (!m_converter || frame.format != m_convertedFormat || frame.sample_rate != m_convertedRate ||
        av_channel_layout_compare(&frame.ch_layout, &m_convertedLayout) != 0) {
        flushConverter();
        m_convertedFormat = AVSampleFormat(frame.format);
        m_convertedRate = frame.sample_rate;
        av_channel_layout_copy(&m_convertedLayout, &frame.ch_layout);
        AVChannelLayout layout{};
        av_channel_layout_from_mask(&layout, m_form.speakers);
        SwrContext *converter = nullptr;
        swr_alloc_set_opts2(&converter, &layout, AV_SAMPLE_FMT_FLT, m_form.rate, &frame.ch_layout, m_convertedFormat,
                            frame.sample_rate, 0, nullptr);
        m_converter.reset(converter);
        constexpr double bothSides[] = {1, 1}; // else one channel would be played more softly than two
        if (converter && frame.ch_layout.nb_channels == 1 && m_form.channels == 2)
            swr_set_matrix(converter, bothSides, 1);
        if (converter && swr_init(converter) < 0)
            m_converter.reset();
    }
    if (!m_converter)
        return;
    const size_t before = m_block.size();
    const int most = swr_get_out_samples(m_converter.get(), frame.nb_samples);
    m_block.resize(before + size_t(std::max(most, 0)) * size_t(m_form.channels));
    auto *to = reinterpret_cast<uint8_t *>(m_block.data() + before);
    const int made = swr_convert(m_converter.get(), &to, most, frame.extended_data, frame.nb_samples);
    m_block.resize(before + size_t(std::max(made, 0)) * size_t(m_form.channels));
}

void DecodedSound::Decoder::flushConverter()
{
    if (!m_converter)
        return;
    const int most = swr_get_out_samples(m_converter.get(), 0);
    m_block.resize(size_t(std::max(most, 0)) * size_t(m_form.channels));
    auto *to = reinterpret_cast<uint8_t *>(m_block.data());
    const int made = swr_convert(m_converter.get(), &to, most, nullptr, 0);
    m_block.resize(size_t(std::max(made, 0)) * size_t(m_form.channels));
    m_converter.reset();
}

// --- The device ------------------------------------------------------------------------------------------------------

DecodedSound::DecodedSound(std::unique_ptr<QIODevice> file, const QString &path, QObject *parent)
    : QIODevice(parent)
    , m_file(std::move(file))
    , m_name(QFile::encodeName(path))
{
    open(ReadOnly | Unbuffered);
}

DecodedSound::~DecodedSound() = default;

DecodedSound::Decoder *DecodedSound::decoder() const
{
    if (!m_decoder)
        m_decoder = std::make_unique<Decoder>(*m_file, m_name, m_abandoned);
    return m_decoder.get();
}

qint64 DecodedSound::size() const
{
    return decoder()->size();
}

qint64 DecodedSound::readData(char *to, qint64 most)
{
    qint64 done = 0;
    while (done < most) { // whoever gets less takes it for the end
        const qint64 read = decoder()->read(pos() + done, to + done, most - done);
        if (read <= 0)
            return done > 0 ? done : read;
        done += read;
    }
    return done;
}

} // namespace kest::qtquick
