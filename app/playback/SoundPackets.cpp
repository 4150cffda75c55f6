#include "playback/SoundPackets.h"

#include "playback/MediaFile.h"

#include <QBuffer>
#include <QFile>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace kest::qtquick {

namespace {

int readFile(void *file, uint8_t *to, int most)
{
    const qint64 read = static_cast<QIODevice *>(file)->read(reinterpret_cast<char *>(to), most);
    return read > 0 ? int(read) : read == 0 ? AVERROR_EOF : AVERROR(EIO);
}

int64_t seekFile(void *opaque, int64_t offset, int whence)
{
    auto *file = static_cast<QIODevice *>(opaque);
    if (whence == AVSEEK_SIZE)
        return file->size();
    const qint64 from = whence == SEEK_CUR ? file->pos() : whence == SEEK_END ? file->size() : 0;
    return from + offset >= 0 && file->seek(from + offset) ? from + offset : AVERROR(EINVAL);
}

/// A song is one file: what it names beyond itself is not opened.
int openNothing(AVFormatContext *, AVIOContext **, const char *, int, AVDictionary **)
{
    return AVERROR(EPERM);
}

} // namespace

struct SoundPackets::Container
{
    Container(QIODevice &file, const QByteArray &name)
    {
        constexpr int bufferSize = 32 << 10;
        file.seek(0);
        io = avio_alloc_context(static_cast<unsigned char *>(av_malloc(bufferSize)), bufferSize, 0, &file, &readFile,
                                nullptr, &seekFile);
        format = avformat_alloc_context();
        format->pb = io;
        format->io_open = &openNothing;
        format->protocol_whitelist = av_strdup("none"); // binds the readers that a list of files makes, too
        // What holds recorded sound. Others are scripts and scores, a few bytes of which may play without end.
        format->format_whitelist =
            av_strdup("aac,ac3,aiff,asf,avi,caf,eac3,flac,flv,matroska,mov,mp3,mpeg,mpegts,ogg,w64,wav");
        if (avformat_open_input(&format, name.constData(), nullptr, nullptr) < 0) // which frees it then
            return;
        leaveCoversAlone();
        if (avformat_find_stream_info(format, nullptr) < 0)
            return;
        for (const bool onlyDefault : {true, false}) { // the one that players choose
            for (unsigned i = 0; i < format->nb_streams && !sound; ++i) {
                AVStream *stream = format->streams[i];
                if (stream->codecpar->codec_type == AVMEDIA_TYPE_AUDIO &&
                    (!onlyDefault || (stream->disposition & AV_DISPOSITION_DEFAULT)))
                    sound = stream;
            }
        }
        if (sound && std::strcmp(format->iformat->name, "matroska,webm") == 0)
            indexed = format->streams[av_find_default_stream_index(format)];
        for (unsigned i = 0; i < format->nb_streams; ++i)
            format->streams[i]->discard = format->streams[i] == sound ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
    }
    Container(const Container &) = delete;
    Container &operator=(const Container &) = delete;
    ~Container()
    {
        avformat_close_input(&format);
        av_freep(&io->buffer);
        avio_context_free(&io);
    }

    /// To describe a picture, the library would decode it, and a large one holds whoever waits for that.
    void leaveCoversAlone()
    {
        for (unsigned i = 0; i < format->nb_streams; ++i) {
            if (format->streams[i]->disposition & AV_DISPOSITION_ATTACHED_PIC)
                format->streams[i]->codecpar->codec_type = AVMEDIA_TYPE_ATTACHMENT;
        }
    }

    /// The index of a Matroska file names places by its picture. Without them a seek by the sound reads the whole
    /// stretch. A seek by the picture would read the whole file when it has no index, or few key frames.
    void shareIndex()
    {
        AVStream *from = std::exchange(indexed, nullptr);
        if (!from)
            return;
        av_seek_frame(format, sound->index, 0, AVSEEK_FLAG_BACKWARD);      // the first seek reads the index
        for (int i = 1; i < avformat_index_get_entries_count(from); ++i) { // the sound knows where it begins
            const AVIndexEntry *place = avformat_index_get_entry(from, i);
            av_add_index_entry(sound, place->pos, av_rescale_q(place->timestamp, from->time_base, sound->time_base), 0,
                               0, AVINDEX_KEYFRAME);
        }
    }

    AVIOContext *io = nullptr;
    AVFormatContext *format = nullptr;
    AVStream *sound = nullptr;
    AVStream *indexed = nullptr; ///< Whose places the sound has yet to learn.
};

SoundPackets::SoundPackets(QIODevice &file, const QByteArray &name, const std::atomic_bool &abandoned)
    : m_file(file)
    , m_name(name)
    , m_abandoned(abandoned)
    , m_isInMemory(dynamic_cast<QBuffer *>(&file))
{}

SoundPackets::~SoundPackets() = default;

bool SoundPackets::open()
{
    m_container.reset(); // it reads the file too
    m_container = std::make_unique<Container>(m_file, m_name);
    m_isHeld = false;
    m_isTimeKnown = true;
    m_origin = m_ends = 0;
    if (!m_container->sound)
        return false;
    const bool isVideo = isVideoMediaPath(QFile::decodeName(m_name)); // its picture keeps every pause
    m_mayLeap = !isVideo || (m_container->format->iformat->flags & AVFMT_TS_DISCONT);
    constexpr double longestPadding = 0.1; // a later start is a pause, and the picture of a video keeps it too
    const double start = double(m_container->format->start_time) / AV_TIME_BASE;
    if (start > 0 && start < longestPadding)
        m_origin = start;
    return true;
}

double SoundPackets::countSeconds()
{
    const AVFormatContext &format = *m_container->format;
    if (!m_isInMemory && format.duration > 0 && format.duration_estimation_method != AVFMT_DURATION_FROM_BITRATE) {
        // A video; its sound lies all over the file. Some containers leave the pause before it out of their length.
        const AVStream &sound = *m_container->sound;
        const double ends = sound.start_time == AV_NOPTS_VALUE || sound.duration == AV_NOPTS_VALUE
                                ? 0
                                : double(sound.start_time + sound.duration) * av_q2d(sound.time_base);
        return std::max(double(format.duration) / AV_TIME_BASE, ends);
    }
    const double padding = m_origin; // players count it
    while (read()) {
    }
    const double seconds = m_ends + padding;
    open();
    return seconds;
}

CodecPointer SoundPackets::makeDecoder() const
{
    if (!m_container->sound) // the file could not be opened again
        return nullptr;
    const AVCodecParameters *form = m_container->sound->codecpar;
    CodecPointer codec(avcodec_alloc_context3(avcodec_find_decoder(form->codec_id)));
    if (!codec || avcodec_parameters_to_context(codec.get(), form) < 0)
        return nullptr;
    codec->pkt_timebase = AV_TIME_BASE_Q;
    return avcodec_open2(codec.get(), nullptr, nullptr) < 0 ? nullptr : std::move(codec);
}

/// Where files were joined, the clock starts again or leaps; the song goes on.
bool SoundPackets::read()
{
    constexpr double backwards = 1, longestPause = 10;
    if (!m_container->sound)
        return false;
    AVPacket *packet = m_packet.get();
    do {
        av_packet_unref(packet);
        if (m_abandoned || av_read_frame(m_container->format, packet) < 0)
            return false;
    } while (packet->stream_index != m_container->sound->index);
    av_packet_rescale_ts(packet, m_container->sound->time_base, AV_TIME_BASE_Q);
    double begins = m_ends;
    if (packet->pts != AV_NOPTS_VALUE) {
        begins = double(packet->pts) / AV_TIME_BASE - m_origin;
        if (m_isTimeKnown && (begins < m_ends - backwards || (m_mayLeap && begins > m_ends + longestPause))) {
            m_origin += begins - m_ends;
            begins = m_ends;
        }
    }
    m_isTimeKnown = true;
    const double lasts = double(std::max<int64_t>(packet->duration, 0)) / AV_TIME_BASE;
    m_ends = begins + (lasts < longestPause ? lasts : 0); // the last one of an Ogg file may claim hours
    packet->pts = packet->dts = std::llround(begins * AV_TIME_BASE);
    return true;
}

const AVPacket *SoundPackets::next()
{
    return std::exchange(m_isHeld, false) || read() ? m_packet.get() : nullptr;
}

bool SoundPackets::hasFailed() const
{
    return m_container->io->error != 0;
}

void SoundPackets::moveTo(double seconds)
{
    m_container->io->error = m_container->io->eof_reached = 0;
    if (!m_isInMemory) {
        m_container->shareIndex();
        const auto time = std::llround((std::max(seconds, 0.0) + m_origin) * AV_TIME_BASE);
        m_isTimeKnown = avformat_seek_file(m_container->format, -1, INT64_MIN, time, time, 0) < 0;
    } else if (seconds < m_ends && !open()) {
        return;
    }
    // Containers guess where a time is, and joined ones know it for their first part only.
    do {
        m_isHeld = read();
    } while (m_isHeld && m_ends < seconds);
}

} // namespace kest::qtquick
